import type { CombinedPay, PayWay } from '../rules/payments'
import { stillToCollect } from '../rules/payWays'
import type { Trade } from './types'

/** One attempt to take a payment by scan or card. */
interface OnlineCharge {
  /** The order's payments as they were then. What the client pays late, she pays for these. */
  payments: readonly CombinedPay[]
  /** Missing for a charge of an earlier visit, and for one whose answer was lost. */
  trade?: Trade
  /**
   * Whether it may still take her money. "awaited" is a trade that the user expects to be paid,
   * "inDoubt" one that timed out, was left to itself or was never heard of.
   */
  end: 'awaited' | 'inDoubt' | 'over'
}

/** Where the scan and card payments of an order stand between two taps. */
export interface CollectionStanding {
  payments: readonly CombinedPay[]
  /** The last one, until its money has come. */
  charge?: OnlineCharge
}

export const isTradeOf = (way: PayWay, { payType }: Pick<Trade, 'payType'>) =>
  (way === 'pos') === (payType === 'pos')

function withCharge(
  standing: CollectionStanding,
  change: Partial<OnlineCharge>,
): CollectionStanding {
  const { payments, charge } = standing
  return charge ? { payments, charge: { ...charge, ...change } } : standing
}

/** From before the request leaves, money may be taken, whatever becomes of the answer. */
export const charging = ({ payments }: CollectionStanding): CollectionStanding => ({
  payments,
  charge: { payments, end: 'inDoubt' },
})

/** A saved order may have been charged on an earlier visit. */
export const openedAgain = (standing: CollectionStanding): CollectionStanding =>
  stillToCollect(standing.payments).length > 0 ? charging(standing) : standing

/** `isAwaited` where the client pays on her own phone, and may still have to type her password. */
export const started = (standing: CollectionStanding, trade: Trade, isAwaited: boolean) =>
  withCharge(standing, { trade, end: isAwaited ? 'awaited' : 'inDoubt' })

/** The user no longer waits for the trade. It may be paid all the same. */
export const leftToItself = (standing: CollectionStanding) =>
  standing.charge?.end === 'awaited' ? withCharge(standing, { end: 'inDoubt' }) : standing

/** What the back end says of the trade now. An unknown status says as little as "wait". */
export function heard(
  standing: CollectionStanding,
  trade: Pick<Trade, 'payType' | 'tradeStatus'>,
): CollectionStanding {
  const { charge } = standing
  const { tradeStatus } = trade
  if (!charge) return standing
  if (tradeStatus !== 'success' && tradeStatus !== 'close')
    return charge.end === 'over' ? withCharge(standing, { end: 'inDoubt' }) : standing

  const paid =
    tradeStatus === 'success' &&
    stillToCollect(charge.payments).find(({ type }) => isTradeOf(type, trade))
  // The order's newest trade may be that of its other payment, whose money has come before.
  if (!paid) return withCharge(standing, { end: 'over' })
  // What was saved as cash, which a back end may call a success as well, is cash no more.
  const collected = { ...paid, tradeStatus, payType: undefined }
  return { payments: charge.payments.map((payment) => (payment === paid ? collected : payment)) }
}

export const isInDoubt = ({ charge }: CollectionStanding) =>
  charge !== undefined && charge.end !== 'over'

/**
 * What the next tap does for the order's money. None is taken beside a trade that may still be paid,
 * unless the user was asked. `isAsCharged` while the order is what the client was charged for.
 */
export function nextTap(
  { payments, charge }: CollectionStanding,
  isAsCharged: boolean,
): 'awaitTrade' | 'ask' | 'charge' | 'sell' {
  const isDue = stillToCollect(payments).length > 0
  if (charge?.end === 'awaited') return isDue && isAsCharged ? 'awaitTrade' : 'ask'
  if (charge?.end === 'inDoubt' && !isDue) return 'ask'
  return isDue ? 'charge' : 'sell'
}
