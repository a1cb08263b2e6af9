/*
 * Gives the money of a paid online trade back, after checking that it can be done here and asking
 * the user. A card's refund is recorded at the back end, made on the terminal and then reported;
 * any other is only requested from the back end. A result that the terminal made but could not
 * report stays on the device, so the next attempt takes up from there.
 */
import { accepted } from '@/foundation/core/http'
import { isRecord } from '@/foundation/core/keyValueStore'
import { remembered } from '@/foundation/core/remembered'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { isInDays } from '@/foundation/core/time/periods'
import {
  go,
  showAlert,
  showConfirm,
  ticketOf,
  toastShow,
  useSave,
  withSpinner,
} from '@/foundation/platform'
import { POS_CHANNEL } from '@/foundation/plugins/posTerminal'
import { markBooksStale } from '../staleMarks'
import { isBoxTerminal, runOnTerminal } from './terminal'
import { addRefundRecord, lacksWechatReceiver, posRefundNotify, requestRefund } from './tradeApi'
import type { PosRefundResult, Trade } from './types'

const REFUND_DAYS = 30
const REFUNDING_CHANNELS: string[] = [POS_CHANNEL.fuyou, POS_CHANNEL.shengPay, POS_CHANNEL.shangmi]
const BOX_SERVICE_PHONE: string = import.meta.env.VITE_BOX_SERVICE_PHONE ?? ''

type PaidTrade = Pick<Trade, 'tradeSn' | 'payType' | 'amount' | 'thirdTradeSn'>

/**
 * Gives the reason why no refund can start, or nothing. The age is checked for every way of
 * paying, but only where `paidAt` is known. After that only cards can be refused, on a device
 * whose channel is not among `REFUNDING_CHANNELS`.
 */
function refundObjection({ payType }: PaidTrade, paidAt?: number): string | undefined {
  if (paidAt && !isInDays(paidAt, Date.now(), REFUND_DAYS)) {
    return '已超过在线退款时间（30天），无法自动退款，请自行与买家进行退款操作'
  }
  if (payType !== 'pos' || REFUNDING_CHANNELS.includes(ServerConfig.androidChannel)) return
  return isBoxTerminal()
    ? `该款项为盒子支付收取，退款请联系盒子支付客服电话${BOX_SERVICE_PHONE}`
    : '该单独在线收款金额属于POS刷卡，如需退款需要在对应的POS机上操作退款'
}

/**
 * The refund gets its number before the terminal runs, so if that request fails no money moves. A
 * refund that the terminal did not make comes back as "refund_error" with its reason.
 */
async function askTerminal({ tradeSn, amount, thirdTradeSn }: PaidTrade): Promise<PosRefundResult> {
  const refundSn = await withSpinner(addRefundRecord(tradeSn))
  const fields = { order_no: tradeSn, traceNo: thirdTradeSn ?? '', amount }
  const { isDone, reason, traceNo } = await runOnTerminal('refund', fields)
  return {
    tradeSn,
    refundSn,
    errorMessage: reason,
    thirdTradeSn: traceNo ?? '',
    refundStatus: isDone ? 'refund_success' : 'refund_error',
  }
}

const isResult = (kept: unknown): kept is PosRefundResult => isRecord(kept) && 'refundSn' in kept

/** A refund that the bank has made is kept until the back end has it, and never made again. */
async function refundOnTerminal(trade: PaidTrade): Promise<boolean> {
  const kept = remembered(`posRefundResult_${trade.tradeSn}`, { for: 'device', as: isResult })
  // A kept result stands in for the terminal: after a lost report, the next attempt only reports
  // again, under the same `refundSn`.
  const result = kept.value ?? (await askTerminal(trade))
  const isRefunded = result.refundStatus === 'refund_success'
  // Kept before the report, which may fail. A failed refund is not kept, so another attempt runs
  // the terminal anew.
  if (isRefunded) kept.value = result
  const progress = isRefunded ? '银行已撤销交易，正转向单据处理...' : result.errorMessage
  toastShow(progress, { duration: 'short' })
  // Each result has its own ticket: a failure that was told must not stand for a later success.
  const ticket = ticketOf(`terminal refund ${result.refundSn}`)
  accepted(await withSpinner(posRefundNotify(result, ticket)))
  // Reached only when the back end has accepted the report; an error before this leaves the result
  // on the device.
  kept.value = undefined
  return isRefunded
}

async function showRefundConfirm(isPos: boolean): Promise<void> {
  const title = '申请退款成功'
  const text = isPos
    ? '申请退款成功，银行将会在14个工作日内完成退款，请耐心等候。可自行查看收款流水的退款记录'
    : '退款结果会及时通知，请耐心等候。可自行查看收款流水的退款记录'
  const offersNotices = await withSpinner(lacksWechatReceiver())
  if (!offersNotices) return showAlert(text, { title, button: '好的' })
  const offer = `${text}\n开启微信通知可微信接收退款结果`
  if (await showConfirm(offer, { title, buttons: ['好的', '微信通知'] })) {
    await go('eventmenu.weChatPublic')
  }
}

/**
 * Asks the user, and gives a trade's money back the way it came. `reload` runs after every attempt,
 * a failed one too: only the back end knows what became of a request whose answer was lost.
 */
export function refundTrade(
  trade: PaidTrade,
  { paidAt, reload }: { paidAt?: number; reload: () => unknown },
) {
  return useSave().run(
    async (ticket) => {
      const objection = refundObjection(trade, paidAt)
      // Stands before the question, so that nobody confirms a refund that cannot be made.
      if (objection) return showAlert(objection, { title: '无法退款', button: '好的' })
      const question = { title: '确认退款', buttons: ['取消', '确认退款'], danger: true } as const
      if (!(await showConfirm('退款会将在线收款金额原路退还给客户', question))) return
      const isPos = trade.payType === 'pos'
      // A request that does not fail counts as refunded, whereas the terminal's way may also end
      // in false without an error.
      const refunding = isPos
        ? refundOnTerminal(trade)
        : withSpinner(requestRefund(trade.tradeSn, ticket)).then(() => true)
      // `finally` passes the result or the error on unchanged. The reload is not waited for, so
      // the confirmation need not wait for it either. A user who declined above never gets here,
      // and nothing is reloaded.
      const isRefunded = await refunding.finally(() => {
        markBooksStale()
        void reload()
      })
      if (isRefunded) await showRefundConfirm(isPos)
    },
    ticketOf(`refund ${trade.tradeSn}`),
  )
}
