/*
 * Puts goods read from a made-up paper through a random series of edits and looks for faults after
 * each edit that yields a result. The rows from paperOf are grouped into one item, and a pick from
 * CHANGES maps that item to a new one or to undefined. The new item gets the codes it lacks and is
 * compared with the item before it, which it then replaces for the next step. One seeded generator
 * makes all the choices, so a seed is enough to repeat a failing series.
 */
import { expect, it } from 'vitest'
import { type Random, seededRandom } from '../../../../../backend/frame/random'
import { someOf } from '../../../../../backend/histories'
import { groupBy, uniqueArray } from '@/foundation/core/collections/collections'
import { CLASSIC, RULED } from '../../roads'
import type { ImportItem, ImportSku, RecognisedRow, SkuSpecValue } from '../../types'
import { codeNeedsOf, withCodes, withPaperNumbers } from '../codes'
import { BY_NAME, goods, LISTS, option, read } from '../fixtures'
import { getGoodsListByRule } from '../grouping'
import { linkGoods } from '../linking'
import { isSameSku } from '../skus'
import { startEditing, withMainUnit, withUnits } from './mainUnit'
import { addNamedSkus, addSku, withoutUnused, withSpecs } from './newSkus'
import { linkToSku, mainUnitOf, withSkus } from './rowLinks'

// Law: whatever she puts right in goods of a paper, and in whichever order, no two SKUs bear one number or
// barcode, and a row keeps its unit and its specs, or waits with them. New goods cost what is paid for them.

const COLOURS: [number, string][] = [
  [11, '红'],
  [12, '蓝'],
  [14, '紫'],
  [15, '绿'],
]
const SIZES: [number, string][] = [
  [21, 'M'],
  [22, 'L'],
]
const valueOf = (pid: number, pname: string, [vid, vname]: [number, string]): SkuSpecValue => ({
  pid,
  pname,
  vid,
  vname,
})
const colour = (value: [number, string]) => valueOf(10, '颜色', value)
const size = (value: [number, string]) => valueOf(20, '尺码', value)
/**
 * The spec values are replaced whole, as the shared ones have neither 紫 nor 绿. Units and spec
 * names stay those of LISTS.
 */
const lists = {
  ...LISTS,
  specValues: [
    ...COLOURS.map(([id, name]) => ({ id, name, propertyId: 10 })),
    ...SIZES.map(([id, name]) => ({ id, name, propertyId: 20 })),
  ],
}

/** The only change that may put a row into another unit. */
const ANOTHER_SKU = 'another SKU for'

const UNITS = [
  { id: 1, name: '件' },
  { id: 2, name: '箱' },
  { id: 3, name: '只' },
]
const BOX = { unitId: 2, unitName: '箱', main: 0, rate: 8, isNew: true } as const

/** The company's goods, which come in red. */
const STORED = goods([
  option({
    skuEnable: 1,
    skuProperty: JSON.stringify([colour([11, '红'])]),
    barCode: '690',
  }),
])

/**
 * Rows are made so that they can clash. A barcode ends in a number from 0 to the row's place, so
 * the first row can print 690 alone, which is also the barcode of STORED, and a later row may
 * repeat one above it. Prices differ by row (5, 6, 7, 8), which lets otherCosts tell whose price a
 * SKU has.
 */
function paperOf(random: Random) {
  // Picked once for the whole paper, so that its rows draw from one list. The empty name makes a
  // row without a unit.
  const unitNames = random.pick([['件'], [''], ['件', ''], ['箱', '件']])
  const hasSizes = random.chance(0.3)
  return Array.from({ length: random.integer(1, 4) }, (_, place): RecognisedRow => {
    const names = [random.pick(COLOURS)[1], ...(hasSizes ? [random.pick(SIZES)[1]] : [])]
    return read({
      goodsName: '裙',
      propertyName: names.join('/'),
      unitName: random.pick(unitNames),
      goodsSn: random.chance(0.5) ? `P${place}` : '',
      barCode: random.chance(0.7) ? `69${random.integer(0, place)}` : '',
      quantity: 6,
      price: 5 + place,
    })
  })
}

interface Hand {
  item: ImportItem
  /** The paper, with its spec names looked up. */
  named: ImportItem
  place: number
  random: Random
}

const COLOUR = { pid: 10, pname: '颜色' }
const SIZE = { pid: 20, pname: '尺码' }

