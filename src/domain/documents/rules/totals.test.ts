/*
 * Pins down the arithmetic from line total to amount due, the first payment proposed, automatic
 * rounding, and the limits on typed amounts and business dates. Expected values are exact decimals
 * compared with toBe, so binary drift such as 0.1 + 0.2 would fail.
 */
import { expect, it } from 'vitest'
import { businessTimeRange, checkBusinessTime } from './businessTime'
import {
  checkAlreadyPaid,
  checkOrderEditAlreadyPaidLimit,
  defaultAlreadyPaid,
  LIMITALREADYPAIDNEW,
  orderTotals,
} from './totals'
import { checkWipeZeroValid, getOrderWipeZero } from './wipeZero'

// The first row runs 58.7 - 10 - 31 = 17.7, plus 5.1 is 22.8, less 0.8 is 22. In the third, the
// coupon exceeds the lines, which stop at 0, so the other cost of 3 stays due in full.
it.each([
  [58.7, { couponPromotionAmount: 10, promotionAmount: 31, otherCost: '5.1', wipeZero: 0.8 }, 22],
  [0.1, { otherCost: 0.2, wipeZero: '' }, 0.3],
  [8, { couponPromotionAmount: 10, otherCost: 3 }, 3],
  [99.5, { wipeZero: -0.5 }, 100],
])('lines of %d with %j leave %d due', (totalAmount, adjustments, due) => {
  expect(orderTotals(totalAmount, adjustments).totalInvoiceAmount).toBe(due)
})

// A negative balance reduces the proposal, 80.1 - 50 = 30.1, but not below 0. Client 0 is decided
// first, so neither balance nor zeroPaid affects the last row.
it.each([
  [30, 7, -50, false, 0],
  [80.1, 7, -50, false, 30.1],
  [80, 7, 200, false, 80],
  [80, 7, 0, true, 0],
  [80, 0, -50, true, 80],
])(
  'of %d, client %d with balance %d (zeroPaid %s) pays %d',
  (due, clientId, clientBanlance, zeroPaid, paid) => {
    expect(defaultAlreadyPaid(due, { clientId, clientBanlance, zeroPaid })).toBe(paid)
  },
)

// Negative totals round along the number line: -1.2 goes down to -2, which wipes 0.8. An accuracy
// without an entry, such as fen, falls back to two places.
it.each([
  [123.45, 'jiao', 'downWipeZero', 0.05],
  [123.45, 'jiao', 'upWipeZero', -0.05],
  [123.45, 'jiao', 'rounding', -0.05],
  [99.5, 'yuan', 'rounding', -0.5],
  [99.49, 'yuan', 'rounding', 0.49],
  [-0.5, 'yuan', 'rounding', -0.5],
  [-1.2, 'yuan', 'downWipeZero', 0.8],
  [1.239, 'fen', 'downWipeZero', 0.009],
  [120, 'yuan', 'upWipeZero', 0],
  [1.5, 'yuan', 'none', 0],
])('%d to the %s by %s wipes %d', (total, accuracy, rule, wiped) => {
  expect(getOrderWipeZero(total, { accuracy, rule })).toBe(wiped)
})

it.each([
  ['abc', undefined],
  ['55', undefined],
  ['55.01', '抹零金额不可大于55'],
  ['-100000000', undefined],
  ['-100000000.01', '抹零金额不可小于-100000000'],
])('a wipe-zero of "%s" on 55: %s', (typed, objection) => {
  expect(checkWipeZeroValid(typed, 55)).toBe(objection)
})

it('bounds the amounts received', () => {
  const order = { totalInvoiceAmount: 100, receiptFinished: 30 }
  // The most that fits is 100 - 20 - 30 = 50, and exactly that passes.
  expect(checkOrderEditAlreadyPaidLimit('50', 20, order)).toBeUndefined()
  expect(checkOrderEditAlreadyPaidLimit('50.01', 20, order)).toMatch('不能大于改单后总应收金额')
  expect(checkAlreadyPaid(LIMITALREADYPAIDNEW, 0)).toBeUndefined()
  expect(checkAlreadyPaid(-LIMITALREADYPAIDNEW - 1, 0)).toBe('输入金额超出限制')
  // Each amount is within the limit alone; only their sum exceeds it.
  expect(checkAlreadyPaid(LIMITALREADYPAIDNEW, 1)).toBe(`实收合计不可大于${LIMITALREADYPAIDNEW}`)
})

it('dates an order before today only with the right', () => {
  const at = (text: string) => new Date(text).getTime()
  const now = at('2025-03-10T09:00')
  const rules = { daysBack: 5, mayBackdate: false, mayDateAhead: true }
  expect(businessTimeRange(now, rules)).toEqual({
    earliest: at('2025-03-05T09:00'),
    latest: at('2025-04-09T09:00'),
  })
  // Midnight today passes although it is before now. One minute earlier is refused despite lying
  // within the five days back.
  expect(checkBusinessTime(at('2025-03-10T00:00'), now, rules)).toBeUndefined()
  expect(checkBusinessTime(at('2025-03-09T23:59'), now, rules)).toMatch('没有补录权限')
})
