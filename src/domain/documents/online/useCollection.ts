import { computed, reactive } from 'vue'
import { isRefused, isRequestFailure } from '@/foundation/core/http'
import {
  defineWindow,
  reportFailure,
  showAlert,
  showConfirm,
  useScreen,
} from '@/foundation/platform'
import type { PayWay } from '../rules/payments'
import { isHalfPaid, onlinePayments } from '../rules/payWays'
import { reportKeptResult } from './payOnTerminal'
import { mayScanToPay, readPayCode } from './readPayCode'
import { type PaidDocument, type Till, useCharge } from './useCharge'
import { type CollectionView, useTradeWatch } from './useTradeWatch'

const openCollectWindow = defineWindow(() => import('./CollectWindow.vue'))

const IN_DOUBT = '还不能确认客户是否已付款。请再试一次，会先核对，不会重复收款'
const UNREPORTED = '客户已付款，但还没有记入单据。恢复网络后请再点一次'

interface SaleTill extends Till {
  /** Where an order goes that is left with one of its two payments collected. */
  showHalfPaid?(ordersSn: string): Promise<unknown>
}

interface Collecting {
  /**
   * Saves the order, which stays a draft until its money has come. False where it was refused: its
   * editor tells why, and only there can she mend it.
   */
  save(payCode: string): Promise<boolean>
  /** One that was scanned beforehand. */
  payCode?: string
  /** Finishes the order whose client has paid after the window was closed, unless it is busy. */
  finishLate(): Promise<unknown>
}

/** Collects an order's scan and card payments, one after the other. It is a step of the save flow. */
export function useCollection(order: PaidDocument, till: SaleTill) {
  const { saved } = order
  const { payments } = order.paying
  const screen = useScreen()
  const charge = useCharge(order, till)
  const view = reactive<CollectionView>({
    isWorking: false,
    isWaiting: false,
    isRefusedOrder: false,
    status: '',
  })
  const watch = useTradeWatch(charge, view, till)

  async function attempt(way: PayWay, save: Collecting['save'], scanned?: string) {
    if (way === 'barpay' && !(await mayScanToPay())) return
    const payCode = way === 'pos' ? '' : (scanned ?? (await readPayCode()))
    // An earlier trade may have been paid while she was asked.
    if (payCode === undefined || !charge.openOf(way)) return
    watch.end()
    view.status = ''
    await reportKeptResult(till.posReporting)
    if (await charge.findLatePayment()) return
    view.isRefusedOrder = !(await save(payCode))
    const payment = charge.openOf(way)
    if (view.isRefusedOrder || !payment) return
    if ((await charge.take(payment, payCode)) === 'unreported') view.status = UNREPORTED
  }

  async function tellFailure(error: unknown): Promise<void> {
    const isInDoubt = charge.isInDoubt()
    view.status = isInDoubt ? IN_DOUBT : ''
    if (isRefused(error)) return showAlert(error.message)
    // The window has just told her.
    if (isInDoubt && isRequestFailure(error) && error.kind === 'unknownOutcome')
      error.reported = true
    throw error
  }

  /** Takes up the trade that the client has already, if she has one, and charges nothing then. */
  async function pay(way: PayWay, save: Collecting['save'], scanned?: string) {
    if (view.isWorking) return
    view.isWorking = true
    try {
      if (view.isWaiting && !(await charge.setAside())) return
      if (charge.nextTap(true) !== 'awaitTrade') await attempt(way, save, scanned)
    } catch (error) {
      await tellFailure(error)
    } finally {
      view.isWorking = false
    }
    const trade = charge.awaitedTrade()
    if (trade && !view.isWaiting) await watch.waitForClient(trade).catch(tellFailure)
  }

  /** Tells whether all has been collected. */
  async function collect({ save, payCode, finishLate }: Collecting): Promise<boolean> {
    const wasHalfPaid = isHalfPaid(payments.value)
    const leavesHalfPaid = () => isHalfPaid(payments.value) && !wasHalfPaid
    Object.assign(view, { status: '', isRefusedOrder: false })

    async function mayClose() {
      if (view.isWorking) return false
      const question = '客户尚未全部支付成功，退出后将生成草稿销售单，是否退出？'
      return !leavesHalfPaid() || showConfirm(question, { buttons: ['取消', '继续'] })
    }

    await openCollectWindow({
      collecting: {
        payments: computed(() => onlinePayments(payments.value)),
        view,
        payCode,
        isStarted: charge.awaitedTrade() !== undefined,
        pay: (way, scanned) => pay(way, save, scanned),
        mayClose,
      },
    })
    if (screen.isAlive() && leavesHalfPaid() && saved.value) {
      await till.showHalfPaid?.(saved.value.ordersSn)
    }
    const trade = charge.openTrade()
    if (trade && screen.isAlive()) watch.waitOutside(trade, finishLate).catch(reportFailure)
    return charge.open.value.length === 0
  }

  return {
    /** Money is still to be collected before the order counts as completed. */
    isDue: () => charge.open.value.length > 0,
    /** Whether the last of its money has come since it was last charged. */
    isPaidMeanwhile: async (isToTell?: () => boolean) =>
      (await charge.findLatePayment(isToTell)) && charge.open.value.length === 0,
    isInDoubt: charge.isInDoubt,
    doubtLastCharge: charge.doubtLastCharge,
    nextTap: charge.nextTap,
    setAside: charge.setAside,
    collect,
  }
}

export type Collection = ReturnType<typeof useCollection>
