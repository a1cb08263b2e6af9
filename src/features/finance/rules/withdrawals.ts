/*
 * Holds the texts for withdrawal states and proxy account movements, and the checks before money
 * is withdrawn. `findWithdrawalProblem` starts with `findAccountProblem`, so a locked or empty
 * account is reported before anything typed.
 */
import type { ProxyAccount, WithdrawalRequest } from '../proxyTypes'

export const WITHDRAWAL_STATES = [
  { value: 'new', text: '待审核', tone: 'warning' },
  { value: 'cashing', text: '银行处理中', tone: 'warning' },
  { value: 'done', text: '完成', tone: 'good' },
  { value: 'failed', text: '失败', tone: 'danger' },
] as const

/**
 * A missing or unknown status gets a warning entry that has no `value`, so callers cannot count on
 * that member.
 */
export const stateOf = (status?: string | null) =>
  WITHDRAWAL_STATES.find(({ value }) => value === status) ??
  ({ text: '未知', tone: 'warning' } as const)

export const FLOW_TYPES = [
  { value: 1, text: '货款到账' },
  { value: 11, text: '提现' },
  { value: 12, text: '提现失败退款' },
]

export const getFlowType = (businessItem?: number | null) =>
  FLOW_TYPES.find(({ value }) => value === businessItem)?.text ?? '其它'

/** Why nothing at all can be withdrawn, if so. */
export function findAccountProblem({ isLock, balance }: ProxyAccount) {
  if (isLock) return '账户已锁定，提现处理完成后才能再次提现！'
  return balance > 0 ? undefined : '账号余额不足！'
}

type Payout = Pick<WithdrawalRequest, 'amount' | 'cashAccount' | 'cashName'>

export function findWithdrawalProblem(account: ProxyAccount, request: Payout) {
  // A missing amount counts as 0: it passes the maximum and is reported last, after the account
  // number and the name. Exactly the balance is allowed, such as 100 of 100.
  const { amount = 0, cashAccount, cashName } = request
  const accountProblem = findAccountProblem(account)
  if (accountProblem) return accountProblem
  if (amount > account.balance) return '超过可提现的最大金额！'
  if (!cashAccount.trim()) return '请输入收款账号！'
  if (!cashName.trim()) return '请输入收款人姓名！'
  return amount > 0 ? undefined : '请输入提现金额！'
}
