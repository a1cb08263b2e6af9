/*
 * Checks what typed quantities and prices do to an item's rows and SKU records: limits, cut
 * decimals, clashes between rows of one SKU, and when SKUs get prices of their own.
 */
import { expect, it } from 'vitest'
import type { ImportItem } from '../types'
import { BY_NAME, read } from './fixtures'
import { getGoodsListByRule } from './grouping'
import { withNewNumber } from './linking'
import { withBatchPrice, withBatchQuantity, withPrice } from './rowChanges'

const PLACES = { price: 2, quantity: 2 }

/**
 * Rows alike in name and price fall into one item. All are checked, because only checked rows can
 * clash.
 */
const itemOf = (...quantities: number[]): ImportItem => {
  const rows = quantities.map((quantity) => read({ goodsName: '茶', quantity, price: 3 }))
  const [item] = getGoodsListByRule(rows, BY_NAME)
  if (!item) throw new Error('No rows')
  const ready = withNewNumber(item, 'N1')
  return { ...ready, goodsList: ready.goodsList.map((row) => ({ ...row, checked: true })) }
}

it.each<[string, number[], string, number[], string | undefined]>([
  ['is taken', [2], '7.129', [7.12], undefined],
  ['has an end', [2], '-1000000000', [-999_999_999], undefined],
  ['is not 0', [2, -1], '', [2, -1], '数量不可为0'],
  ['is for one purchase', [2, -1], '3', [3, -1], '相同商品暂不支持同时存在2条采购记录'],
])('a quantity for all rows %s', (_what, before, typed, after, fault) => {
  // With '3', the first row takes it, as its twin is a return; the second would then be a second
  // purchase and keeps -1.
  const changed = withBatchQuantity(itemOf(...before), typed, PLACES)
  expect(changed.item.goodsList.map(({ quantity }) => quantity)).toEqual(after)
  expect(changed.fault).toBe(fault)
})

it('lets a quantity be mended that the paper lists twice, once only one of the rows is chosen', () => {
  const { goodsList, ...item } = itemOf(2, 5)
  // The unchecked twin no longer counts, so neither row is refused.
  const chosen = goodsList.map((row, place) => ({ ...row, checked: place === 0 }))
  const { fault } = withBatchQuantity({ ...item, goodsList: chosen }, '7', PLACES)
  expect(fault).toBeUndefined()
})

it('gives the SKUs of new goods prices of their own, once one costs another price', () => {
  const item = itemOf(2)
  const [sku] = item.skuList
  const [row] = item.goodsList
  const blue = { propertyKey: '10-12' }
  const skuList = [sku!, { ...sku!, ...blue }, { ...sku!, propertyKey: '10-13' }]
  const both = { ...item, skuList, goodsList: [row!, { ...row!, ...blue }] }
  // The field follows every key.
  const begun = withPrice(both, [both.goodsList[0]!], 1)
  // Rows are matched by reference, so this one must come from `begun`; the row in `both` would
  // change nothing.
  const changed = withPrice(begun, [begun.goodsList[0]!], 15)
  // The third SKU has no row and stays at 3, since blue's row in the same unit was not repriced.
  expect(changed.skuList.map(({ factoryPrice }) => factoryPrice)).toEqual([15, 3, 3])
  expect(changed.skuPriceEnable).toBe(true)
  // Here every row gets 5 and the SKU without a row follows, so no price differs.
  expect(withBatchPrice(both, '5', PLACES).skuPriceEnable).toBe(false)
})

it.each([
  ['-5', 5],
  ['99999999999', 9_999_999_999],
  ['', 0],
  ['1.239', 1.23],
])('the price %s for all rows is %d, also in the record of a new SKU', (typed, price) => {
  // The returned row gets the same positive price, as the typed sign is dropped.
  const { goodsList, skuList } = withBatchPrice(itemOf(2, -1), typed, PLACES)
  expect(goodsList).toMatchObject([{ price }, { price }])
  expect(skuList).toMatchObject([{ factoryPrice: price }])
})
