/*
 * Checks the rules for entering money: what is due, what an entry is refused for, the balance it
 * leaves and the request that is sent. Most cases build an entry with `entry` and name just the
 * fields that matter, and `order` makes the orders it settles. Amounts are expected as exact
 * decimals, cut to two places and not rounded.
 */
import { expect, it } from 'vitest'
import type { OpenOrder } from '../types'
import { aMonthBefore, sameDayOfLastMonth } from './ledger'
import {
  amountToClear,
  exceedsDebt,
  findEntryProblem,
  type MoneyEntry,
  toMoneyRequest,
} from './moneyEntry'
import { amountDue, balanceAfter } from './shares'

/**
 * `receiptRemain` is what is still open, below 0 for a return. `receiptAmount` is the share
 * settled now: undefined means the field was emptied, while 0 means the money does not reach the
 * order.
 */
const order = (receiptRemain: number, receiptAmount?: number, ordersSn = 'XS1'): OpenOrder => ({
  ordersSn,
  businessTime: 0,
  finalAmount: receiptRemain,
  receiptRemain,
  receiptAmount,
})

/**
 * An empty receipt that has its account and item, so that a case fails for its own reason and not
 * for a missing choice.
 */
const entry = (fields: Partial<MoneyEntry>): MoneyEntry => ({
  payOrCharge: 0,
  account: { id: 1, name: '现金' },
  accountItem: { id: 2, name: '销售收入' },
  createTime: 0,
  remark: '',
  receiptOrders: [],
  pictures: [],
  ...fields,
})

/**
 * Text with a time but no zone is read as local time, the clock on which the rules work too.
 */
const time = (text: string) => new Date(text).getTime()

// A discount brings the amount nearer to 0 from either side and never past it: -300 with 20 gives
// -280, and 5 with 8 gives 0.
it.each([
  [300, 20, 280],
  [-300, 20, -280],
  [0.3, 0.1, 0.2],
  [-12.349, undefined, -12.34],
  [5, 8, 0],
  [-5, 8, 0],
])('asks for orders of %d with a discount of %s: %d', (total, discount, due) => {
  expect(amountDue(total, discount, 2)).toBe(due)
})

it('leaves out an order that the money does not reach', () => {
  const partly = entry({ receiptAmount: 5, receiptOrders: [order(9, 5), order(9, 0, 'XS2')] })
  expect(findEntryProblem(partly, 0, 'nothing')).toBeUndefined()
  const { receiptOrders } = toMoneyRequest(partly, { oppositeSideId: 3, moment: 0, places: 2 })
  expect(receiptOrders).toEqual([{ ordersSn: 'XS1', receiptAmount: 5 }])
})

// All start from a balance of 100. The discount follows the direction of the money: 100 - 70.1 -
// 0.2 = 29.7 for a receipt, but 100 + 280 + 20 = 400 where a return is paid back. Where no money
// moves, the sign of the orders decides, hence 110.
it.each<[string, Partial<MoneyEntry>, number]>([
  ['a receipt with a discount', { receiptAmount: 70.1, discountAmount: 0.2 }, 29.7],
  ['a refund with a discount', { payOrCharge: 1, receiptAmount: 50, discountAmount: 5 }, 155],
  [
    'a return paid back less a discount',
    { receiptAmount: -280, discountAmount: 20, receiptOrders: [order(-300, -300)] },
    400,
  ],
  [
    'a return of which all is let off',
    { receiptAmount: 0, discountAmount: 10, receiptOrders: [order(-10, -10)] },
    110,
  ],
  [
    'a return set off against more than it, with a discount',
    { receiptAmount: 45, discountAmount: 5, receiptOrders: [order(-300, -300)] },
    50,
  ],
])('foretells the balance after %s', (_, fields, after) => {
  expect(balanceAfter(100, entry(fields))).toBe(after)
})

