/*
 * Pins down what reports open with and how some of their figures are worked out. The cases cover
 * periods handed over by name or by dates, filters made from a caller's leftovers or from a row,
 * totals, the limit of one year and stored columns. They call the functions directly, without
 * mounting a screen. Only the first group sets the clock.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { DATE, dateFormat } from '@/foundation/core/time/dates'
import { presetPeriod } from '@/foundation/widgets'
import { tradedTotals } from './purchases/purchaseVsSale'
import { storedColumns } from './sales/exportColumns'
import { saleOpening } from './sales/saleOpening'
import { filterOfRow } from './sales/saleReport'
import { salesStatistics } from './salesStatistics/salesStatistics'
import { withinOneYear } from './salesStatistics/yearLimit'
import { handedPeriod } from './timePeriods'

// 15 May 2024 is a Wednesday. 'theWeek' starts on Monday the 13th, while 'thisWeek' is the seven
// days that end today, from the 9th to the 15th.
it.each([
  ['theWeek', '2024-05-13 2024-05-15'],
  ['theQuarter', '2024-04-01 2024-05-15'],
  ['thisWeek', '2024-05-09 2024-05-15'],
])('%s is handed over as %s', (timePeriod, days) => {
  // Registered before the clock is set, so that the real time returns even when the expectation
  // fails.
  onTestFinished(() => void vi.useRealTimers())
  vi.setSystemTime('2024-05-15 12:00')
  const { begin, end } = handedPeriod({ timePeriod }) ?? {}
  expect(`${dateFormat(begin, DATE)} ${dateFormat(end, DATE)}`).toBe(days)
})

it('the dates that are handed over win over the period’s name', () => {
  const dates = { beginTime: 1, endTime: 2 }
  expect(handedPeriod({ timePeriod: 'today', ...dates })).toMatchObject({ begin: 1, end: 2 })
  // An empty period means all time, and undefined means that no period was handed over. Callers
  // rely on the difference.
  expect(handedPeriod({ timePeriod: 'all' })).toEqual({})
  expect(handedPeriod({})).toBeUndefined()
})

it('the sale report opens with what its callers left', () => {
  const period = presetPeriod('yesterday')
  expect(saleOpening({}, { timePeriod: 'yesterday' }).period).toEqual(period)
  const client = { val: 7, text: '王姐' }
  expect(saleOpening({ client })).toEqual({ period: {}, filters: { client } })
  // Store 0 is a real choice, so a check for truthiness would lose it.
  expect(saleOpening({ storeId: 0 }).filters).toEqual({ store: { val: 0, text: '公共' } })
  // The state is left as the text '2' and must come out as the number 2.
  const returns = { orderStatusObj: { val: '2' }, businessTypeObj: { val: 2 } }
  expect(saleOpening({}, returns).filters).toEqual({ state: 2, businessType: 2 })
})

// A null id in a row still stands for someone: it becomes the value 0 and keeps the name it was
// shown with.
it.each([
  ['client', { clientId: null, clientName: '散客' }, { client: { val: 0, text: '散客' } }],
  ['saler', { salerId: 3, salerName: '李' }, { saler: { val: 3, text: '李' } }],
  ['store', { storeId: null, storeName: '公共' }, { store: { val: 0, text: '公共' } }],
  ['salerStore', { storeId: 2, storeName: '东' }, { salerStore: { val: 2, text: '东' } }],
])('a row by %s leads to its own sales only', (dimension, row, filters) => {
  expect(filterOfRow(row, dimension)).toEqual(filters)
})

it('a client whose last purchase is not told is not said to have bought nothing', () => {
  const columns = salesStatistics.views.flatMap((view) => view.columns)
  const last = columns.find(({ key }) => key === 'lastBusinessTime')
  expect(last?.show?.({ trueAmount: 5 })).toBe('')
  expect(last?.show?.({ lastBusinessTime: Date.now() })).toBe('今天')
})

it('adds up quantities as they are shown', () => {
  // Quantities are cut to two decimals before they are added: 2.99 + 2.99 = 5.98, where the raw
  // sum would be 5.998. The amount keeps its 1.005, and figures that no row has come out as 0.
  const rows = [{ purchaseQuantity: 2.999, purchaseAmount: 1.005 }, { purchaseQuantity: 2.999 }]
  expect(tradedTotals(rows)).toEqual({
    purchaseQuantity: 5.98,
    purchaseAmount: 1.005,
    saleQuantity: 0,
    saleAmount: 0,
  })
})

it('keeps a range within a calendar year by moving the picked end', () => {
  const period = { begin: Date.parse('2023-06-01T00:00'), end: Date.parse('2024-02-29T00:00') }
  // A year before 29 February 2024 there is no such day, so the begin moves to 1 March 2023.
  // Months count from 0 here, which makes 2 March.
  const adjusted = withinOneYear('begin', '2023-01-01', period)
  expect(adjusted).toMatchObject({ day: new Date(2023, 2, 1) })
  expect(withinOneYear('begin', '2024-03-01', period)).toBe('开始时间不能大于结束时间')
  // From 1 June 2023 to 31 May 2024 is exactly one year, so nothing has to move.
  expect(withinOneYear('end', '2024-05-31', period)).toBeUndefined()
})

it('stored columns count only beside stored search fields', () => {
  const columns = { type: 'saleRetailList_tableSelectList', fieldKey: 'quantity' }
  const search = { type: 'saleRetailList_searchSelectList', fieldKey: 'searchKey' }
  expect(storedColumns('saleRetailList', [columns])).toEqual([])
  expect(storedColumns('saleRetailList', [columns, search])).toEqual([columns])
})