/** What she may do. Each answers nothing where the app does not offer it. */
const CHANGES: Record<string, (hand: Hand) => ImportItem | undefined> = {
  'other specs for'({ item, named, place, random }) {
    const unit = item.unitInfoList.find(({ unitId }) => unitId === item.goodsList[place]?.unitId)
    if (!unit?.unitId || (item.goodsRelationType && !item.skuEnable)) return undefined
    // Goods that already have two specs need a size as well as a colour. Goods without specs get
    // one in about a fifth of the cases.
    const hasSizes = item.skuPropertyGroup.length > 1 || (!item.skuEnable && random.chance(0.2))
    const specs = [colour(random.pick(COLOURS)), ...(hasSizes ? [size(random.pick(SIZES))] : [])]
    return addNamedSkus(addSku(item, place, { skuPropertyList: specs, unitInfo: unit }), named)
  },
  [ANOTHER_SKU]: ({ item, place, random }) =>
    item.skuList.length > 0 ? linkToSku(item, place, random.pick(item.skuList)) : undefined,
  'boxes on or off'({ item }) {
    // This works as a switch: an item with boxes loses them and their relation, and one without
    // gets them at 8 to the main unit. Where boxes are the main unit it does nothing, as they
    // would be related to themselves.
    const unitTo = mainUnitOf(item)?.unitId
    if (!unitTo || unitTo === BOX.unitId) return undefined
    const others = item.unitInfoList.filter(({ unitId }) => unitId !== BOX.unitId)
    return others.length < item.unitInfoList.length
      ? withUnits(item, { unitInfoList: others, goodsUnitRelatedList: [] })
      : withUnits(item, {
          unitInfoList: [...others, BOX],
          goodsUnitRelatedList: [{ unitFrom: BOX.unitId, unitTo, rate: BOX.rate }],
        })
  },
  'another main unit'({ item, random }) {
    // Units that the item already has are left out: goods counted in 件 alone may go to 箱 or 只.
    const free = UNITS.filter(({ id }) => item.unitInfoList.every(({ unitId }) => unitId !== id))
    return item.goodsRelationType ? undefined : withMainUnit(item, random.pick(free))
  },
  'other specs for all'({ item, named, random }) {
    const specs = random.pick([[COLOUR], [COLOUR, SIZE], []])
    return item.goodsRelationType ? undefined : withSpecs(item, specs, named)
  },
  'a typed number'({ item, random }) {
    // Without SKUs, isNew is undefined and nothing changes. Otherwise the number goes to all SKUs
    // with the picked propertyKey, so that the units of one SKU go on sharing it.
    const { isNew, propertyKey } = item.skuList.length > 0 ? random.pick(item.skuList) : {}
    const goodsSn = `T${random.integer(0, 1e6)}`
    const skuList = item.skuList.map((sku) =>
      sku.propertyKey === propertyKey ? { ...sku, goodsSn } : sku,
    )
    return isNew ? withSkus(item, skuList) : undefined
  },
}

/**
 * Gives the later occurrences and skips empty codes: 690, none, 690, none gives one 690.
 */
const repeated = (codes: string[]) =>
  codes.filter((code, place) => code && codes.indexOf(code) !== place)

function repeatedCodes({ skuList, goodsList }: ImportItem): string[] {
  const printed = repeated(goodsList.map(({ originItem }) => originItem.barCode))
  const bySpecs = [...groupBy(skuList, ({ propertyKey }) => propertyKey).values()]
  // All units of a SKU bear its number.
  const numbers = bySpecs.flatMap((units) => uniqueArray(units.map(({ goodsSn }) => goodsSn)))
  const barCodes = repeated(skuList.map(({ barCode }) => barCode))
  // The save asks about one that the paper has for several colours.
  return [...repeated(numbers), ...barCodes.filter((barCode) => !printed.includes(barCode))]
}

/** A row that waits keeps its unit and its specs too. */
const changedRows = (before: ImportItem, item: ImportItem, name: string): string[] =>
  before.goodsList.flatMap((was, at) => {
    // Rows are matched by index, so an edit has to keep their number and order.
    const is = item.goodsList[at]!
    // The goods got another main unit, or the unit that the paper says.
    const isMeant = was.main && (is.main || is.unitName === is.originItem.unitName)
    const keepsUnit = isMeant || is.unitName === was.unitName
    // The text is found in the keys of both changes that give other specs. Renaming those keys
    // changes what is checked here.
    const keepsSpecs = name.includes('specs') || is.propertyName === was.propertyName
    const said = [was, is].map((row) => `${row.propertyName} ${row.unitName}`)
    return name === ANOTHER_SKU || (keepsUnit && keepsSpecs) ? [] : said.join(' became ')
  })

