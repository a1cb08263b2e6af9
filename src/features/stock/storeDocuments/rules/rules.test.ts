/*
 * Checks the rules for store documents by calling them directly. Its lines come from `read`, which
 * sends a raw line through `toStoreLines`, so they carry the same defaults as lines read in
 * earnest; `line` then lays single fields over such a line. The cases go from reading and titles
 * over limits, filling and stock checks to serial numbers, scanning, shelf order and the export.
 */
import { expect, it } from 'vitest'
import { IN, OUT } from '../doors'
import type { StoreLine, WireStoreLine } from '../types'
import { getExportExcelData, getShowTableColumns } from './exportTable'
import { getGoodsGroupByStorageLocation } from './locations'
import {
  fillByStock,
  goodsShortOfStock,
  piecesOf,
  plusOne,
  spreadSerialNos,
  totalOf,
  whyRefused,
} from './quantities'
import { toSentLines, toStoreLines, toStoreOrder, withAdditions } from './records'
import { matchCode } from './scanned'

const read = (sent: Partial<WireStoreLine>) => toStoreLines(OUT, { order: {}, orderGoods: [sent] })
/**
 * The fields are laid on after reading, so they are taken as they stand. Untouched, the line has
 * goods A, rate 1, both quantities 0 and no known stock.
 */
const line = (own: Partial<StoreLine>) => ({ ...read({ goodsSn: 'A' })[0], ...own }) as StoreLine
const serials = (...numbers: string[]) => numbers.map((serialNo) => ({ serialNo, remark: '' }))

it.each([
  [{ woutUnitNumber: 5, woutNumber: 60 }, 5],
  [{ woutUnitNumber: 0, woutNumber: 60 }, 60],
  [{}, 0],
])('reads %j as %d pending', (sent, pending) => {
  expect(read(sent)[0]?.pending).toBe(pending)
})

// The sign of what is pending turns the range round: 3 allows 0 to 3, and -2 allows -2 to 0. With
// 0 pending, a quantity of 1 passes.
it.each([
  [3, 3, undefined],
  [3.01, 3, '出库数量不能大于待出库数量'],
  [-1, 3, '出库数量不能小于0'],
  [1, 0, undefined],
  [-1, -2, undefined],
  [1, -2, '出库数量不能大于0'],
  [-3, -2, '出库数量不能小于待出库数量'],
])('judges %d of %d pending', (quantity, pending, problem) => {
  expect(whyRefused(OUT, quantity, pending)).toBe(problem)
  // Through IN the words are the same with 入 for 出, and nothing is refused unless more than 0 is
  // pending.
  expect(whyRefused(IN, quantity, pending)).toBe(
    pending > 0 ? problem?.replace(/出/g, '入') : undefined,
  )
})

// The sum is rounded to 2 places, so 1.791667 becomes 1.79. Where it matches what is pending at
// that precision, the pending figure itself comes back, as in the last case. 2.5 and one more
// would pass 3, which gives undefined.
it.each([
  [1.1, 2.1, 2.1],
  [2.5, 3, undefined],
  [-2, -2, undefined],
  [0.791667, 3, 1.79],
  [0.79, 1.791667, 1.791667],
])('adds one to %d of %d pending', (quantity, pending, more) => {
  expect(plusOne(line({ quantity, pending }), 2)).toBe(more)
})

// Both lines draw on one stock, counted in pieces. Of 30, the boxes take 24 and leave 6 for the
// second line; 20 fill only 20 / 12 boxes and leave nothing.
it.each([
  [30, [2, 6]],
  [20, [20 / 12, 0]],
  [0, [0, 0]],
  [-5, [0, 0]],
])('fills 2 boxes of 12 and 10 pieces from a stock of %d', (stock, filled) => {
  const lines = [line({ stock, rate: 12, pending: 2 }), line({ stock, pending: 10 })]
  expect([...fillByStock(lines).values()]).toEqual(filled)
})

it.each([
  [{ clientName: '甲', oppositeId: 7 }, '甲'],
  [{ clientName: '', oppositeId: 7 }, '—'],
  [{ oppositeId: 0 }, '匿名客户'],
])('heads a store-out for %j with %s', (sent, title) => {
  expect(toStoreOrder(OUT, sent).title).toBe(title)
})

// The three cases are an accessory with its own id, one named by its owner's id 7 and its goods,
// and a line without an id, named by goods, unit and rate.
it.each([
  [{ id: 7, accessoryList: [{ id: 8, outNumber: 1 }] }, [{ id: 7 }, { id: 8 }], 7],
  [
    { id: 7, accessoryList: [{ goodsSn: 'B', outNumber: 1 }] },
    [{ id: 7 }, { ordersDtId: 7, goodsSn: 'B' }],
    7,
  ],
  [{ unitId: 3, rate: 12 }, [{ goodsSn: 'A', unitId: 3, rate: 12 }], undefined],
])('names the lines of %j by their ids, or else by their goods', (sent, refs, ordersDtId) => {
  // A quantity of 1 is needed for a line to be sent at all. These defaults reach the outer lines
  // only, so the accessories state their own `outNumber`.
  const ofGoods = { goodsSn: 'A', outNumber: 1 }
  const serialNo = { ordersDtId, goodsSn: 'A', serialNo: 'S1', remark: '' }
  const other = { goodsSn: 'A', unitId: 1, rate: 1 }
  const lines = toStoreLines(OUT, {
    orderGoods: [sent, other].map((one) => ({ ...ofGoods, ...one })),
    goodsSerialnoList: [serialNo],
  })
  const { orderGoods, goodsSerialnoList } = toSentLines(lines)
  expect(orderGoods).toMatchObject([...refs, other])
  // In the last case the serial number names no line and both lines are of goods A: it must come
  // back once, from the first of them.
  expect(goodsSerialnoList).toEqual([serialNo])
  expect(new Set(withAdditions(lines).map(({ key }) => key)).size).toBe(orderGoods.length)
})

