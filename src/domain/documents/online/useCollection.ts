import { computed, reactive, ref } from 'vue'
import {
  isRefused,
  isRequestFailure,
  type SaveTicket,
  settleTicket,
  unlessFailed,
} from '@/foundation/core/http'
import {
  defineWindow,
  showAlert,
  showConfirm,
  toastShow,
  useSave,
  useScreen,
} from '@/foundation/platform'
import type { EditorWith } from '../editor/editor'
import { type CombinedPay, isCollected } from '../rules/payments'
import { onlinePayments, stillToCollect } from '../rules/payWays'
import { awaitTrade, TIMED_OUT } from './awaitTrade'
import { payOnTerminal, type PosReporting, reportKeptResult } from './payOnTerminal'
import { mayScanToPay, readPayCode } from './readPayCode'
import { getTradeOfDocument } from './tradeApi'
import type { Trade, TradeStatus } from './types'

const openCollectWindow = defineWindow(() => import('./CollectWindow.vue'))

const POLLING = { times: 12, intervalMs: 5000 }
const WAITING = '等待用户付款，请稍候...'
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

/** Saves the order, which stays a draft until its money has come. */
type SaveForPayment = (payCode: string) => Promise<unknown>

const wayOf = ({ payType }: Trade) => (payType === 'pos' ? 'pos' : 'barpay')

/** Collects an order's scan and card payments, one after the other. It is a step of the save flow. */
export function useCollection({ paying, saved, booked }: EditorWith<'paying'>, till: Till) {
  const screen = useScreen()
  // The order's own backup remembers a charge whose end is not known, and its trade tells what it was.
  const { ticket } = useSave({
    kept: { keys: reactive({ pendingKey: undefined }), whenKept: async () => true },
  })
  const { payments } = paying
  const open = computed(() => (booked ? [] : stillToCollect(payments.value)))
  const isWorking = ref(false)
  /** What the window says of the attempt that runs, or of the last one. */
  const status = ref('')

  /** The order's payments as they were when a trade was started whose end is not known. */
  let charged = saved.value && open.value.length > 0 ? payments.value : undefined

  /** That trade, unless it was started on an earlier visit or its answer was lost. */
  let started: Trade | undefined

  /** A charge of this visit may have taken the client's money, or may yet. */
  let isInDoubt = false

  function takePaid(way: CombinedPay['type']) {
    const paid = stillToCollect(charged ?? []).find(({ type }) => type === way)
    if (!charged || !paid) return false
    payments.value = charged.map((payment) =>
      payment === paid ? { ...payment, tradeStatus: 'success' } : payment,
    )
    charged = undefined
    isInDoubt = false
    return true
  }

  /** A trade that timed out, or whose answer was lost, may have been paid since. */
  async function findLatePayment(): Promise<boolean> {
    if (!charged || !saved.value) return false
    await reportKeptResult(till.posReporting)
    // A charge that is still on its way must not arrive after the next one, or answer for it.
    await settleTicket(ticket)
    ticket.pendingKey = undefined
    const trade = started ?? (await getTradeOfDocument(saved.value.ordersSn))
    const isPaid =
      trade?.tradeStatus === 'wait'
        ? (await till.getStatus(trade.tradeSn)) === 'success'
        : trade?.tradeStatus === 'success'
    if (!trade || !isPaid || !takePaid(wayOf(trade))) return false
    await showAlert('上一次收款已经支付成功，这次没有重复收款。如果之后又改过内容，请核对。')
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

  async function isPaidByCode(tradeSn: string): Promise<boolean> {
    const { tradeStatus } = await awaitTrade({
      ...POLLING,
      ask: async () => ({ tradeStatus: await till.getStatus(tradeSn) }),
      onWait: () => (status.value = WAITING),
      isWanted: screen.isAlive,
    })
    isInDoubt = tradeStatus !== 'close'
    if (tradeStatus === 'success') toastShow('支付成功！')
    else if (tradeStatus === 'wait') status.value = TIMED_OUT
    else status.value = tradeStatus ? '交易超时/余额不足.' : '服务器开了个小差！'
    return tradeStatus === 'success'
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
    if (payCode === undefined) return
    await reportKeptResult(till.posReporting)
    if (await findLatePayment()) return
    await save(payCode)

    const payment = open.value.find(({ type }) => type === way)
    if (!payment) return
    charged = payments.value
    started = undefined
    isInDoubt = true
    const tradeSn = await startTrade(payment, payCode)
    started = { tradeSn, payType: way, tradeStatus: 'wait' }
    if (await (payCode ? isPaidByCode(tradeSn) : isPaidOnTerminal(tradeSn, payment))) {
      takePaid(way)
      status.value = ''
    }
  }

  const isHalfPaid = () => open.value.length > 0 && payments.value.some(isCollected)

  /** Tells whether all has been collected. `payCode` is one that was scanned beforehand. */
  async function collect(save: SaveForPayment, payCode?: string): Promise<boolean> {
    const wasHalfPaid = isHalfPaid()
    const leavesHalfPaid = () => isHalfPaid() && !wasHalfPaid
    status.value = ''

    async function pay(way: CombinedPay['type'], scanned?: string) {
      if (isWorking.value) return
      isWorking.value = true
      status.value = ''
      try {
        await attempt(way, save, scanned)
      } catch (error) {
        status.value = isInDoubt ? IN_DOUBT : ''
        if (isRefused(error)) return await showAlert(error.message)
        // The window has just told her.
        if (isRequestFailure(error) && error.kind === 'unknownOutcome') error.reported = true
        throw error
      } finally {
        isWorking.value = false
      }
    }

    async function mayClose() {
      if (isWorking.value) return false
      const question = '客户尚未全部支付成功，退出后将生成草稿销售单，是否退出？'
      return !leavesHalfPaid() || showConfirm(question, { buttons: ['取消', '继续'] })
    }

    const shown = computed(() => onlinePayments(payments.value))
    await openCollectWindow({
      collecting: { payments: shown, isWorking, status, pay, mayClose, payCode },
    })
    if (screen.isAlive() && leavesHalfPaid() && saved.value) {
      await till.showHalfPaid?.(saved.value.ordersSn)
    }
    return open.value.length === 0
  }

  return {
    /** Money is still to be collected before the order counts as completed. */
    isDue: () => open.value.length > 0,
    /** Whether the last of its money has come since it was last charged. */
    isPaidMeanwhile: async () => (await findLatePayment()) && open.value.length === 0,
    isInDoubt: () => isInDoubt,
    collect,
  }
}

export type Collection = ReturnType<typeof useCollection>
