import { leftOrZero, sum, sumBy, toNumber } from '@/foundation/core/numbers/exact'
import type { SettlementAccount } from '@/domain/accounts/types'
import type { Refusal } from '@/domain/lines/rules/types'

export const ALREADY_COLLECTED: Refusal = { message: '已收款不能修改', isToast: true }

export const MAY_BE_PREPAID: Refusal = {
  message: '买家可能已付款。如果没有收到，请先修改收款方式',
  isToast: true,
}

export function newPayment(account: SettlementAccount | undefined): CombinedPay {
  return { ...accountFields(account), type: 'cash', amount: 0, combinedSn: '' }
}

export function accountFields(account: SettlementAccount | undefined) {
  return { accountId: account?.id ?? '', accountName: account?.name ?? '' } as const
}

/** By scan or card. A back end may call cash a success too, which anybody can correct. */
export const isCollected = ({ tradeStatus, payType }: CombinedPay): boolean =>
  tradeStatus === 'success' && payType !== 'cash'

/** The money is in, or may be. It is neither charged nor counted anew by itself. */
export const staysAsIs = (payment: CombinedPay): boolean =>
  isCollected(payment) || payment.mayBePrepaid === true

/**
 * Marks what the buyers of a shop's sale may have paid as they ordered. Such money is stored like cash that
 * the counter has noted, and nothing tells the two apart. A scan or a card is never among it.
 */
export const withPrepaid = (payments: readonly CombinedPay[]): CombinedPay[] =>
  payments.map((payment) => ({
    ...payment,
    mayBePrepaid: payment.type === 'cash' && payment.amount > 0,
  }))

export const totalPaid = (payments: readonly Pick<CombinedPay, 'amount'>[]): number =>
  toNumber(sumBy(payments, (payment) => payment.amount))

/** The first payment that can still change takes what is wanted, and a second one nothing. */
export function payByFirst(payments: readonly CombinedPay[], wanted: number): CombinedPay[] {
  const collected = totalPaid(payments.filter(staysAsIs))
  const rest = leftOrZero(wanted, collected)
  const taker = payments.find((payment) => !staysAsIs(payment))
  return payments.map((payment) =>
    staysAsIs(payment) ? payment : { ...payment, amount: payment === taker ? rest : 0 },
  )
}

/**
 * The payments of a document that comes to something else than was paid for it. The first one that
 * can still change makes up the difference, and the second gives way only where that is not enough.
 */
export function payDifference(payments: readonly CombinedPay[], wanted: number): CombinedPay[] {
  let missing = sum([wanted, -totalPaid(payments)])
  return payments.map((payment) => {
    if (staysAsIs(payment)) return payment
    const amount = Math.max(toNumber(missing.plus(payment.amount)), 0)
    missing = missing.plus(payment.amount).minus(amount)
    return { ...payment, amount }
  })
}

/** An account that the warehouse's shop cannot use gives way to one that it can. */
export function withOfferedAccounts(
  payments: readonly CombinedPay[],
  offered: readonly SettlementAccount[],
  usual: SettlementAccount | undefined = offered[0],
): CombinedPay[] {
  return payments.map((payment) =>
    isCollected(payment) || offered.some(({ id }) => id === payment.accountId)
      ? payment
      : { ...payment, ...accountFields(usual) },
  )
}

/** What a save sends: the payments that carry money, or else the first one for its account. */
export function getCombinedPays(payments: readonly CombinedPay[]): CombinedPay[] {
  const withMoney = payments.filter((payment) => payment.amount !== 0)
  return withMoney.length > 0 ? withMoney : payments.slice(0, 1)
}

/**
 * A payment as it is checked and sent, without what only the editor knows. A way that nobody has chosen
 * means nothing where nothing is paid.
 */
export const asSent = ({ isWayChosen, mayBePrepaid, ...payment }: CombinedPay): CombinedPay =>
  isWayChosen || payment.amount !== 0 ? payment : { ...payment, type: 'cash' }

/**
 * The back end numbers the payments that were sent, and wants the numbers back with the next save. An
 * answer that lists none leaves them their former numbers.
 */
export function updateCombinedSn(
  payments: readonly CombinedPay[],
  numbered: readonly CombinedPay[],
  sent: readonly CombinedPay[] = getCombinedPays(payments),
): CombinedPay[] {
  if (numbered.length === 0) return [...payments]
  return payments.map((payment) => ({
    ...payment,
    combinedSn: numbered[sent.indexOf(payment)]?.combinedSn ?? '',
  }))
}

export type PayWay = 'cash' | 'barpay' | 'pos'

/** One of the at most two payments that come with an order. */
export interface CombinedPay {
  accountId: number | ''
  accountName: string
  type: PayWay
  amount: number
  /** Given by the back end, and sent back with every later save. */
  combinedSn: string
  /** "success" once an online payment was collected. */
  tradeStatus?: string
  payType?: string
  /** A shop's buyer may have paid it before there was a sale. Only the editor knows it. */
  mayBePrepaid?: boolean
  /** The user has chosen its way since the editor was opened. Only the editor knows it. */
  isWayChosen?: boolean
}
