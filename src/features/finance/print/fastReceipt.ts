/*
 * Lays out a quick receipt for printing. The context says which fields are to be printed, how wide
 * the paper is and how money and time are written; the receipt supplies the values.
 */
import { getPayType } from '@/domain/ledger/rules/ledger'
import {
  layOutFacts,
  layOutFigures,
  layOutReceipt,
  type PrintContext,
  printMoney,
  printTime,
} from '@/domain/printing/layout/receipt'
import { numberToChinese } from '@/foundation/core/numbers/numberToChinese'
import type { PrintElement } from '@/foundation/plugins/printData'
import type { FastReceipt } from '../types'

/**
 * Cuts the first and last characters off the tag. If nothing remains, the general wording for
 * payment by scanning is used.
 */
export const payWayText = ({ payType }: FastReceipt) =>
  getPayType(payType).slice(1, -1) || '扫码收款'

export function fastReceiptOrderPrintData(
  context: PrintContext,
  receipt: FastReceipt,
): PrintElement[] {
  const { prints, width } = context
  const { createTime, amount } = receipt
  // Each value is joined to its switch by &&, so a field that is switched off hands over false
  // instead of text. The amount is compared with undefined, so that 0 is still printed. The refund
  // state and the remark have no switch here.
  return layOutReceipt(context, {
    kindName: '快速收款单',
    content: layOutFacts(width, [
      ['单号', prints('receiptSn') && receipt.receiptSn],
      [
        '日期',
        prints('createTime') && !!createTime && printTime(context, createTime, 'yyyy-MM-dd hh:mm'),
      ],
      ['客户', prints('clientName') && receipt.clientName],
      ['经手人', prints('handlerName') && receipt.handlerName],
      ['收款方式', prints('payType') && payWayText(receipt)],
      ['结算账户', prints('accountName') && receipt.accountName],
      ['交易单号', prints('tradeSn') && receipt.tradeSn],
      ['状态', receipt.refundStatus === 'refund_success' && '已退款'],
    ]),
    hasRule: true,
    total: layOutFigures(width, [
      ['收款金额', prints('amount') && amount !== undefined && printMoney(context, amount)],
      ['大写', prints('totalAmountCN') && amount !== undefined && numberToChinese(amount)],
    ]),
    remark: receipt.remark,
  })
}
