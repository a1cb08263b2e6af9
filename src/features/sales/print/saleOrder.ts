import { OrderType } from '@/foundation/core/constants/orderType'
import { toBig } from '@/foundation/core/numbers/exact'
import { numberToChinese } from '@/foundation/core/numbers/numberToChinese'
import type { PrintElement } from '@/foundation/plugins/printData'
import { ORDER_STATE } from '@/domain/documents/types'
import type { PrintableOrder } from '@/domain/printing/types'
import {
  type Entry,
  layOutFacts,
  layOutFigures,
  layOutReceipt,
  printBalance,
  type PrintContext,
  printMoney,
  printTime,
} from '@/domain/printing/layout/receipt'
import { layOutSaleLines, printConverted } from './saleLines'
import { getSeparatorLine } from '@/domain/printing/layout/text'

const STATE_NAMES: Record<number, string> = {
  [ORDER_STATE.draft]: '草稿',
  [ORDER_STATE.revoked]: '已撤销',
}

const isReturn = ({ order }: PrintableOrder) => order.itemType === OrderType.saleReturnOrder

function headerOf({ prints }: PrintContext, { order }: PrintableOrder): Entry[] {
  return [
    ['单号', prints('ordersSn') && order.ordersSn],
    ['状态', STATE_NAMES[order.state]],
    ['日期', prints('businessTime') && printTime(order.businessTime, 'yyyy-MM-dd hh:mm')],
    ['客户', prints('clientName') && order.clientName],
    ['电话', prints('contactNumber') && order.cellPhone],
    ['业务员', prints('salerName') && order.salerName],
    ['开单人', prints('handlerName') && order.handlerName],
    ['仓库', prints('depotName') && order.depotName],
  ]
}

function quantitiesOf(context: PrintContext, { order, orderGood }: PrintableOrder): Entry[] {
  const { prints } = context
  const converted = printConverted(context, orderGood)
  const total = prints('totalQuantityUnitConvert')
    ? converted
    : toBig(order.totalQuantity).toFixed()
  const shownTotal = prints('totalQuantity') && total
  return [
    ['合计数量', shownTotal],
    ['换算合计', prints('unitConvertToMainUnitShowTotal') && converted !== shownTotal && converted],
  ]
}

/** The way from the sum of the lines to the amount due. */
function adjustmentsOf(context: PrintContext, { order }: PrintableOrder): Entry[] {
  const { prints } = context
  const unlessZero = (amount: number) => !!amount && printMoney(context, amount)
  return [
    ['商品金额', prints('totalAmount') && printMoney(context, order.totalAmount)],
    ['优惠券', prints('promotion') && unlessZero(-order.couponPromotionAmount)],
    ['积分抵现', prints('promotion') && unlessZero(-order.promotionAmount)],
    [order.otherAccountItemName || '其他费用', prints('otherCost') && unlessZero(order.otherCost)],
    ['抹零', prints('wipeZero') && unlessZero(-order.wipeZero)],
  ]
}

function totalsOf(context: PrintContext, printable: PrintableOrder): Entry[] {
  const { prints } = context
  const { order, saleCombinedPays, extraData } = printable
  const [due, paid, open] = isReturn(printable)
    ? ['应退金额', '实退金额', '本单未退']
    : ['应收金额', '实收金额', '本单欠款']
  const unpaid = toBig(order.totalInvoiceAmount)
    .minus(order.alreadyPaid)
    .minus(order.receiptFinished)
  const isOpen = order.state !== ORDER_STATE.revoked && unpaid.gt(0)
  const payments = saleCombinedPays.filter(({ amount }) => amount && prints('accountName'))
  return [
    [due, prints('trueTotalAmount') && printMoney(context, order.totalInvoiceAmount)],
    ['大写', prints('totalAmountCN') && numberToChinese(order.totalInvoiceAmount)],
    [paid, prints('alreadyPaid') && printMoney(context, order.alreadyPaid)],
    ...payments.map((pay): Entry => [`  ${pay.accountName}`, printMoney(context, pay.amount)]),
    [
      '已核销',
      prints('thisDebt') && !!order.receiptFinished && printMoney(context, order.receiptFinished),
    ],
    [open, prints('thisDebt') && isOpen && printMoney(context, unpaid)],
    printBalance(context, '上次', prints('lastDebt') && extraData && (order.beforeBalance ?? 0)),
    printBalance(context, '累计', prints('accumulateDebt') && extraData?.banlance),
    ['客户积分', prints('clientScore') && !!extraData?.score && String(extraData.score)],
  ]
}

/** The receipt of a sale order or a return. Every amount on it is the saved order's own. */
export function saleOrderPrintData(
  context: PrintContext,
  printable: PrintableOrder,
): PrintElement[] {
  const { width } = context
  const rule = getSeparatorLine(width)
  return layOutReceipt(context, {
    kindName: OrderType.typeName[printable.order.itemType] ?? '',
    content: [
      ...layOutFacts(width, headerOf(context, printable)),
      rule,
      ...layOutSaleLines(context, printable),
      rule,
      ...layOutFigures(width, quantitiesOf(context, printable)),
      ...layOutFigures(width, adjustmentsOf(context, printable)),
    ],
    hasRule: context.prints('alreadyPaid'),
    total: layOutFigures(width, totalsOf(context, printable)),
    remark: printable.order.remark,
    orderURL: printable.order.orderURL,
  })
}
