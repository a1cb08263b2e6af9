/*
 * Refreshes one trade's payment status at the user's wish and reports the outcome. A changed trade
 * is shown in an alert with its old and new status, and an unchanged one gets a short toast. A
 * refusal by the back end leads to an offer to contact support.
 */
import type { SalePayTrade } from '@/domain/documents/online/types'
import { markBooksStale } from '@/domain/documents/staleMarks'
import { isRefused } from '@/foundation/core/http'
import { lbCurrency } from '@/foundation/core/numbers/money'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { showAlert, showConfirm, toastShow, whileHere } from '@/foundation/platform'
import { openLink } from '@/foundation/services/links/links'
import { refreshTrade } from './paymentApi'
import { getMainPayType, getTradeItem, getTradeStatus } from './tradeTexts'
import type { RefreshedTrade } from './types'

function updateStatusSuccess(trade: RefreshedTrade): Promise<void> {
  // The status, payment type and trade type come from lookup tables, so a code without a text
  // leaves its line empty after the colon.
  const lines = [
    `已经为您更新交易状态为：${getTradeStatus(trade.tradeStatus)}`,
    `金额：${lbCurrency(trade.amount)}`,
    `原交易状态：${getTradeStatus(trade.originTradeStatus)}`,
    `支付类型：${getMainPayType(trade.payType)}`,
    `交易类型：${getTradeItem(trade.tradeItem)}`,
    `单据编号：${trade.businessSn}`,
  ]
  return showAlert(lines.join('\n'), { title: '更新成功', button: '知道了' })
}

/** Asks what became of a trade that is not marked paid, and tells the user. */
export async function updateTradeStatus({ tradeSn }: SalePayTrade): Promise<void> {
  toastShow('正在获取第三方支付数据...', { duration: 'short' })
  try {
    // One that turns out to be paid is booked, also where the answer is lost.
    const refreshed = await whileHere(refreshTrade(tradeSn).finally(markBooksStale))
    // An undefined result means that the refresh changed nothing, which still counts as a success.
    if (refreshed) await updateStatusSuccess(refreshed)
    else toastShow('更新成功', { duration: 'short' })
  } catch (error) {
    // Only a refusal has a message meant for this dialog. Other failures are thrown on to whoever
    // called.
    if (!isRefused(error)) throw error
    const buttons = ['取消', '联系客服'] as const
    if (await showConfirm(error.message, { title: '更新失败', buttons })) {
      await openLink(`${ServerConfig.mmsServer}/front/openim/customerPage.html`, true)
    }
  }
}
