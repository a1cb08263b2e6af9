import { add, leftOrZero } from '@/foundation/core/numbers/exact'
import type { SettlementAccount } from '@/domain/accounts/types'
import {
  ALREADY_COLLECTED,
  type CombinedPay,
  isCollected,
  type PayWay,
  totalPaid,
} from './payments'

/** Two accounts that the back end tells by name: the client's stored balance, and scan-to-pay. */
export const BALANCE_ACCOUNT = '余额支付'
export const ONLINE_ACCOUNT = 'Tavrel支付'

export const BALANCE_IS_FOR_CLIENTS = '余额支付只能用于客户的单据'

export const isFromBalance = ({ accountName }: Pick<CombinedPay, 'accountName'>) =>
  accountName === BALANCE_ACCOUNT

/**
 * A balance pays no more than is due beside the other payments. Taken out and credited again, the rest
 * would look like money that is owed to her.
 */
export function withBalanceInDue(payments: readonly CombinedPay[], due: number): CombinedPay[] {
  let rest = leftOrZero(due, totalPaid(payments.filter((payment) => !isFromBalance(payment))))
  return payments.map((payment) => {
    if (!isFromBalance(payment)) return payment
    const amount = Math.min(payment.amount, rest)
    rest = add(rest, -amount)
    return amount === payment.amount ? payment : { ...payment, amount }
  })
}

/** The accounts that hold money. */
export const moneyAccounts = <Account extends { name: string }>(accounts: readonly Account[]) =>
  accounts.filter(({ name }) => name !== BALANCE_ACCOUNT)

/** With the balance that already pays, also where the shop has stopped offering it since. */
export function withBalanceOf(
  payments: readonly CombinedPay[],
  accounts: readonly SettlementAccount[],
): readonly SettlementAccount[] {
  const { accountId: id, accountName: name } = payments.find(isFromBalance) ?? {}
  return !id || !name || accounts.some((account) => account.id === id)
    ? accounts
    : [...accounts, { id, name }]
}

export const PAY_WAY_TEXTS: Record<PayWay, string> = {
  cash: '现金收款',
  barpay: '扫码收款',
  pos: 'POS刷卡',
}

/** The payments whose money is taken by scan or card, collected or not. */
export const onlinePayments = (payments: readonly CombinedPay[]) =>
  payments.filter(({ type, amount }) => (type === 'barpay' || type === 'pos') && amount > 0)

export const stillToCollect = (payments: readonly CombinedPay[]) =>
  onlinePayments(payments).filter((payment) => !isCollected(payment))

/** A part of the money has been collected, and more is still to come the same way. */
export const isHalfPaid = (payments: readonly CombinedPay[]) =>
  payments.some(isCollected) && stillToCollect(payments).length > 0

const BOX_TAKES_ONE = '盒子机器不支持扫码和POS同时支付'

/** Why a payment cannot go that way beside the other one, if so. A box terminal takes one trade an order. */
export function payWayObjection(
  way: PayWay,
  payment: CombinedPay,
  other: CombinedPay | undefined,
  isBoxTerminal: boolean,
): string | undefined {
  const otherWay = other && other.amount > 0 ? other.type : undefined
  if (way === 'barpay') {
    if (other?.type === 'barpay') return "组合收款不支持同时选择'扫码收款'"
    if (payment.amount <= 0) return '使用扫码收款时实收金额须大于零！'
  }
  if (way === 'pos') {
    if (payment.amount <= 0) return '实收金额不能小于等于0，无法使用POS收款'
    if (otherWay === 'pos') return '不能重复选择POS刷卡支付'
  }
  if (isCollected(payment)) return ALREADY_COLLECTED.message
  const isSecondTrade = way !== 'cash' && otherWay !== undefined && otherWay !== 'cash'
  return isBoxTerminal && isSecondTrade ? BOX_TAKES_ONE : undefined
}
