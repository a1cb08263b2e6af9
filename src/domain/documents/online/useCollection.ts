import { computed, onScopeDispose, reactive, ref } from 'vue'
import {
  isRefused,
  isRequestFailure,
  type SaveTicket,
  settleTicket,
  unlessFailed,
} from '@/foundation/core/http'
import {
  defineWindow,
  reportFailure,
  showAlert,
  showConfirm,
  toastShow,
  useSave,
  useScreen,
} from '@/foundation/platform'
import type { EditedDocument } from '../editor/types'
import type { Payments } from '../editor/usePayments'
import type { CombinedPay } from '../rules/payments'
import { isHalfPaid, onlinePayments, stillToCollect } from '../rules/payWays'
import { awaitTrade, TIMED_OUT } from './awaitTrade'
import { payOnTerminal, type PosReporting, reportKeptResult } from './payOnTerminal'
import { mayChargeAnew, mayScanToPay, readPayCode } from './readPayCode'
import { getTradeOfDocument } from './tradeApi'
import type { Trade, TradeStatus } from './types'

const openCollectWindow = defineWindow(() => import('./CollectWindow.vue'))

const POLLING = { times: 12, intervalMs: 5000 }
const WAITING = '等待用户付款，请稍候...'
const ENDS: Record<TradeStatus, string> = {
  success: '',
  wait: TIMED_OUT,
  close: '交易超时/余额不足.',
}
const IN_DOUBT = '还不能确认客户是否已付款。请再试一次，会先核对，不会重复收款'

/** How a kind of order is charged. */
interface Till {
  /** Starts the trade of one payment of the saved order, and gives its number. */
  charge(combinedSn: string, payCode: string, ticket: SaveTicket): Promise<string>
  /** Nothing when the back end gives no known state. */
  getStatus(tradeSn: string): Promise<TradeStatus | undefined>
  posReporting: PosReporting
  /** Where an order goes that is left with one of its two payments collected. */
  showHalfPaid?(ordersSn: string): Promise<unknown>
}

/**
 * Saves the order, which stays a draft until its money has come. False where it was refused: its
 * editor tells why, and only there can she mend it.
 */
type SaveForPayment = (payCode: string) => Promise<boolean>

interface Collecting {
  save: SaveForPayment
  /** One that was scanned beforehand. */
  payCode?: string
  /** Finishes the order whose client has paid after the window was closed, unless it is busy. */
  finishLate(): Promise<unknown>
}

const isOpen = (status?: TradeStatus) => (status ?? 'wait') === 'wait'

const wayOf = ({ payType }: Trade) => (payType === 'pos' ? 'pos' : 'barpay')

type PaidDocument = EditedDocument & { paying: Payments }

