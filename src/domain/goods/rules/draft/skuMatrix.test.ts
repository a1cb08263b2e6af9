/*
 * Checks how SKU data survives changes to the chosen specs. Stored SKUs get their own spec text as
 * goods number, so after a rebuild that number shows which old SKU the data came from. The later
 * cases chain the steps in the order an edit needs them: recall stored SKUs before rebuilding, and
 * take over a source after it.
 */
import { describe, expect, it } from 'vitest'
import type { ChosenSpec } from '../../types'
import { newSku, type SkuDraft } from './goodsDraft'
import {
  asEntered,
  filterSpecList,
  rebuildSkus,
  recallStored,
  renameValue,
  takeOverSource,
  toggleFilter,
  withoutValues,
} from './skuMatrix'
import { specText } from '../skuName'

const VALUES = ['red', 'blue', 'green', 'S', 'M', 'L']

/**
 * A value's id is its index in VALUES, so red has id 0 and the code under test must not treat 0 as
 * missing.
 */
function spec(propertyId: number, names: string): ChosenSpec {
  const values = names.split(' ').map((name) => {
    const id = VALUES.indexOf(name)
    return { id, name, propertyId, groupId: 1, showOrder: id, defaultType: 0, status: 1 } as const
  })
  return { propertyId, propertyName: `spec ${propertyId}`, values }
}

/**
 * Sizes come first although their spec id is higher, so the expected colour/size order holds only
 * if specs are sorted by id.
 */
const choice = (colours: string, sizes: string) => [spec(2, sizes), spec(1, colours)]
const stored = (specs: ChosenSpec[]) =>
  rebuildSkus(specs, []).map((sku, index) => ({
    ...sku,
    id: index + 1,
    goodsSn: specText(sku.specValues),
  }))
/**
 * A dash stands for a SKU without a goods number, one that inherited nothing.
 */
const origins = (skus: SkuDraft[]) => skus.map((sku) => sku.goodsSn || '-').join(' ')

describe('the SKU matrix', () => {
  const before = stored(choice('red blue', 'S M'))

  it('orders specs by id and lets the first vary slowest', () => {
    expect(origins(before)).toBe('red/S red/M blue/S blue/M')
  })

  // With M and L, red/S is gone and red/L is its closest new SKU, sharing one value, so red/L gets
  // its data. With M alone there is no new SKU to inherit. In the added-spec case red/M goes first
  // because it lost no value, and the later ones only fill its blank prices. Green/L shares
  // nothing, and one shared value is required when the SKUs do not grow in number.
  it.each([
    ['a value added', choice('red blue', 'S M L'), 'red/S red/M - blue/S blue/M -'],
    ['a value removed', choice('red blue', 'M'), 'red/M blue/M'],
    ['a value replaced', choice('red blue', 'M L'), 'red/M red/S blue/M blue/S'],
    ['a value replaced and a spec added', [...choice('red', 'M'), spec(3, 'L')], 'red/M'],
    ['nothing in common', choice('green', 'L'), '-'],
  ])('carries data over: %s', (_, specs, expected) => {
    expect(origins(rebuildSkus(specs, before))).toBe(expected)
  })

  // Red fits red/S and red/M equally well, so the first takes its data and the other starts empty.
  it('passes data on when a spec is added, and not when one was removed', () => {
    const colours = [spec(1, 'red blue')]
    expect(origins(rebuildSkus(choice('red blue', 'S M'), stored(colours)))).toBe('red - blue -')
    expect(origins(rebuildSkus(colours, before, true))).toBe('- -')
  })

  it('goes on with the specs that are left when the dictionary loses all values of one', () => {
    const lose = (names: string[]) =>
      withoutValues(
        choice('red blue', 'S M'),
        names.map((name) => VALUES.indexOf(name)),
      )
    expect(origins(rebuildSkus(lose(['S', 'M']), before))).toBe('red/S blue/S')
    expect(rebuildSkus(lose(VALUES), before)).toEqual([])
  })

  it('names SKUs by a value as it is called now', () => {
    const goods = {
      defaultSpecList: choice('red', 'S'),
      selectedSpecList: stored(choice('red', 'S')),
    }
    renameValue(goods, { id: VALUES.indexOf('red'), name: 'crimson' })
    expect(goods.selectedSpecList.map((sku) => specText(sku.specValues))).toEqual(['crimson/S'])
  })

  // In the replaced case red/L has inherited the id of red/S. Recalling red/S must remove that
  // heir, or two SKUs would share one id; red/L then starts empty again.
  it.each([
    ['dropped', 'M', 'red/S red/M - blue/S blue/M -'],
    ['replaced', 'M L', 'red/S red/M - blue/S blue/M -'],
  ])('gives a value that is chosen again its stored SKUs that were %s', (_, sizes, expected) => {
    const between = rebuildSkus(choice('red blue', sizes), before)
    const specs = choice('red blue', 'S M L')
    expect(origins(rebuildSkus(specs, recallStored(specs, between, before)))).toBe(expected)
  })

  it('keeps a goods item that was turned into SKUs on exactly one of them', () => {
    const source = { ...newSku(), id: 7, goodsSn: 'old' }
    const build = (colours: string, previous: SkuDraft[]) =>
      takeOverSource(rebuildSkus([spec(1, colours)], previous), source)
    const first = build('blue', [])
    expect(origins(build('red blue', first))).toBe('- old')
    // Green already exists when blue goes, so it is no candidate heir and the rebuild drops the
    // old item. The takeover then puts it on green.
    expect(origins(build('green', build('blue green', first)))).toBe('old')
  })

  // The stored id sits on red/S. With M the rebuild drops it and the takeover gives it to red/M;
  // with L, red/L inherits it and the takeover changes nothing.
  it.each(['M', 'L'])('keeps a stored SKU that got sizes when they become just %s', (sizes) => {
    const red = stored([spec(1, 'red')])
    const sized = rebuildSkus(choice('red', 'S M'), red).map((sku) => ({ ...sku, weight: 5 }))
    const skus = rebuildSkus(choice('red', sizes), sized)
    // Sources are read from the sized SKUs, so that the weight of 5 entered since is not lost.
    const sources = red.map((sku) => asEntered(sku, sized))
    const [left] = sources.reduce(takeOverSource, skus)
    expect(left).toMatchObject({ goodsSn: 'red', weight: 5 })
  })

  it('filters by chips', () => {
    const colours = spec(1, 'red blue')
    const onlyRed = toggleFilter({}, colours, 0)
    expect(origins(filterSpecList(before, onlyRed))).toBe('red/S red/M')
    // Once every value is let through, the entry becomes undefined, which means no filter.
    expect(filterSpecList(before, toggleFilter(onlyRed, colours, 1))).toHaveLength(4)
    // The "all" chip on an unfiltered spec leaves an empty list, which lets nothing through.
    expect(filterSpecList(before, toggleFilter({}, colours))).toHaveLength(0)
  })
})
