/*
 * Pins down the pure finance rules: how a movement is named and where it leads, when an amount
 * counts as none, and in which order a withdrawal is checked. The tables give the input first and
 * the expected result last.
 */
import { expect, it } from 'vitest'
import { findChargeProblem, findTransferProblem } from './entries'
import { moneyLabelOf, targetOf } from './records'
import { findWithdrawalProblem } from './withdrawals'

// The expected labels show item 10 treated as a transfer and item 1 as an opening entry, which
// keeps its label but leads nowhere. With 5 in and 5 out the net is 0, which is not above 0 and so
// reads as an expense.
it.each([
  ['JZ1', 10, 5, 0, null, '账户转入', 'record'],
  ['JZ1', 10, 0, 5, null, '账户转出', 'record'],
  ['JZ1', 42, 5, 0, null, '收入记账', 'record'],
  ['JZ1', 42, 5, 5, null, '支出记账', 'record'],
  ['JZ1', 1, 5, 0, null, '收入记账', undefined],
  ['FK1', 3, 0, 5, null, '付款单', 'record'],
  ['SK1', 2, 5, 0, 'alipayJs', '收款单', 'clientLink'],
  ['XS1', 2, 5, 0, 'alipayBarPay', undefined, 'document'],
])(
  'names and opens %s of item %i, in %i, out %i, paid by %s',
  (businessSn, businessItem, inAmount, outAmount, payType, label, target) => {
    const row = { businessSn, businessItem, inAmount, outAmount, payType }
    expect([moneyLabelOf(row), targetOf(row)]).toEqual([label, target])
  },
)

it('takes an amount below the price precision for none', () => {
  // Cut to 2 places 0.009 is 0 and is refused; at 3 places it stays above 0, so the check moves on
  // to the missing account.
  const entry = { amount: 0.009, createTime: 0, remark: '' }
  const accounts = { fromAccount: { id: 1, name: '' }, toAccount: { id: 2, name: '' } }
  expect(findChargeProblem({ ...entry, type: 1 }, 2)).toEqual({ alert: '金额不允许小于等于0' })
  expect(findChargeProblem({ ...entry, type: 1 }, 3)).toEqual({ toast: '请选择账户' })
  expect(findTransferProblem({ ...entry, ...accounts }, 2)).toEqual({ alert: '金额不允许等于0' })
})

// Several rows carry two faults at once to fix the order of the checks: 100.01 with an empty
// account number has to report the maximum first.
it.each([
  [{ isLock: true, balance: 0 }, {}, '账户已锁定，提现处理完成后才能再次提现！'],
  [{ balance: 0 }, {}, '账号余额不足！'],
  [{}, { amount: 100.01, cashAccount: '' }, '超过可提现的最大金额！'],
  [{}, { cashAccount: ' ', cashName: '' }, '请输入收款账号！'],
  [{}, { cashName: '', amount: 0 }, '请输入收款人姓名！'],
  [{}, { amount: 0 }, '请输入提现金额！'],
  [{}, {}, undefined],
])('checks a withdrawal: %j %j', (sums, typed, problem) => {
  // The row's members are spread last and so override a valid base; the final row changes nothing
  // and has no problem.
  const account = { totalIncome: 100, totalCash: 0, balance: 100, isLock: false, ...sums }
  const payout = { amount: 100, cashAccount: '622', cashName: '陈', ...typed }
  expect(findWithdrawalProblem(account, payout)).toBe(problem)
})
