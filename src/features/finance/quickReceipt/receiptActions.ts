/*
 * Opens, prints and labels a single quick receipt. Showing one fetches it by its number first and
 * then opens the detail window, marked as coming from the history. Printing chooses between the
 * terminal's own reprint and an ordinary print job, while the label rests on the trade and refund
 * states alone.
 */
import { reprintOnTerminal } from '@/domain/documents/online/terminal'
import { print, type PrintJob } from '@/domain/printing/BluetoothPrintService'
import { OrderType } from '@/foundation/core/constants/orderType'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { defineWindow, whileHere } from '@/foundation/platform'
import { POS_CHANNEL } from '@/foundation/plugins/posTerminal'
import type { Tone } from '@/foundation/widgets'
import type { FastReceipt } from '../types'
import { getFastReceipt } from './api'

export const openReceiptDetail = defineWindow(() => import('./ReceiptDetailWindow.vue'))

export async function showReceipt(receiptSn: string): Promise<void> {
  const receipt = await whileHere(getFastReceipt(receiptSn))
  await openReceiptDetail({ receipt, isFromHistory: true })
}

export const jobOf = (fastReceipt: FastReceipt): PrintJob => ({
  orderType: OrderType.fastReceiptOrder,
  sn: fastReceipt.receiptSn,
  fastReceipt,
})

/** On these terminals the history prints a card receipt like any other. */
const OWN_PRINT_CHANNELS: string[] = [POS_CHANNEL.box, POS_CHANNEL.shengPay, POS_CHANNEL.shangmi]

/**
 * A 'pos' receipt goes to the terminal's reprint, except when it is printed from the history on
 * one of the channels above. A receipt of another way is a print job wherever it is printed from.
 */
export function printFastReceipt(receipt: FastReceipt, isFromHistory: boolean): Promise<void> {
  const printsItself = isFromHistory && OWN_PRINT_CHANNELS.includes(ServerConfig.androidChannel)
  return receipt.payType === 'pos' && !printsItself
    ? reprintOnTerminal(receipt)
    : print(jobOf(receipt))
}

/** What stands out about a receipt. Nothing for one whose money is in the till. */
export function markOf({
  tradeStatus,
  refundStatus,
}: FastReceipt): { text: string; tone?: Tone } | undefined {
  // The trade is looked at before the refund, so a receipt that is both closed and refunded reads
  // 已关闭.
  if (tradeStatus === 'wait') return { text: '待付款', tone: 'warning' }
  if (tradeStatus === 'close') return { text: '已关闭' }
  if (refundStatus === 'refund_pending') return { text: '退款中', tone: 'warning' }
  return refundStatus === 'refund_success' ? { text: '已退款' } : undefined
}
