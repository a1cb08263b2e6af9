/*
 * Checks credit periods from the edited form to the stored rule, its summary and its preview, with
 * month ends as the main concern.
 */
import { expect, it } from 'vitest'
import {
  creditPeriodSummary,
  isValidFixedDays,
  previewMonthly,
  toCreditPeriodEdit,
  toCreditPeriodRule,
} from './creditPeriod'

const monthly = (startDay: number, months: number, ahead: number, settlementDay: number) => ({
  mode: 3,
  days: '30',
  startDay,
  months,
  settlementMonthType: ahead,
  settlementDay,
})

it.each([
  [monthly(1, 1, 1, 10), '每月1日开始，账期1个月，账期结束后次月10日为结算日'],
  [monthly(99, 2, 0, 99), '每月最后一天开始，账期2个月，账期结束后当月最后一天为结算日'],
  [{ ...monthly(1, 1, 1, 10), mode: 2 }, '单据日期后30天'],
  [toCreditPeriodEdit({ creditPeriodMode: 1 }), '关闭'],
])('sums %o up as %s', (edit, summary) => {
  expect(creditPeriodSummary(toCreditPeriodRule(edit))).toBe(summary)
})

it('takes whole days from 1 to 365', () => {
  // '030' fails for its leading zero, although its number would be in range.
  const typed = ['1', '365', '366', '0', '1.5', 'abc', '030', '']
  expect(typed.filter(isValidFixedDays)).toEqual(['1', '365'])
})

// Months count from 0, so 11 is December. In the second case the next period would start on 31
// February, which becomes the 28th, so this one ends on the 27th. In the last, twelve months on
// from April 2025 the 31st becomes 30 April 2026.
it.each([
  [monthly(25, 1, 1, 10), 2025, 11, '2025-12-25 ~ 2026-01-24', '2026-02-10'],
  [monthly(31, 1, 0, 99), 2025, 0, '2025-01-31 ~ 2025-02-27', '2025-02-28'],
  [monthly(99, 2, 1, 99), 2024, 1, '2024-02-29 ~ 2024-04-29', '2024-05-31'],
  [monthly(1, 3, 12, 31), 2025, 0, '2025-01-01 ~ 2025-03-31', '2026-04-30'],
])('previews %o in %i', (edit, year, month, period, settlementDate) => {
  expect(previewMonthly(edit, year)[month]).toEqual({ period, settlementDate })
})
