/*
 * Turns a purchase or a return into the elements of a printed receipt: header facts, goods lines,
 * figures, totals and remark. Facts and figures are built as pairs of label and value and handed
 * to the layout functions together. A field that context.prints turns down keeps its pair but has
 * false as its value. The kind supplies the title and the words for due and paid, so both papers
 * take the same path.
 */
import { layOutLines, quantitiesOf, STATE_NAMES } from '@/domain/documents/print/layOutLines'
import {
  type PrintedLineReply,
  type SerialNo,
  toLines,
} from '@/domain/documents/print/printableLines'
import { knownTotal } from '@/domain/documents/rules/savedDocuments'
import { ORDER_STATE } from '@/domain/documents/types'
import {
  type Entry,
  layOutFacts,
  layOutFigures,
  layOutReceipt,
  printAmount,
  type PrintContext,
  printMoney,
  printTime,
} from '@/domain/printing/layout/receipt'
import { getSeparatorLine, wrap } from '@/domain/printing/layout/text'
import { numberToChinese } from '@/foundation/core/numbers/numberToChinese'
import { DATE_MINUTE } from '@/foundation/core/time/dates'
import type { PrintElement } from '@/foundation/plugins/printData'
import type { PurchaseKind } from '../kinds'
import type { PurchaseOrder } from '../types'

/** A purchase order or a return with all that its paper can show. */
export interface PrintablePurchase {
  order: PurchaseOrder
  orderGood: PrintedLineReply[]
  /**
   * Kept apart from the lines until toLines joins the two.
   */
  serialNos: SerialNo[]
  /** The account item of its other cost. */
  otherCostName?: string
  /** What the shop owes the supplier today, if that is known. */
  balance?: number
}

/**
 * The state is passed on without asking prints, unlike the other facts. A missing business time
 * gives false, so printTime is called only with a real one.
 */
function headerOf(context: PrintContext, order: PurchaseOrder): Entry[] {
  const { prints } = context
  return [
    ['单号', prints('ordersSn') && order.purchaseSn],
    ['状态', STATE_NAMES[order.state]],
    [
      '日期',
      prints('businessTime') &&
        !!order.businessTime &&
        printTime(context, order.businessTime, DATE_MINUTE),
    ],
    ['供应商', prints('supplierName') && order.supplierName],
    ['制单人', prints('handlerName') && order.handlerName],
    ['仓库', prints('depotName') && order.depotName],
  ]
}

export function purchaseOrderPrintData(
  context: PrintContext,
  { texts, orderType }: PurchaseKind,
  { order, orderGood, serialNos, otherCostName, balance }: PrintablePurchase,
): PrintElement[] {
  const { width, prints, currencySymbol } = context
  const lines = toLines(orderGood, serialNos, orderType)
  const rule = getSeparatorLine(width)
  // Undefined where the total is not known, which also keeps the amount in Chinese characters and
  // the balance off the paper. A due of 0 is known and passes those tests.
  const due = knownTotal(order)
  // Prints the amount without its sign, so -120 becomes 120. The test before Math.abs leaves a
  // missing amount undefined, where Math.abs would make it NaN.
  const linesAmount = order.trueTotalAmount && Math.abs(order.trueTotalAmount)
  // Gives false for a field that is not to be printed, without formatting its amount.
  const money = (field: string, amount?: number) => prints(field) && printMoney(context, amount)
  // An other cost or a wipeZero of exactly 0 leaves false in place of an amount. The sign of
  // wipeZero is turned round, as it is taken off the total: 0.5 is printed as -0.5. The balance is
  // wrapped to the paper's width as a line of its own, not laid out as a pair like the figures
  // above it.
  return layOutReceipt(context, {
    kindName: texts.name,
    content: [
      ...layOutFacts(width, headerOf(context, order)),
      rule,
      ...layOutLines(context, lines),
      rule,
      ...layOutFigures(width, [
        ...quantitiesOf(context, lines),
        ['商品金额', money('totalAmount', linesAmount)],
        [otherCostName || '其他费用', order.otherCost !== 0 && money('otherCost', order.otherCost)],
        ['抹零', order.wipeZero !== 0 && money('wipeZero', -order.wipeZero)],
      ]),
    ],
    hasRule: true,
    total: [
      ...layOutFigures(width, [
        [texts.due, money('trueTotalAmount', due)],
        ['大写', prints('totalAmountCN') && due !== undefined && numberToChinese(due)],
        // A draft only plans what it pays.
        [texts.paid, order.state !== ORDER_STATE.draft && money('alreadyPaid', order.alreadyPaid)],
      ]),
      // Beside what was owed before, it would tell what the purchase came to.
      ...(due === undefined || balance === undefined
        ? []
        : wrap(width, `欠供应商款： ${currencySymbol}${printAmount(balance)}`)),
    ],
    remark: order.remark,
    hasPlainEnd: true,
  })
}
