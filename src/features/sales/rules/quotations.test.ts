/*
 * Checks the way between quotations and sales in both directions: sale lines are merged into
 * quoted lines, compared with the stored ones to find what changed, and turned back into sale
 * lines with the units that the goods have now. A single stored line is the base of most cases,
 * varied by unit, quantity or price.
 */
import { expect, it } from 'vitest'
import { sampleRow } from '@/domain/lines/rules/sampleGoods'
import type { QuotationLine } from '../quotations/types'
import {
  linesOfQuotation,
  quotationObjection,
  quotedLines,
  quotedOrder,
  saleOfQuotation,
  withChangedIds,
} from './quotations'

const [goodsSn, unitId] = ['SP1', 3]
const line = (quantity: number, truePrice: number, more = {}) => ({
  goodsSn,
  unitId,
  quantity,
  truePrice,
  ...more,
})

it('merges the lines of one goods item and unit at the highest price, and drops those at 0', () => {
  // The three lines of unit 3 add up to 1 + 2 + 3 = 6 at the highest price, 15. The 99 does not
  // count, as its line has quantity 0, and unit 0 comes out as an empty string.
  const lines = [line(1, 10), line(2, 15), line(3, 12), line(0, 99), line(4, 2, { unitId: 0 })]
  expect(quotedLines(lines)).toEqual([
    { goodsSn, unitId, quantity: 6, price: 15 },
    { goodsSn, unitId: '', quantity: 4, price: 2 },
  ])
})

it.each([
  [0, '请选择商品'],
  [500, undefined],
  [501, '选择的商品数量不能超过500'],
])('of %d lines says %s', (count, objection) => {
  // Each line gets a unit of its own, starting at 1, or they would all merge into one and the
  // count would be lost.
  const lines = Array.from({ length: count }, (_, unit) => line(1, 1, { unitId: unit + 1 }))
  expect(quotationObjection(quotedLines(lines))).toBe(objection)
})

const stored: QuotationLine = {
  id: 7,
  goodsSn,
  goodsId: 1,
  spuId: 1,
  name: 'T恤',
  spuPropertyValue: '红色/S',
  quantity: 2,
  price: 45,
  unitId,
  unit: '箱',
  imgUrl: '',
  spuImgUrl: '',
}

it.each([
  [2, 45, undefined],
  [3, 45, 7],
  [2, 44, 7],
])('an update to %d at %d names the stored line as %s', (quantity, price, id) => {
  // An id appears only when quantity or price differs from the stored 2 at 45.
  expect(withChangedIds(quotedLines([line(quantity, price)]), [stored])[0]?.id).toBe(id)
})

it('becomes a sale in the units of today', () => {
  const units = [sampleRow({ goodsSn, unitId, unitName: '箱', rate: 24 })]
  const lines = linesOfQuotation([stored, { ...stored, id: 8, unitId: 9 }], units, 2)
  // toMatchObject also compares the length of an array, so the line of unit 9, which has no row
  // among the units, must be gone. Two boxes of 24 make 48 pieces, while the amount is 2 times 45.
  expect(lines).toMatchObject([
    { id: 7, name: 'T恤  红色/S', unitQuantity: 2, quantity: 48, truePrice: 45, trueAmount: 90 },
  ])
})

it.each([
  [-1, 0],
  [0, -1],
  [-1, -1],
  // The goods have got a unit since.
  [-1, 3],
])('keeps a line of unit %d whose goods name their main one %d', (quoted, ofGoods) => {
  const line = { ...stored, unitId: quoted, quantity: 2 }
  // The box comes first in the list, so taking the first row instead of the main one would give
  // unit 9.
  const box = sampleRow({ goodsSn, unitId: 9, main: 0, rate: 24 })
  const units = [box, sampleRow({ goodsSn, unitId: ofGoods })]
  expect(linesOfQuotation([line], units, 2)).toMatchObject([{ unitId: ofGoods, quantity: 2 }])
})

it('names a changed line without a unit however that was stored', () => {
  const changed = quotedLines([line(3, 45, { unitId: -1 })])
  expect(withChangedIds(changed, [{ ...stored, unitId: -1 }])).toMatchObject([
    { id: 7, unitId: '' },
  ])
})

it.each([
  [undefined, '匿名客户', undefined],
  [undefined, '散客', undefined],
  [undefined, '李老板', '李老板'],
  [5, '张丽', '张丽'],
])('hands over the client %s "%s" as %s', (clientId, clientName, handedOver) => {
  const quotation = {
    id: 1,
    priceOrderSn: 'BJ1',
    clientId,
    clientName,
    remark: '急',
    currencySymbol: '',
    quantityTotal: 2,
    responsePriceOrderDts: [stored],
  }
  // toEqual ignores undefined keys, so a client known only by name matches with or without a
  // clientId key.
  expect(saleOfQuotation(quotation, []).order).toEqual(
    handedOver ? { clientId, clientName, remark: '急' } : { remark: '急' },
  )
})

// The sum is cut, not rounded, as 0.666 gives 0.66 at two places. A quantity too small for the
// places is quoted as 1 instead of 0.
it.each([
  [[0.333, 0.333], 3, 0.666],
  [[0.333, 0.333], 2, 0.66],
  [[0.0001], 2, 1],
])('quotes the sold quantities %j at %d places as %d', (quantities, places, quoted) => {
  const sold = quantities.map((unitQuantity) => ({ ...line(9, 10), unitQuantity }))
  expect(quotedOrder(sold, places)).toMatchObject([{ quantity: quoted, price: 10 }])
})