it('does not take an unknown stock for 0', () => {
  const lines = [line({ pending: 5 })]
  expect(lines[0]?.stock).toBeUndefined()
  expect([...fillByStock(lines).values()]).toEqual([5])
  expect(goodsShortOfStock(lines).size).toBe(0)
})

// The sum is 1.795, which rounds to 1.8. Rounded one by one, the quantities would give 1.79 and 0.
it('rounds the sum of the quantities, not each of them', () => {
  const lines = [line({ quantity: 1.791667 }), line({ quantity: 0.003333 })]
  expect(totalOf(lines, 'quantity', 2)).toBe(1.8)
})

// 0.583333 of a box of 12 is 6.999996 pieces and must count as 7. Likewise 1.791667 × 24 is
// 43.000008, which must not exceed a stock of 43.
it('counts whole pieces in a part of a box', () => {
  const [seven, all] = [0.583333, 1.791667].map((quantity) => line({ quantity, rate: 12 }))
  expect(piecesOf(seven ?? line({}))).toBe(7)
  expect([...goodsShortOfStock([{ ...line({}), ...all, rate: 24, stock: 43 }])]).toEqual([])
})

// Rounded to two places first, each line would weigh 0.13, and 0.26 would seem more than the stock
// of 0.25.
it('weighs to the gram what two lines take from one stock', () => {
  const lines = [0.125, 0.125].map((quantity) => line({ quantity, stock: 0.25 }))
  expect([...goodsShortOfStock(lines)]).toEqual([])
})

// One box of the accessory takes 12 pieces of B. A loose piece beside it makes 13, just the stock;
// two make 14.
it('adds lines and accessories up for the stock check', () => {
  const accessory = line({ goodsSn: 'B', stock: 13, rate: 12, quantity: 1 })
  const lines = (quantity: number) => [
    line({ stock: 1, quantity: 1, additions: [accessory] }),
    line({ goodsSn: 'B', stock: 13, quantity }),
  ]
  expect([...goodsShortOfStock(lines(1))]).toEqual([])
  expect([...goodsShortOfStock(lines(2))]).toEqual(['B'])
})

// The first line has room for one piece and keeps b. Its surplus c joins the new d on the second
// line, which holds 3 and already has a.
it('leaves serial numbers on their lines, and shares out the new and the surplus', () => {
  const lines = [
    line({ quantity: 1, serialNos: serials('b', 'c') }),
    line({ quantity: 1, rate: 3, serialNos: serials('a') }),
  ]
  expect(spreadSerialNos(lines, serials('a', 'b', 'c', 'd'))).toEqual([
    serials('b'),
    serials('a', 'c', 'd'),
  ])
})

// The first line takes both, though its quantity is 1, because `toSentLines` leaves out a line of
// quantity 0 together with its serial numbers.
it('leaves no serial number on a line that stays behind, where it would be dropped unseen', () => {
  const lines = [line({ quantity: 1 }), line({ quantity: 0 })]
  expect(spreadSerialNos(lines, serials('a', 'b'))).toEqual([serials('a', 'b'), []])
})

// The second line equals the first in barcode, goods and unit, so it is not offered. The goods
// number A means nothing to a cash register.
it('offers each barcode, goods and unit once, and a cash register only the first barcode', () => {
  const lines = [1, 1, 2].map((unitId) => line({ unitId, barCode: '69' }))
  const ids = (code: string, isCashRegister?: boolean) =>
    matchCode(lines, code, isCashRegister).map((found) => lines.indexOf(found))
  expect([ids('69'), ids('A'), ids('69', true), ids('A', true)]).toEqual([[0, 2], [0, 2], [0], []])
})

// A2 comes before A10, which an order by plain text would turn round. The line with two places is
// counted at both.
it('walks the shelves in order, and ends with goods that have no place', () => {
  const lines = [[], ['A10'], ['A2', 'A10']].map((storageLocations) => ({ storageLocations }))
  const groups = [...getGoodsGroupByStorageLocation(lines)].map(([name, here]) => [
    name,
    here.length,
  ])
  expect(groups).toEqual([
    ['A2', 1],
    ['A10', 2],
    ['', 1],
  ])
})

it('exports what has left, with prices only where they are shown', () => {
  const lines = [
    line({ quantity: 0 }),
    line({ quantity: 3, truePrice: 12.5, serialNos: serials('a', 'b') }),
  ]
  expect(getExportExcelData(lines, 2)).toMatchObject([
    { truePrice: '12.50', trueAmount: '37.50', serialNoStr: 'a,b' },
  ])
  // Prices precise to 0 places are still shown; only a missing precision hides their columns.
  const hasPrices = (places?: number) =>
    getShowTableColumns(places).some(({ key }) => key.startsWith('true'))
  expect([hasPrices(0), hasPrices()]).toEqual([true, false])
})
