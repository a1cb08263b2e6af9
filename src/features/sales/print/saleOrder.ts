import { OrderType } from '@/foundation/core/constants/orderType'
import { type Numeric, sumBy, toBig, toNumber } from '@/foundation/core/numbers/exact'
import { numberToChinese } from '@/foundation/core/numbers/numberToChinese'
import { DATE, DATE_MINUTE } from '@/foundation/core/time/dates'
import type { PrintElement } from '@/foundation/plugins/printData'
import { totalPaid } from '@/domain/documents/rules/payments'
import { isFromBalance } from '@/domain/documents/rules/payWays'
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
import { isReturned, isSold } from '../rules/exchange'
import type { PrintableOrder } from './printableOrder'
import { layOutLines, quantitiesOf, STATE_NAMES } from '@/domain/documents/print/layOutLines'
import { getSeparatorLine } from '@/domain/printing/layout/text'

export function headerOf(context: PrintContext, { order }: PrintableOrder): Entry[] {
  const { prints } = context
  return [
    ['单号', prints('ordersSn') && order.ordersSn],
    ['状态', STATE_NAMES[order.state]],
    [
      '日期',
      prints('businessTime') &&
        !!order.businessTime &&
        printTime(context, order.businessTime, DATE_MINUTE),
    ],
    ['客户', prints('clientName') && order.clientName],
    ['电话', prints('contactNumber') && order.contactNumber],
    ['销售员', prints('salerName') && order.salerName],
    ['制单人', prints('handlerName') && order.handlerName],
    ['仓库', prints('depotName') && order.depotName],
  ]
}

/** An exchange shows both of its sides, so that the difference can be followed. */
function linesAmountsOf({ order, lines }: PrintableOrder): [string, number][] {
  if (order.itemType !== OrderType.saleReturnOrder || !lines.some(isSold)) {
    return [['商品金额', order.totalAmount]]
  }
  const amountOf = (test: typeof isSold) =>
    toNumber(sumBy(lines.filter(test), (line) => Math.abs(line.trueAmount ?? 0)))
  return [
    ['退货金额', amountOf(isReturned)],
    ['换货金额', amountOf(isSold)],
  ]
}

/** The way from the sum of the lines to the amount due. */
function adjustmentsOf(context: PrintContext, printable: PrintableOrder): Entry[] {
  const { order } = printable
  const { prints } = context
  const unlessZero = (amount: number) => !!amount && printMoney(context, amount)
  return [
    ...linesAmountsOf(printable).map(([label, amount]): Entry => [
      label,
      prints('totalAmount') && printMoney(context, amount),
    ]),
    ['优惠券', prints('promotion') && unlessZero(-order.couponPromotionAmount)],
    ['积分抵现', prints('promotion') && unlessZero(-order.promotionAmount)],
    [order.otherAccountItemName || '其他费用', prints('otherCost') && unlessZero(order.otherCost)],
    ['抹零', prints('wipeZero') && unlessZero(-order.wipeZero)],
  ]
}

function paymentsOf(context: PrintContext, printable: PrintableOrder): Entry[] {
  const { prints } = context
  const { order, pays } = printable
  const due = order.isDueToShop ? '应收金额' : '应退金额'
  const paid = order.isPaidToShop ? '实收金额' : '实退金额'
  const payments = pays.filter((pay) => pay.amount && pay.accountName && prints('accountName'))
  return [
    [due, prints('trueTotalAmount') && printMoney(context, order.amountDue)],
    ['大写', prints('totalAmountCN') && numberToChinese(order.amountDue)],
    [
      paid,
      prints('alreadyPaid') &&
        order.alreadyPaid !== undefined &&
        printMoney(context, order.alreadyPaid),
    ],
    ...payments.map((pay): Entry => [`  ${pay.accountName}`, printMoney(context, pay.amount)]),
  ]
}

const isBooked = ({ state }: PrintableOrder['order']) => STATE_NAMES[state] === undefined