/** Collects an order's scan and card payments, one after the other. It is a step of the save flow. */
export function useCollection({ paying, saved, booked }: PaidDocument, till: Till) {
  const screen = useScreen()
  // The order's own backup remembers a charge whose end is not known, and its trade tells what it was.
  const { ticket } = useSave({
    kept: { keys: reactive({ pendingKey: undefined }), whenKept: async () => true },
  })
  const { payments } = paying
  const open = computed(() => (booked ? [] : stillToCollect(payments.value)))
  /** An attempt is under way that nothing may cut short. */
  const isWorking = ref(false)
  /** The client has her trade, and only she can end it. */
  const isWaiting = ref(false)
  /** The order cannot be paid as it is, which ends the window. */
  const isRefusedOrder = ref(false)
  /** What the window says of the attempt that runs, or of the last one. */
  const status = ref('')

  /** The order's payments as they were when a trade was started whose end is not known. */
  let charged = saved.value && open.value.length > 0 ? payments.value : undefined

  /** That trade, unless it was started on an earlier visit or its answer was lost. */
  let started: Trade | undefined

  /** A charge may have taken the client's money, or may yet. */
  let isInDoubt = false

  /** The user still expects the started trade to be paid: it has not timed out before her eyes. */
  let isExpected = false

  /** Each round of asking ends the one before it. */
  let lastRound = 0
  function beginRound() {
    const round = ++lastRound
    isWaiting.value = false
    return () => round === lastRound
  }
  onScopeDispose(beginRound)

  function takePaid(way: CombinedPay['type']) {
    const paid = stillToCollect(charged ?? []).find(({ type }) => type === way)
    if (!charged || !paid) return false
    payments.value = charged.map((payment) =>
      payment === paid ? { ...payment, tradeStatus: 'success' } : payment,
    )
    charged = undefined
    isInDoubt = isExpected = false
    return true
  }

  /** A trade that timed out, or whose answer was lost, may have been paid since. */
  async function findLatePayment(isToTell = () => true): Promise<boolean> {
    if (!charged || !saved.value) return false
    await reportKeptResult(till.posReporting)
    // A charge that is still on its way must not arrive after the next one, or answer for it.
    const outcome = await settleTicket(ticket)
    ticket.pendingKey = undefined
    const trade = started ?? (await getTradeOfDocument(saved.value.ordersSn))
    const status =
      trade?.tradeStatus === 'wait' ? await till.getStatus(trade.tradeSn) : trade?.tradeStatus
    isInDoubt = trade ? isOpen(status) : outcome?.booked !== false
    isExpected &&= isInDoubt
    if (!trade || status !== 'success' || !takePaid(wayOf(trade))) return false
    if (isToTell() || open.value.length > 0) {
      const { ordersSn } = saved.value
      await showAlert(
        `单据 ${ordersSn} 上一次收款已经支付成功，这次没有重复收款。如果之后又改过内容，请核对。`,
      )
    }
    return true
  }

  async function startTrade({ combinedSn, type }: CombinedPay, payCode: string) {
    try {
      return await till.charge(combinedSn, payCode, ticket)
    } catch (error) {
      if (!isRequestFailure(error)) throw error
      isInDoubt = ['unknownOutcome', 'failed'].includes(error.kind)
      // A back end that cannot tell what became of a request still knows the order's newest trade.
      const trade =
        error.kind === 'unknownOutcome' &&
        saved.value &&
        (await unlessFailed(getTradeOfDocument(saved.value.ordersSn)))
      if (trade && wayOf(trade) === type && trade.tradeStatus !== 'close') return trade.tradeSn
      throw error
    }
  }

  /** Waits in the window for as long as a pay code is good. */
  async function waitForClient(trade: Trade): Promise<void> {
    const isCurrent = beginRound()
    isWaiting.value = true
    try {
      const { tradeStatus } = await awaitTrade({
        ...POLLING,
        ask: async () => ({ tradeStatus: await till.getStatus(trade.tradeSn) }),
        onWait: () => (status.value = WAITING),
        isWanted: isCurrent,
      })
      if (!isCurrent()) return
      isExpected = false
      isInDoubt = tradeStatus !== 'close'
      status.value = tradeStatus ? ENDS[tradeStatus] : '服务器开了个小差！'
      if (tradeStatus !== 'success') return
      toastShow('支付成功！')
      takePaid(wayOf(trade))
    } catch (error) {
      if (isCurrent()) throw error
    } finally {
      if (isCurrent()) isWaiting.value = false
    }
  }

  /** The window is closed, but the client may still pay: she is asked for until the end is known. */
  async function waitOutside({ tradeSn }: Trade, finishLate: () => Promise<unknown>) {
    const isCurrent = beginRound()
    await awaitTrade({
      times: Infinity,
      intervalMs: POLLING.intervalMs,
      isWanted: isCurrent,
      async ask() {
        const tradeStatus = await unlessFailed(till.getStatus(tradeSn))
        if (!isCurrent()) return undefined
        if (tradeStatus === 'success') await finishLate()
        if (tradeStatus === 'close') isInDoubt = isExpected = false
        return isInDoubt ? { tradeStatus: 'wait' } : undefined
      },
    })
  }

  async function isPaidOnTerminal(tradeSn: string, { amount, type }: CombinedPay) {
    const trade = { tradeSn, amount, isScan: type === 'barpay' }
    const outcome = await payOnTerminal(trade, till.posReporting)
    isInDoubt = outcome !== 'unpaid'
    if (outcome === 'unreported')
      status.value = '客户已付款，但还没有记入单据。恢复网络后请再点一次'
    return outcome === 'paid'
  }

  async function attempt(way: CombinedPay['type'], save: SaveForPayment, scanned?: string) {
    if (way === 'barpay' && !(await mayScanToPay())) return
    const payCode = way === 'pos' ? '' : (scanned ?? (await readPayCode()))
    // An earlier trade may have been paid while she was asked.
    if (payCode === undefined || !open.value.some(({ type }) => type === way)) return
    beginRound()
    status.value = ''
    await reportKeptResult(till.posReporting)
    if (await findLatePayment()) return
    isRefusedOrder.value = !(await save(payCode))
    if (isRefusedOrder.value) return

    const payment = open.value.find(({ type }) => type === way)
    if (!payment) return
    charged = payments.value
    started = undefined
    isInDoubt = true
    const tradeSn = await startTrade(payment, payCode)
    started = { tradeSn, payType: way, tradeStatus: 'wait' }
    if (payCode) isExpected = true
    else if (await isPaidOnTerminal(tradeSn, payment)) takePaid(way)
  }

  /** Leaves an expected trade to itself, so that the money can be taken another way. */
  async function setAside(): Promise<boolean> {
    if (isInDoubt && !(await mayChargeAnew())) return false
    isExpected = false
    return true
  }

  async function tellFailure(error: unknown): Promise<void> {
    status.value = isInDoubt ? IN_DOUBT : ''
    if (isRefused(error)) return showAlert(error.message)
    // The window has just told her.
    if (isRequestFailure(error) && error.kind === 'unknownOutcome') error.reported = true
    throw error
  }

  /** Tells whether all has been collected. */
  async function collect({ save, payCode, finishLate }: Collecting): Promise<boolean> {
    const wasHalfPaid = isHalfPaid(payments.value)
    const leavesHalfPaid = () => isHalfPaid(payments.value) && !wasHalfPaid
    status.value = ''
    isRefusedOrder.value = false

    /** Takes up the trade that the client has already, if she has one, and charges nothing then. */
    async function pay(way: CombinedPay['type'], scanned?: string) {
      if (isWorking.value) return
      isWorking.value = true
      try {
        if (isWaiting.value && !(await setAside())) return
        if (!isExpected) await attempt(way, save, scanned)
      } catch (error) {
        await tellFailure(error)
      } finally {
        isWorking.value = false
      }
      if (started && isExpected && !isWaiting.value) await waitForClient(started).catch(tellFailure)
    }

    async function mayClose() {
      if (isWorking.value) return false
      const question = '客户尚未全部支付成功，退出后将生成草稿销售单，是否退出？'
      return !leavesHalfPaid() || showConfirm(question, { buttons: ['取消', '继续'] })
    }

    const shown = computed(() => onlinePayments(payments.value))
    await openCollectWindow({
      collecting: {
        ...{ payments: shown, isWorking, isWaiting, isRefusedOrder, status },
        ...{ pay, mayClose, payCode },
        isStarted: isExpected,
      },
    })
    if (screen.isAlive() && leavesHalfPaid() && saved.value) {
      await till.showHalfPaid?.(saved.value.ordersSn)
    }
    if (screen.isAlive() && isInDoubt && started) {
      waitOutside(started, finishLate).catch(reportFailure)
    }
    return open.value.length === 0
  }

  return {
    /** Money is still to be collected before the order counts as completed. */
    isDue: () => open.value.length > 0,
    /** Whether the last of its money has come since it was last charged. */
    isPaidMeanwhile: async (isToTell?: () => boolean) =>
      (await findLatePayment(isToTell)) && open.value.length === 0,
    isInDoubt: () => isInDoubt,
    /** Whether a sale would take money beside a trade that may still be paid, not by that trade. */
    isSecondCharge: (isSameOrder: boolean) =>
      isInDoubt && (open.value.length === 0 || (isExpected && !isSameOrder)),
    setAside,
    collect,
  }
}

export type Collection = ReturnType<typeof useCollection>
