/*
 * Checks how new SKUs get numbers and barcodes. Items come from the real grouping and editing
 * rules, so rows are linked to SKUs as in use; the keys codeNeedsOf reports then go back into
 * withCodes as maps.
 */
import { expect, it } from 'vitest'
import type { ImportItem, RecognisedRow } from '../types'
import { codeNeedsOf, withCodes, withPaperNumbers } from './codes'
import { startEditing, withUnits } from './editing/mainUnit'
import { BY_NAME, read } from './fixtures'
import { getGoodsListByRule } from './grouping'

/**
 * The rows share one name unless a test overrides it, so grouping by name puts them into a single
 * item.
 */
function itemOf(...rows: Partial<RecognisedRow>[]): ImportItem {
  const all = rows.map((row) => read({ goodsName: '裙', price: 9, quantity: 1, ...row }))
  const [item] = getGoodsListByRule(all, { ...BY_NAME, readsSpecs: true })
  if (!item) throw new Error('No rows')
  return startEditing(item)
}

it('gives a number to each combination and a barcode to each of its units, unless it has one', () => {
  const item = withUnits(
    itemOf({ propertyName: '红/M', barCode: '69' }, { propertyName: '蓝/M' }),
    {
      unitInfoList: [
        { unitId: 1, unitName: '件', main: 1, rate: 1, isNew: true },
        { unitId: 2, unitName: '箱', main: 0, rate: 10, isNew: true },
      ],
      goodsUnitRelatedList: [],
    },
  )
  // Two combinations in two units make four SKUs. Numbers go by combination, so two are lacking;
  // barcodes go by SKU, and 69 covers one, leaving three.
  const needs = codeNeedsOf(item)
  expect([needs.numbers.length, needs.barCodes.length, needs.needsSpuBarCode]).toEqual([2, 3, true])
  const coded = withCodes(item, {
    numbers: new Map(needs.numbers.map((key, place) => [key, `N${place}`])),
    barCodes: new Map(needs.barCodes.map((key, place) => [key, `B${place}`])),
    spuBarCode: 'S',
  })
  expect(coded.skuList.map(({ goodsSn, barCode }) => `${goodsSn} ${barCode}`)).toEqual([
    ...['N0 69', 'N0 B0', 'N1 B1', 'N1 B2'],
  ])
  // Rows repeat the codes of their linked SKUs, here those in the main unit.
  expect(coded.goodsList).toMatchObject([{ goodsSn: 'N0', barCode: '69' }, { barCode: 'B1' }])
  expect(codeNeedsOf(coded)).toEqual({ numbers: [], barCodes: [], needsSpuBarCode: false })
})

it('waits with a row whose unit the company lacks', () => {
  expect(itemOf({ propertyName: '红/M', unitName: '扎' }).goodsList).toMatchObject([
    { related: false },
  ])
})

// A number repeated on two combinations identifies neither, so both stay empty; a taken one is
// dropped without affecting its neighbour.
it.each<[string, string[], string[]]>([
  ['each its own', ['A', 'B'], ['A', 'B']],
  ['one for several', ['A', 'A'], ['', '']],
  ['one that is in use', ['used', 'B'], ['', 'B']],
])('takes the numbers of the paper: %s', (_what, [first, second], expected) => {
  const item = itemOf(
    { propertyName: '红/M', goodsSn: first },
    { propertyName: '蓝/M', goodsSn: second },
  )
  const { skuList } = withPaperNumbers(item, new Set(['used']))
  expect(skuList.map(({ goodsSn }) => goodsSn)).toEqual(expected)
})
