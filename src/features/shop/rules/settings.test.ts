/*
 * Exercises the settings rules of the shop on plain data. Where a table is edited, the result of
 * one function feeds the next, storeRows into toShopStores and storePayRows into
 * toStorePayConfigs, so these cases fix the whole way from the saved record to what is sent.
 */
import { describe, expect, it, test } from 'vitest'
import type { Storehouse } from '@/domain/company/types'
import { toggleDeliveryType } from './deliveryTypes'
import { isStillRunning, orderFigures } from './orderFigures'
import { offeredTo, storePayRows, toStorePayConfigs } from './payDefaults'
import { storehousesFor, storeRows, toShopStores } from './storeBinding'
import { withBegin, withEnd } from './visitPeriod'
import { visitsByClient } from './visits'

// Each list is a sequence of taps, not a final state: [1, 1] ticks 1 and unticks it again, which
// leaves an empty text and the code 1. Both types give 0 in either order, while the text keeps the
// order of the taps.
test.each([
  [[1, 2], '1;2;', 0],
  [[2, 1], '2;1;', 0],
  [[2], '2;', 2],
  [[1], '1;', 1],
  [[1, 1], '', 1],
])('ticking the delivery types %j gives "%s" and %i', (taps, showDeliveryType, deliveryType) => {
  const none = { showDeliveryType: '', deliveryType: 1 }
  // reduce also hands over an index and the array, which toggleDeliveryType does not take.
  expect(taps.reduce(toggleDeliveryType, none)).toEqual({ showDeliveryType, deliveryType })
})

describe('the stores of the shop', () => {
  const stores = [
    { val: 1, text: '总店' },
    { val: 2, text: '城南分店' },
    { val: 3, text: '城北分店' },
  ]

  it('saves the public store always, and leaves out what is neither enabled nor bound', () => {
    const saved = [
      { storeId: 1, isSelectable: 1 },
      { storeId: 2, storeSelectable: 0 as const, storehouseIds: [3] },
    ]
    const rows = storeRows(stores, saved)
    // Three stores give four rows, since the public store 0 comes first. Store 2 is off but bound
    // to warehouse 3, so it is saved all the same, while store 3 drops out.
    expect(rows.map(({ enable }) => enable)).toEqual([true, true, false, false])
    expect(toShopStores(rows)).toEqual([
      { storeId: 0, storeSelectable: 1, storehouseIds: [] },
      { storeId: 1, storeSelectable: 1, storehouseIds: [] },
      { storeId: 2, storeSelectable: 0, storehouseIds: [3] },
    ])
  })

  it('offers a bound warehouse even if it was disabled or moved, and no other such', () => {
    const all: Storehouse[] = [
      { id: 1, name: '总仓', storeId: 1, status: 1 },
      { id: 2, name: '停用仓', storeId: 1, status: 0 },
      { id: 3, name: '城南仓', storeId: 2, status: 1 },
    ]
    const offered = (storeId: number, storehouseIds: number[]) =>
      storehousesFor({ storeId, storehouseIds }, all).map(({ id }) => id)
    // Warehouse 2 has status 0 and warehouse 3 belongs to store 2, so store 1 gets them only once
    // its own storehouseIds name them.
    expect(offered(0, [])).toEqual([1, 3])
    expect(offered(1, [])).toEqual([1])
    expect(offered(1, [2, 3])).toEqual([1, 2, 3])
  })
})

