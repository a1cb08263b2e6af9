/*
 * Pins down the chart rules at their limits: the longest span of a trend, the short forms of
 * numbers at the axes, the breaking of long names and the months on offer for turnover.
 */
import { expect, it } from 'vitest'
import { DATE, dateFormat } from '@/foundation/core/time/dates'
import { amountTick, inTwoLines, movedSpan, quantityTick, turnOverRateMonths } from './rules'

const span = { begin: Date.parse('2024-03-10T00:00'), end: Date.parse('2024-03-20T23:59') }

// Thirty calendar days are the limit: February 20 to March 20 is 10 + 20 days. April 8 at midnight
// is only 29 days after the begin and not yet full, but noon that day is. A begin after the end is
// passed on unchanged.
it.each([
  ['begin', '2024-02-21', '2024-02-21 2024-03-20', false],
  ['begin', '2024-02-20', '2024-02-20 2024-03-20', true],
  ['begin', '2024-02-19', '2024-02-20 2024-03-20', true],
  ['begin', '2024-03-25', '2024-03-25 2024-03-20', false],
  ['end', '2024-04-08', '2024-03-10 2024-04-08', false],
  ['end', '2024-04-08 12:00', '2024-03-10 2024-04-08', true],
  ['end', '2024-04-20', '2024-03-10 2024-04-08', true],
] as const)('the trend’s %s on %s covers %s', (bound, day, days, isFull) => {
  const moved = movedSpan(span, bound, day)
  const { begin, end } = moved.span
  expect([dateFormat(begin, DATE), dateFormat(end, DATE)].join(' ')).toBe(days)
  expect(moved.isFull).toBe(isFull)
})

it.each([
  [-25_000, '-2.5万', '-25000'],
  [9_999, '9999', '9999'],
  [12_345_678, '1.2345678千万', '1.2345678千万'],
])('writes %d at the axes', (value, amount, quantity) => {
  expect([amountTick(value), quantityTick(value)]).toEqual([amount, quantity])
})

it('breaks a long name once', () => {
  expect(inTwoLines('红富士 加厚加长特大号保鲜袋', 9)).toBe('红富士 加厚加长特大号保\n鲜袋')
  expect(inTwoLines('红富士 保鲜袋', 9)).toBe('红富士 保鲜袋')
})

// The 31st is a hard start, as February has no such day. Each month's value is expected at
// midnight of its last day, here February 29.
it('offers the twelve whole months before this one', () => {
  const months = turnOverRateMonths('2024-03-31 12:00')
  expect([months.length, months[0]?.text, months[11]?.text]).toEqual([12, '2024年2月', '2023年3月'])
  expect(months[0]?.value).toBe(new Date(2024, 1, 29).getTime())
})