// The text 'nothing' is passed in as the message for an empty entry, which tells that refusal from
// the others. Orders are judged first. The limit on the amount received does not hold where there
// are orders, as their open remainders already bound the shares.
it.each<[string, Partial<MoneyEntry>, string | undefined]>([
  ['nothing', {}, 'nothing'],
  ['a discount alone', { discountAmount: 10 }, undefined],
  ['no account', { receiptAmount: 1, account: undefined }, '请选择账户和账目类型！'],
  ['the largest amount', { receiptAmount: 99_999_999.99 }, undefined],
  ['more', { receiptAmount: 1e8 }, '输入金额超出限制'],
  ['more, for orders', { receiptAmount: 1e8, receiptOrders: [order(5, 5)] }, undefined],
  [
    'more than is open',
    { receiptAmount: 6, receiptOrders: [order(5, 6)] },
    '单据XS1的核销金额应在 0 与 5 之间',
  ],
  [
    'a return settled like a sale',
    { receiptAmount: 1, receiptOrders: [order(-5, 1)] },
    '单据XS1的核销金额应在 0 与 -5 之间',
  ],
  ['an emptied order', { receiptAmount: 1, receiptOrders: [order(5)] }, '请输入单据XS1的核销金额'],
  ['an order that nothing reaches', { receiptOrders: [order(5, 0)] }, 'nothing'],
  ['a sale paid before', { receiptOrders: [order(5, 5)] }, undefined],
  ['a sale against a return', { receiptOrders: [order(5, 5), order(-5, -5, 'XT1')] }, undefined],
])('judges %s', (_, fields, problem) => {
  expect(findEntryProblem(entry(fields), 0, 'nothing')).toBe(problem)
})

// What counts is whether the money carries the balance past 0. From 0, a receipt of 0.01 leaves
// -0.01, and 5 paid back leaves 5. Where no money moves, the answer is false even at a balance
// below 0.
it.each<[number, Partial<MoneyEntry>, boolean]>([
  [0, { receiptAmount: 0.01 }, true],
  [5, { receiptAmount: 4, discountAmount: 1 }, false],
  [0, { receiptAmount: -5, receiptOrders: [order(-5, -5)] }, true],
  [-5, { payOrCharge: 1, receiptAmount: 5 }, false],
  [-5, { receiptOrders: [order(5, 5)] }, false],
])('at a balance of %d, %o is more than is owed: %s', (balance, fields, isMore) => {
  expect(exceedsDebt(balance, entry(fields))).toBe(isMore)
})

// A refund clears what is owed to the party, so -380 gives 380. A receipt has nothing to clear
// there and gives 0.
it.each<[number, Partial<MoneyEntry>, number]>([
  [800.3, { discountAmount: 0.1 }, 800.2],
  [-380, { payOrCharge: 1 }, 380],
  [-380, {}, 0],
])('clears a balance of %d', (balance, fields, amount) => {
  expect(amountToClear(balance, entry(fields))).toBe(amount)
})

// The sign is carried by `realAmount` alone, and the discount stays above 0.
it('sends a refund below 0, cut', () => {
  const refund = entry({ payOrCharge: 1, receiptAmount: 12.349, discountAmount: 1.009 })
  expect(toMoneyRequest(refund, { oppositeSideId: 3, moment: 0, places: 2 })).toMatchObject({
    realAmount: -12.34,
    discountAmount: 1,
  })
})

// The moment of booking is 15:20:07 on 4 March. Midnight of an earlier day takes on that time of
// day, but 23:59 of the day before is kept.
it.each([
  ['on the chosen day at the present time', '2025-03-01T00:00', '2025-03-01T15:20:07'],
  ['now, though it was begun before', '2025-03-04T15:10', '2025-03-04T15:20:07'],
  ['as begun, where midnight has passed since', '2025-03-03T23:59', '2025-03-03T23:59'],
])('dates money %s', (_, day, booked) => {
  const moment = time('2025-03-04T15:20:07')
  const request = toMoneyRequest(entry({ createTime: time(day) }), {
    oppositeSideId: 3,
    moment,
    places: 2,
  })
  expect(request.createTime).toBe(time(booked))
})

// February 2025 has no 31st: dayjs stops at the 28th, while `setMonth` runs three days over to 3
// March.
it.each([
  ['2025-03-31', '2025-02-28', '2025-03-03'],
  ['2025-01-15', '2024-12-15', '2024-12-15'],
])('on %s begins the ledger on %s and the open orders on %s', (...days) => {
  const [today = 0, ...begins] = days.map((day) => time(`${day}T09:00`))
  expect([aMonthBefore(today), sameDayOfLastMonth(today)]).toEqual(begins)
})
