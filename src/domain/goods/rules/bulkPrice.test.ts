/*
 * Sends the same three rows through both modes, so a row that appears in only one result shows
 * which field decided it.
 */
import { expect, test } from 'vitest'
import { PriceType } from '../types/list'
import { newPriceRow, toPriceRequest } from './bulkPrice'

const rows = [
  { ...newPriceRow('采购价', PriceType.purchase), priceNew: 0 },
  { ...newPriceRow('销售价', PriceType.sale), adjustPrice: 2, synUnitPrice: true },
  { ...newPriceRow('会员客户', 7), adjustPrice: 0 },
]

const entriesOf = (isAdjustment: boolean) =>
  toPriceRequest([], { isAdjustment, remark: '', isCoverRemark: false }, rows).priceList

test('a mode sends only its own values, and 0 is one', () => {
  expect(entriesOf(false)).toEqual([{ priceType: -1, priceNew: 0, synUnitPrice: 0 }])
  // The purchase row has no `adjustPrice` and drops out. Type 7 started with `OWN_PRICE` as its
  // base, which is sent as 7 itself.
  expect(entriesOf(true)).toEqual([
    { priceType: -2, oldPriceType: -2, calculateType: 'add', adjustPrice: 2, synUnitPrice: 1 },
    { priceType: 7, oldPriceType: 7, calculateType: 'add', adjustPrice: 0, synUnitPrice: 0 },
  ])
})