describe('payments by store', () => {
  const stores = [
    { storeId: 0, storeName: '公共门店' },
    { storeId: 2, storeName: '城南分店' },
  ]

  it('sends the filled rows, a mark for a payment without any, and nothing for one that is off', () => {
    const saved = [{ storeId: 2, payType: 1, storehouseId: 3, accountId: null }]
    const cod = storePayRows(stores, saved, 'cod')
    const wxpay = storePayRows(stores, saved, 'wxpay')
    // The one saved entry has payType 1, which is cod, so the wxpay rows are empty and shrink to a
    // single mark under store 0. The two methods without a table add nothing.
    expect(toStorePayConfigs({ cod, wxpay })).toEqual([
      { storeId: 2, payType: 1, storehouseId: 3, accountId: null },
      { storeId: 0, payType: 2, storehouseId: null, accountId: null },
    ])
  })

  it('offers a store its own accounts, the public one all, and keeps the chosen one', () => {
    const accounts = [
      { id: 1, storeId: 0 },
      { id: 2, storeId: 2 },
      { id: 3, storeId: 2, status: 0 },
    ]
    const ids = (storeId: number, chosen: number | null) =>
      offeredTo(storeId, accounts, chosen).map(({ id }) => id)
    // Account 3 has status 0 and shows up for store 2 only while it is the chosen one.
    expect([ids(0, null), ids(2, null), ids(2, 3)]).toEqual([[1, 2], [2], [2, 3]])
  })
})

it('shows a client once, with her latest visit and all of them, the oldest first', () => {
  const visit = (clientId: number, visitTime: string, accessSource = '') => ({
    clientId,
    visitTime,
    accessSource,
  })
  const [first, second] = visitsByClient([
    visit(1, '2026-01-02 09:00:00', 'a'),
    visit(2, '2026-01-02 10:00:00'),
    visit(1, '2026-01-02 08:00:00'),
    visit(1, '2026-01-02 09:00:00', 'b'),
  ])
  // Client 2 leads because her visit at 10:00 is later than the last one of client 1. The two
  // visits at 09:00 tie and keep their given order, which makes b the latest.
  expect([first?.latest.clientId, second?.latest.clientId]).toEqual([2, 1])
  expect(second?.visitList.map(({ accessSource }) => accessSource)).toEqual(['', 'a', 'b'])
  expect(second?.latest.accessSource).toBe('b')
})

it('visits are sought on one whole day where the start and the end have crossed', () => {
  // A date with a time but no zone is parsed as local time, so these bounds are local days
  // wherever the test runs.
  const at = (text: string) => new Date(`2026-01-${text}`).getTime()
  const wholeDay = { createTimeBegin: at('05T00:00'), createTimeEnd: at('05T23:59:59.999') }
  const period = { ...wholeDay, createTimeBegin: at('02T00:00') }
  // The new start on the 8th lies after the end on the 5th, and the day of the end is kept.
  expect(withBegin(period, at('08T00:00')).period).toEqual(wholeDay)
  // Here the new end lies before the start, and the day of the start is kept.
  expect(withEnd(wholeDay, at('03T00:00'), at('09T10:00')).period).toEqual(wholeDay)
  const today = { createTimeBegin: at('05T00:00'), createTimeEnd: at('05T10:00') }
  // With 10:00 of the same day as the third argument, the period ends at 10:00 and not at the end
  // of the day.
  expect(withEnd(today, at('03T00:00'), at('05T10:00')).period).toEqual(today)
})

it('adds the days up, and takes the last one for today', () => {
  // The number of each day is its index, so 0, 1 and 2 add up to 3 and today has 2.
  const days = [0.1, 0.2, 12.5].map((amount, number) => ({ number, amount }))
  expect(orderFigures(days)).toEqual({
    ordersNumber: 3,
    ordersAmount: 12.8,
    todayOrdersNumber: 2,
    todayOrdersAmount: 12.5,
  })
  expect(Object.values(orderFigures([]))).toEqual([0, 0, 0, 0])
})

// Midnight in China is 16:00 UTC of the day before, and a bare date ends at its first moment. The
// end itself still counts as running, one second later does not. A missing end parses to NaN, and
// comparing with NaN gives false.
test.each([
  ['2026-03-01', '2026-02-28T16:00:00Z', true],
  ['2026-03-01', '2026-02-28T16:00:01Z', false],
  ['2026-03-01 12:00:00', '2026-03-01T04:00:00Z', true],
  ['2026-03-01T12:00:00', '2026-03-01T04:00:01Z', false],
  [undefined, '2026-03-01T00:00:00Z', false],
])('an activity that ends at %s in China runs at %s: %s', (endTime, now, isRunning) => {
  expect(isStillRunning(endTime, Date.parse(now))).toBe(isRunning)
})
