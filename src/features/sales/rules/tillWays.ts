import { add, Big, leftOrZero, sum, sumBy, toBig, toNumber } from '@/foundation/core/numbers/exact'
import { uniqueArray } from '@/foundation/core/collections/collections'
import { lbCurrency } from '@/foundation/core/numbers/money'
import type { SettlementAccount } from '@/domain/accounts/types'
import { accountFields, type CombinedPay } from '@/domain/documents/rules/payments'
import { isFromBalance, ONLINE_ACCOUNT } from '@/domain/documents/rules/payWays'
import type { Refusal } from '@/domain/lines/rules/types'

/** What one account takes at the till. A sale has at most two, in the order of the accounts' ids. */
export interface TillWay {
  account: SettlementAccount
  amount: number
}

type Ways = readonly TillWay[]

export const TWO_AT_MOST: Refusal = { message: '最多设置两种支付方式', isToast: true }

export const wayOf = (ways: Ways, { id }: SettlementAccount) =>
  ways.find(({ account }) => account.id === id)

export const isByScan = ({ name }: SettlementAccount) => name === ONLINE_ACCOUNT

/** Below 0 too much is paid. */
export const debtOf = (ways: Ways, due: number) =>
  toNumber(sum([due]).minus(sumBy(ways, (way) => way.amount)))

/** A tap moves the single way, with its amount, to that account. */
export function tapAccount(
  ways: Ways,
  account: SettlementAccount,
  due: number,
  isClearPay = false,
): Ways | Refusal {
  if (ways.length > 1) return TWO_AT_MOST
  return [{ account, amount: ways[0]?.amount || (isClearPay ? 0 : due) }]
}

const byAccount = (one: TillWay, other: TillWay) => one.account.id - other.account.id

/** Of two ways into one account the cashier sees the sum. */
export const joinWays = (ways: Ways): TillWay[] =>
  uniqueArray(
    ways.map(({ account }) => account),
    'id',
  ).map((account) => ({
    account,
    amount: toNumber(
      sumBy(
        ways.filter((way) => way.account.id === account.id),
        (way) => way.amount,
      ),
    ),
  }))

/** Without an amount the account is taken out. The other way always takes the remainder. */
export function enterAmount(
  ways: Ways,
  account: SettlementAccount,
  amount: number | undefined,
  due: number,
): Ways {
  const others = ways
    .filter((way) => way.account.id !== account.id)
    .map((way) => ({ ...way, amount: leftOrZero(due, amount) }))
  const all = amount === undefined ? others : [...others, { account, amount }]
  return all.sort(byAccount)
}

/** What the keypad starts with. */
export const suggestedAmount = (ways: Ways, account: SettlementAccount, due: number) =>
  wayOf(ways, account)?.amount || (ways.length > 1 ? 0 : leftOrZero(due, ways[0]?.amount))

/**
 * A single way follows the amount due, unless it stands at the 0 that `zeroPaid` starts it with. Of two,
 * the one that was typed stays as far as that much is due, and the other takes the remainder.
 */
export function followDue(
  ways: Ways,
  due: number,
  zeroPaid: boolean,
  typed?: SettlementAccount,
): Ways {
  const [only, second] = ways
  if (!only) return ways
  if (!second) return !zeroPaid || only.amount ? [{ ...only, amount: due }] : ways
  const kept = (typed && wayOf(ways, typed)) ?? second
  return enterAmount(ways, kept.account, Math.min(kept.amount, due), due)
}

export function payButtonMsg(ways: Ways, due: number): string {
  const debt = debtOf(ways, due)
  const parts = ways.map(({ account, amount }) => account.name + lbCurrency(amount))
  return [...parts, ...(debt > 0 || ways.length === 0 ? [`欠款${lbCurrency(debt)}`] : [])].join(
    '  ',
  )
}

export function waysObjection(ways: Ways): string | undefined {
  if (ways.length === 0) return '请选择支付方式'
  const emptyScan = ways.findIndex(({ account, amount }) => isByScan(account) && amount <= 0)
  return ['扫码收银金额必须大于零', '收银金额必须大于零'][emptyScan]
}

/** The ways of a draft's payments, as far as their accounts can be used. */
export const waysOfPayments = (
  payments: readonly CombinedPay[],
  accounts: readonly SettlementAccount[],
): TillWay[] =>
  getLsCombinedPays(payments)
    .flatMap(({ accountId, amount }) => {
      const account = accounts.find(({ id }) => id === accountId)
      return account ? [{ account, amount }] : []
    })
    .sort(byAccount)

/** The order's payments. They keep the numbers that an earlier attempt got for their places. */
export const toPayments = (ways: Ways, before: readonly CombinedPay[]): CombinedPay[] =>
  ways.map(({ account, amount }, place) => ({
    ...accountFields(account),
    type: isByScan(account) ? 'barpay' : 'cash',
    amount,
    combinedSn: before[place]?.combinedSn ?? '',
  }))

/** As any order's, but the client's balance is sent also where it pays nothing. */
export function getLsCombinedPays(payments: readonly CombinedPay[]): CombinedPay[] {
  const hasSecondMoney = (payments[1]?.amount ?? 0) > 0
  return payments.filter(
    (payment, place) =>
      payment.amount !== 0 || isFromBalance(payment) || (place === 0 && !hasSecondMoney),
  )
}

/** The last decimal place that stays. Each is named after the coin that is wiped. */
const KEPT_PLACES = { fen: 1, jiao: 0, yuan: -1 }

export type WipedCoin = keyof typeof KEPT_PLACES

export const smallChangeOf = (amount: number, coin: WipedCoin) =>
  toNumber(toBig(amount).minus(toBig(amount).round(KEPT_PLACES[coin], Big.roundDown)).abs())

/** What the client owes once `amount` is charged to her. Nothing where her balance covers it. */
export function debtAfter(banlance: number, amount: number): number | undefined {
  const debt = add(banlance, amount)
  return debt > 0 ? debt : undefined
}
