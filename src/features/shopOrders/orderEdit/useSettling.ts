/*
 * Carries out the decisions on an order's payment, cancellation and refund. Most follow one path:
 * a question, a request that carries the ticket of its save, and a message that tells the outcome.
 * A refund also notes the status the order had and marks the documents stale, so that the screen
 * can show it as pending until the service tells something new. After-sales requests are handed to
 * a window or a screen of their own.
 */
import { ref } from 'vue'
import { getUserAccResource } from '@/foundation/core/appContext'
import { type SaveTicket, StatusCode } from '@/foundation/core/http'
import {
  checkRight,
  defineWindow,
  go,
  markStale,
  showAlert,
  showConfirm,
  toastShow,
  useSave,
  whileHere,
  withSpinner,
} from '@/foundation/platform'
import { decide, getOrderRefund, refundTrade } from '../api'
import { getRefundWarning } from '../refundWarning'
import { cancelQuestion } from '../rules/shopOrders'
import type { ShopOrder } from '../types'

const openRefundWindow = defineWindow(() => import('./RefundWindow.vue'))

/** What settles an order's money and its fate. Each asks first, and the order is read anew after. */
export function useSettling() {
  // Confirming a transfer and answering cash on delivery share this one, as both settle the
  // payment. Cancelling and refunding are tracked apart.
  const payment = useSave()
  const cancelling = useSave()
  const refund = useSave()
  /** What the order told as she asked for a refund here. It may go on telling that for a while. */
  const outdatedRefundStatus = ref<string>()

  // The given label goes on the second button, the one that agrees.
  const ask = (question: string, confirm: string, options?: { title?: string; danger?: boolean }) =>
    showConfirm(question, { buttons: ['取消', confirm], ...options })

  const confirmTransfer = ({ ordersSn }: ShopOrder) =>
    payment.run(async (ticket) => {
      const question =
        '请确认是否收到买家的二维码转账;确认收款后，订单将会变为待确认状态并可转为销售单！'
      if (!(await ask(question, '确定'))) return
      const action = 'confirmPaymentQrcodeTransferIntoAccount'
      const { statusCode, content } = await withSpinner(decide(action, ordersSn, ticket))
      toastShow(
        statusCode === StatusCode.success ? '确认收款成功！' : content || '确认收款失败，请重试',
      )
    })

  // One flag picks the wording, the button and the action together, so the question fits what is
  // sent.
  const answerOffline = ({ ordersSn }: ShopOrder, accepts: boolean) =>
    payment.run(async (ticket) => {
      const question = `确认${accepts ? '接受' : '拒绝'}客户选择付款方式为【货到付款】？`
      if (!(await ask(question, accepts ? '确认' : '拒绝'))) return
      const action = accepts ? 'confirmPaymentOffline' : 'refusePaymentOffline'
      const { statusCode, content, isTransferred } = await withSpinner(
        decide(action, ordersSn, ticket),
      )
      // Success brings a message only if the order became a sale at the same time.
      if (statusCode !== StatusCode.success) toastShow(`错误：${content ?? ''}`)
      else if (isTransferred) toastShow('已自动转为销售单')
    })

  const destroyOrder = (order: ShopOrder) =>
    cancelling.run(async (ticket) => {
      if (!(await ask(cancelQuestion(order), '确认', { danger: true }))) return
      const request = decide('destroyOrder', order.ordersSn, ticket)
      const { statusCode, content } = await withSpinner(request)
      if (statusCode === StatusCode.success) toastShow('撤销成功！')
      else toastShow((statusCode === StatusCode.failure && content) || '撤销异常！')
    })

  async function askForRefund(
    { ordersSn, tradeSn, refundStatus }: ShopOrder,
    ticket: SaveTicket,
  ): Promise<boolean> {
    // Read before asking, because the warning is part of the question.
    const warning = await whileHere(getRefundWarning(ordersSn))
    const question = `退款会将在线收款金额原路退还给客户,确认退款?${warning}`
    const isSure = await ask(question, '确认', { title: '确认退款', danger: true })
    // The right is checked after she agrees and before anything is sent.
    if (!isSure || !checkRight('memberOrderRefund')) return false
    // Without a trade number there is no online payment that could be returned.
    if (!tradeSn) {
      toastShow('该订单暂未付款,无法完成退款')
      return false
    }
    const { statusCode, content } = await withSpinner(refundTrade(tradeSn, ticket))
    if (statusCode === StatusCode.success) {
      // Noted from the order as she saw it. The reload that follows may still bring this very
      // status, and it is recognised by being equal.
      outdatedRefundStatus.value = refundStatus
      markStale('documents')
      return true
    }
    await showAlert(content || '退款失败')
    return false
  }

  /** Locked from the tap to the answer, so that nothing is refunded twice. */
  async function refundOrderBySn(order: ShopOrder) {
    // Only a refund that was accepted goes on. The rest stands outside the save, so it no longer
    // counts as running while she reads the message.
    if (!(await refund.run((ticket) => askForRefund(order, ticket)))) return
    const told = '退款结果会及时通知，请耐心等候。可自行查看收款流水的退款记录'
    const title = '申请退款成功'
    const wantsRecords = await showConfirm(told, { title, buttons: ['关闭', '查看退款记录'] })
    const { ordersSn, tradeSn } = order
    if (wantsRecords) await go('eventmenu.paymentRecord', { ordersSn, tradeSn })
  }

  // The open request is read afresh, since it may have been answered since the order was loaded.
  async function answerRequest({ ordersSn }: ShopOrder) {
    const request = await whileHere(getOrderRefund(ordersSn))
    if (request)
      await openRefundWindow({
        ordersSn,
        request: { ...request, isRefuse: request.isRefuse ?? 0 },
      })
    else toastShow('该订单没有待处理的售后申请')
  }

  /** The first request, in its own screen. */
  function handleAfterSales({ afterSales }: ShopOrder) {
    if (!getUserAccResource('memberOrderRefund')) return toastShow('您的权限不足，无法进行操作！')
    // With an empty list there is no first request, and nothing opens.
    const [request] = afterSales.afterSalesList
    if (request) return go('eventmenu.brdReturnOrderEdit', { afterSalesSn: request.afterSalesSn })
  }

  return {
    outdatedRefundStatus,
    confirmTransfer,
    answerOffline,
    destroyOrder,
    refundOrderBySn,
    answerRequest,
    handleAfterSales,
  }
}