/** What such a payment leaves open. Below 0 when more was paid than was due. */
function openAfter(
  { amountDue, isPaidToShop, isDueToShop }: PrintableOrder['order'],
  paid: Numeric,
) {
  return toBig(amountDue).minus(toBig(paid).times(isPaidToShop === isDueToShop ? 1 : -1))
}

/** By how much the order has raised what its client owes. */
function balanceChange({ order, pays }: PrintableOrder) {
  // Her balance has paid with what she had in hand, and so moved her account like a debt.
  const cameIn = toBig(order.alreadyPaid).minus(totalPaid(pays.filter(isFromBalance)))
  return isBooked(order) ? openAfter(order, cameIn).times(order.isDueToShop ? 1 : -1) : toBig(0)
}

const balanceAfter = (printable: PrintableOrder) =>
  balanceChange(printable).plus(printable.order.beforeBalance)

export function openEntry(context: PrintContext, printable: PrintableOrder): Entry {
  const { order } = printable
  // No more than was owed in all: the rest was in hand, or a return has lowered a debt by it.
  const owed = balanceAfter(printable).times(order.isDueToShop ? 1 : -1)
  const open = Math.min(toNumber(openAfter(order, order.alreadyPaid)), toNumber(owed))
  const isOpen = isBooked(order) && order.alreadyPaid !== undefined && open > 0
  const label = order.isDueToShop ? '本单欠款' : '本单未退'
  return [label, context.prints('thisDebt') && isOpen && printMoney(context, open)]
}

/** From the sum of the lines to what was paid. */
export const moneyEntries = (context: PrintContext, printable: PrintableOrder): Entry[] => [
  ...adjustmentsOf(context, printable),
  ...paymentsOf(context, printable),
]

/**
 * Once the client's account has moved on, the debts no longer add up, and each says when it held. On a later day
 * the same balance may be owed for another order.
 */
export function debtHeadings(
  context: PrintContext,
  printable: PrintableOrder,
): [then?: string, today?: string] {
  const { order, account } = printable
  const isOfToday =
    !order.businessTime ||
    printTime(context, order.businessTime, DATE) === printTime(context, context.now, DATE)
  const mayBeAsLeft = isOfToday || balanceChange(printable).eq(0)
  if (!account || (mayBeAsLeft && balanceAfter(printable).eq(account.balance))) return []
  return ['[开单时]', `[截至${printTime(context, context.now, DATE_MINUTE)}]`]
}

function layOutDebts(context: PrintContext, printable: PrintableOrder): string[] {
  const { prints, width } = context
  const { order, account } = printable
  const then = layOutFigures(width, [
    openEntry(context, printable),
    printBalance(context, '上次', prints('lastDebt') && account && order.beforeBalance),
  ])
  const today = layOutFigures(width, [
    printBalance(context, '累计', prints('accumulateDebt') && account?.balance),
    ['客户积分', prints('clientScore') && !!account?.score && String(account.score)],
  ])
  const headings = debtHeadings(context, printable)
  return [then, today].flatMap((lines, place) => {
    const heading = headings[place]
    return heading && lines.length > 0 ? [heading, ...lines] : lines
  })
}

/** The receipt of a sale order or a return. Every amount on it is the saved order's own. */
export function saleOrderPrintData(
  context: PrintContext,
  printable: PrintableOrder,
): PrintElement[] {
  const { width } = context
  // In a return, goods that are sold are given in exchange.
  const markOf = ({ type }: { type: number }) => (type === printable.order.itemType ? '' : '[换]')
  const rule = getSeparatorLine(width)
  return layOutReceipt(context, {
    kindName: OrderType.typeName[printable.order.itemType] ?? '',
    content: [
      ...layOutFacts(width, headerOf(context, printable)),
      rule,
      ...layOutLines(context, printable.lines, markOf),
      rule,
      ...layOutFigures(width, quantitiesOf(context, printable.lines)),
      ...layOutFigures(width, adjustmentsOf(context, printable)),
    ],
    hasRule: context.prints('alreadyPaid'),
    total: [
      ...layOutFigures(width, paymentsOf(context, printable)),
      ...layOutDebts(context, printable),
    ],
    remark: printable.order.remark,
    orderURL: printable.order.orderURL,
  })
}
