import { computed, reactive } from 'vue'
import {
  isRequestFailure,
  type SaveTicket,
  settleTicket,
  unlessFailed,
} from '@/foundation/core/http'
import { showAlert, useSave } from '@/foundation/platform'
import type { EditedDocument } from '../editor/types'
import type { Payments } from '../editor/usePayments'
import type { CombinedPay, PayWay } from '../rules/payments'
import { stillToCollect } from '../rules/payWays'
import {
  charging,
  type CollectionStanding,
  heard,
  isInDoubt,
  isTradeOf,
  leftToItself,
  nextTap,
  openedAgain,
  started,
} from './collectionStanding'
import { payOnTerminal, type PosReporting, reportKeptResult } from './payOnTerminal'
import { mayChargeAnew } from './readPayCode'
import { getTradeOfDocument } from './tradeApi'
import type { Trade, TradeStatus } from './types'

/** How a kind of order is charged. */
export interface Till {
  /** Starts the trade of one payment of the saved order, and gives its number. */
  charge(combinedSn: string, payCode: string, ticket: SaveTicket): Promise<string>
  /** Nothing when the back end gives no known state. */
  getStatus(tradeSn: string): Promise<TradeStatus | undefined>
  posReporting: PosReporting
}

/** A card that was charged, but not reported, may still be paid for all that the back end knows. */
const TERMINAL_ENDS = { paid: 'success', unpaid: 'close', unreported: undefined } as const

export type PaidDocument = EditedDocument & { paying: Payments }

/** Charges the scan and card payments of an order, and finds out what became of the last charge. */
export function useCharge({ paying, saved, booked }: PaidDocument, till: Till) {
  const { payments } = paying
  const open = computed(() => (booked ? [] : stillToCollect(payments.value)))
  const openOf = (way: PayWay) => open.value.find(({ type }) => type === way)
  // The order's own backup remembers a charge whose end is not known, and its trade tells what it was.
  const { ticket } = useSave({
    kept: { keys: reactive({ pendingKey: undefined }), whenKept: async () => true },
  })

  let charge: CollectionStanding['charge']
  const standing = (): CollectionStanding => ({ payments: payments.value, charge })
  function move(next: CollectionStanding) {
    charge = next.charge
    // What is written there counts as a change by the user.
    if (next.payments !== payments.value) payments.value = next.payments
  }
  if (saved.value && !booked) move(openedAgain(standing()))

  /** Tells whether the trade's money has come with this. */
  function hear(trade: Pick<Trade, 'payType' | 'tradeStatus'>): boolean {
    const wasCharged = charge !== undefined
    move(heard(standing(), trade))
    return wasCharged && !charge
  }

  /** A request that is still on its way must not arrive after the next one, or answer for it. */
  async function settleRequest() {
    const outcome = await settleTicket(ticket)
    ticket.pendingKey = undefined
    return outcome
  }

  const findNewestTrade = async () =>
    saved.value ? getTradeOfDocument(saved.value.ordersSn) : undefined

  /** A trade that timed out, or whose answer was lost, may have been paid since. */
  async function findLatePayment(isToTell = () => true): Promise<boolean> {
    if (!charge) return false
    const { trade: begun } = charge
    await reportKeptResult(till.posReporting)
    const outcome = await settleRequest()
    const trade = begun ?? (await findNewestTrade())
    const tradeStatus =
      trade?.tradeStatus === 'wait' ? await till.getStatus(trade.tradeSn) : trade?.tradeStatus
    const neverBegan = !trade && outcome?.booked === false
    if (!hear({ ...trade, tradeStatus: neverBegan ? 'close' : tradeStatus })) return false
    if (isToTell() || open.value.length > 0) {
      await showAlert(
        `单据 ${saved.value?.ordersSn} 上一次收款已经支付成功，这次没有重复收款。如果之后又改过内容，请核对。`,
      )
    }
    return true
  }

  async function requestTrade({ combinedSn, type }: CombinedPay, payCode: string) {
    try {
      return await till.charge(combinedSn, payCode, ticket)
    } catch (error) {
      if (!isRequestFailure(error)) throw error
      const mayHaveBegun = ['unknownOutcome', 'failed'].includes(error.kind)
      if (!mayHaveBegun) hear({ tradeStatus: 'close' })
      // A back end that cannot tell what became of a request still knows the order's newest trade.
      const newest =
        error.kind === 'unknownOutcome' ? await unlessFailed(findNewestTrade()) : undefined
      const isStarted = newest && isTradeOf(type, newest) && newest.tradeStatus !== 'close'
      if (!isStarted) throw error
      return newest.tradeSn
    }
  }

  /** Takes one payment of the saved order: from the client's pay code, or without one on the terminal. */
  async function take(payment: CombinedPay, payCode: string) {
    await settleRequest()
    move(charging(standing()))
    const { amount, type } = payment
    const tradeSn = await requestTrade(payment, payCode)
    move(started(standing(), { tradeSn, payType: type, tradeStatus: 'wait' }, payCode !== ''))
    if (payCode) return 'awaited'
    const trade = { tradeSn, amount, isScan: type === 'barpay' }
    const outcome = await payOnTerminal(trade, till.posReporting)
    hear({ payType: type, tradeStatus: TERMINAL_ENDS[outcome] })
    return outcome
  }

  const leaveToItself = () => move(leftToItself(standing()))

  return {
    open,
    openOf,
    isInDoubt: () => isInDoubt(standing()),
    /** An earlier editor charged the order without learning the end, whatever its payments are now. */
    doubtLastCharge: () => move(charging(standing())),
    /** One that may still be paid. */
    openTrade: () => (isInDoubt(standing()) ? charge?.trade : undefined),
    awaitedTrade: () => (charge?.end === 'awaited' ? charge.trade : undefined),
    nextTap: (isAsCharged: boolean) => (booked ? 'sell' : nextTap(standing(), isAsCharged)),
    take,
    hear,
    findLatePayment,
    leaveToItself,
    /** The same, so that the money can be taken another way, if the user wants that. */
    async setAside(): Promise<boolean> {
      if (isInDoubt(standing()) && !(await mayChargeAnew())) return false
      leaveToItself()
      return true
    },
  }
}

export type Charging = ReturnType<typeof useCharge>