/** A SKU that several rows stand for has the price of one of them. */
function otherCosts({ skuList, goodsList, goodsRelationType }: ImportItem): string[] {
  if (goodsRelationType) return []
  return skuList.flatMap((sku) => {
    const paid = goodsList.flatMap((row) => (row.related && isSameSku(row, sku) ? row.price : []))
    // A SKU without rows passes. With rows at 5 and 7, a price of 5 passes and 6 is a fault.
    const isTold = paid.length === 0 || paid.some((price) => price === sku.factoryPrice)
    return isTold ? [] : `${sku.propertyName} costs ${sku.factoryPrice}, not ${paid.join()}`
  })
}

/** A printed barcode is where a row is that prints it. It is lost with its unit alone, or to another row's. */
function strayBarCodes(before: ImportItem, { skuList, goodsList, unitInfoList }: ImportItem) {
  const printed = goodsList.map(({ originItem }) => originItem.barCode)
  return goodsList.flatMap(({ originItem: { barCode }, related, propertyKey }): string[] => {
    const bearerAmong = (skus: ImportSku[]) =>
      skus.find((sku) => barCode && sku.barCode === barCode)
    const [was, is] = [bearerAmong(before.skuList), bearerAmong(skuList)]
    // While some SKU bears the barcode, a row that prints it must have the specs of that SKU. A
    // stored SKU is excused, as its barcode did not come from the paper.
    if (is) {
      const isThere = goodsList.some(
        (row, at) => printed[at] === barCode && row.propertyName === is.propertyName,
      )
      return isThere || !is.isNew ? [] : [`${barCode} is on ${is.propertyName}`]
    }
    // With no bearer left, the loss counts only if there was one before, its unit is still there,
    // the row is linked, no other row prints the code, and the row's SKUs are new and bear no
    // printed code. Taking the boxes away may thus take their barcode too.
    const own = skuList.filter((sku) => sku.propertyKey === propertyKey)
    const isTaken = own.some((sku) => !sku.isNew || printed.includes(sku.barCode))
    const hasUnit = unitInfoList.some(({ unitId }) => unitId === was?.unitId)
    const isAlone = printed.indexOf(barCode) === printed.lastIndexOf(barCode)
    return was && hasUnit && related && isAlone && !isTaken ? [`${barCode} is lost`] : []
  })
}

const HISTORIES = Array.from({ length: 5_000 }, (_, seed) => seed + 1)

it('no series of corrections gives two SKUs one number or barcode, or a row another SKU or price', () => {
  for (const seed of someOf(HISTORIES, 10)) {
    // Paper, road and edits draw from this one generator in turn, so one more draw anywhere
    // changes all that follows for the same seed.
    const random = seededRandom(seed)
    const road = random.pick([CLASSIC, RULED])
    const rows = paperOf(random)
    const group = (readsSpecs: boolean) =>
      getGoodsListByRule(rows, { ...BY_NAME, lists, readsSpecs })[0]!
    // The same rows are grouped twice: here with their specs read, for the changes that look names
    // up, and below as the road reads them.
    const named = group(true)
    const paper = group(road.readsSpecs)
    const isStored = random.chance(0.3)
    const givesCodes = random.chance(0.5)
    // Counts on through the whole series and for both kinds of code, so that none is handed out
    // twice: two numbers and a barcode become N1, N2 and B3.
    let given = 0
    const coded = (item: ImportItem): ImportItem => {
      // Numbers from the paper go in first, as codeNeedsOf has to see what is still lacking after
      // them.
      const numbered =
        road === RULED && !item.goodsRelationType ? withPaperNumbers(item, new Set()) : item
      if (!givesCodes) return numbered
      const { numbers, barCodes } = codeNeedsOf(numbered)
      return withCodes(numbered, {
        numbers: new Map(numbers.map((key) => [key, `N${++given}`])),
        barCodes: new Map(barCodes.map((key) => [key, `B${++given}`])),
      })
    }
    let item = coded(startEditing(isStored ? linkGoods(paper, STORED, 'manual', road) : paper))
    const story = [JSON.stringify({ seed, isStored, isRuled: road === RULED, rows })]
    // A change that does not apply uses up its step, so a series may have fewer than ten edits.
    for (let step = 0; step < 10; step++) {
      const name = random.pick(Object.keys(CHANGES))
      const place = random.integer(0, rows.length - 1)
      const changed = CHANGES[name]?.({ item, named, place, random })
      if (!changed) continue
      story.push(`${name} row ${place}`)
      const next = coded(road === CLASSIC ? withoutUnused(changed) : changed)
      const faults = [
        ...repeatedCodes(next),
        ...strayBarCodes(item, next),
        ...changedRows(item, next, name),
        ...otherCosts(next),
      ]
      expect(faults, story.join('\n')).toEqual([])
      // Must come after the checks, which need the item from before the edit.
      item = next
    }
  }
})
