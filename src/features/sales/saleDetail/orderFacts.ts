/*
 * Turns a loaded sale or return into the rows and line extras that its detail screen lists. A row
 * that does not apply stays in its array as false, so the order in the code is the order on the
 * screen. The money rows run from what is due, through what was paid and settled, to what is still
 * open. The debt figures come from the caller, and an unknown one leaves its row out instead of
 * showing a zero.
 */
import type { LineExtras } from '@/domain/documents/detail/lineExtras'
import { SERIAL_FROM_TYPE } from '@/domain/lines/serialNoApi'
import { getUserAccResource } from '@/foundation/core/appContext'
import { umengOnEventWithLabel } from '@/foundation/core/log'
import { defineWindow } from '@/foundation/platform'
import { setting } from '@/domain/company/settings'
import { openReceiptHistory } from '@/features/clients/pickers/receiptHistory'
import { lbAmount } from '@/foundation/core/numbers/money'
import { DATE_MINUTE, dateFormat } from '@/foundation/core/time/dates'
import { halfDayText, type Detail, type WithGaps } from '@/foundation/widgets'
import { moneyWaysOf } from '../rules/exchange'
import { amountRow, dueRows } from '../dueRows'
import { lineMark } from '../lineMark'
import { moneyTexts, openDebt, type OrderKind } from '../orderKinds'
import { isFromShop, isShowGoodsBatchIcon, moneyIn, settledSince } from '../rules/savedOrders'
import { getCombinedPayType, getPayType } from '@/domain/documents/rules/onlinePays'
import { ORDER_STATE } from '@/domain/documents/types'
import { goBrdOrderEdit, shopOrdersOf } from '../shopOrderLink'
import type { OrderDetail, OrderGood, SaleOrder } from '../types'

const showGoodsBatchSettingDetails = defineWindow(() => import('./BatchDetails.vue'))
const onLinePayTips = defineWindow(() => import('./OnlinePayTip.vue'))

function payments(
  { isReturn }: OrderKind,
  { order, orderGood, saleCombinedPays, salePayTrade: trade }: OrderDetail,
): Detail[] {
  // An undefined alreadyPaid means that the books tell nothing of payments, which is not the same
  // as 0. The online trade is then the only source, and it counts only once its status is success.
  const { alreadyPaid, pays } = moneyIn(order, saleCombinedPays)
  if (alreadyPaid === undefined) {
    return trade?.tradeStatus === 'success'
      ? [{ label: getPayType(trade), amount: trade.amount, text: '已收款' }]
      : []
  }
  const texts = moneyTexts(moneyWaysOf(order, orderGood))
  // Zero payments would only add empty rows: of 0 and 50 just the 50 is listed. When nothing
  // remains, a single row shows alreadyPaid, so that a known total of 0 is still told.
  const paid = pays.filter((pay) => pay.amount !== 0)
  if (paid.length === 0) return [amountRow(texts.paid, alreadyPaid)]
  // The payments of a return all bear the one label for money paid, while those of a sale are each
  // named by their way of paying. The trim drops the leading space when the account name is empty.
  return paid.map((pay) => ({
    label: isReturn ? texts.paid : getCombinedPayType(pay),
    text: `${pay.accountName} ${lbAmount(pay.amount)}`.trim(),
  }))
}

/** Only who can switch it on is told of it. */
const offersOnlinePayment = ({ isReturn }: OrderKind, { state }: SaleOrder) =>
  !isReturn &&
  state !== ORDER_STATE.revoked &&
  !setting('electronicTicketSupportsOnlinePayment') &&
  getUserAccResource('systemConfigEdit')

interface Debt {
  open?: {
    /** What the order still asks for. */
    owed: number
    /** What neither its payments nor receipts have paid of it, but something else has. */
    setOff: { label: string; amount: number }
  }
  /** What payments and receipts have left. */
  left?: number
}

/** From the lines to what is still owed. */
export function moneyRows(
  kind: OrderKind,
  detail: OrderDetail,
  { open, left }: Debt,
): WithGaps<Detail> {
  const { order } = detail
  const ways = moneyWaysOf(order, detail.orderGood)
  // True when what is due and what was paid run in different directions, that is, when just one of
  // them goes to the shop. settledSince needs this to compare the two.
  const isTurned = ways.isDueToShop !== ways.isPaidToShop
  // Both figures are compared with undefined because 0 is a known amount. If either is missing,
  // settled is false and its row is left out.
  const isKnown = left !== undefined && order.alreadyPaid !== undefined
  const settled = isKnown && settledSince(detail, left, isTurned)
  return [
    ...dueRows(kind, detail),
    ...payments(kind, detail),
    !!settled && {
      label: '已核销',
      amount: settled,
      money: true,
      onTap: getUserAccResource('clientFinanceManView')
        ? () => openReceiptHistory({ ordersSn: order.ordersSn, clientId: order.clientId })
        : undefined,
    },
    !!open && open.setOff.amount > 0 && { ...open.setOff, money: true },
    !!open && open.owed > 0 && { ...openDebt('本单'), amount: open.owed, money: true },
    offersOnlinePayment(kind, order) && {
      label: '电子小票',
      text: '开启在线支付',
      onTap() {
        umengOnEventWithLabel('support_online_pay', '支持在线支付')
        return onLinePayTips()
      },
    },
  ]
}

/**
 * The defaults make a missing discount or score count as no change: 100 and 0 give no row. A
 * discount of 95 shows as 95%, a score of 5 as +5, and one of -5 brings its own minus sign.
 */
export function headerRows(order: SaleOrder, printCounts: Detail): WithGaps<Detail> {
  const { promotionDiscount = 100, scoreChange = 0 } = order
  return [
    { label: '单号', text: order.ordersSn },
    isFromShop(order) && {
      label: '商城订单',
      text: shopOrdersOf(order).join('\n'),
      onTap: () => goBrdOrderEdit(order),
    },
    { label: '开单时间', text: dateFormat(order.businessTime, DATE_MINUTE) },
    { label: '取货时间', text: halfDayText({ date: order.pickUpTime }) },
    { label: '仓库', text: order.depotName },
    { label: '销售员', text: order.salerName },
    { label: '制单人', text: order.handlerName },
    promotionDiscount < 100 && { label: '积分折扣', text: `${promotionDiscount}%` },
    scoreChange !== 0 && {
      label: '本单积分',
      text: scoreChange > 0 ? `+${scoreChange}` : scoreChange,
    },
    printCounts,
  ]
}

/**
 * The line list calls these functions for its lines and groups. A false result means no tag, note
 * or action there.
 */
export function lineExtras(
  { isReturn }: OrderKind,
  { order, serialNos }: OrderDetail,
  isWaiting: boolean,
): LineExtras<OrderGood> {
  return {
    tag(line) {
      const text = lineMark(isReturn, line)
      return !!text && { text, tone: text === '赠品' ? 'good' : 'warning' }
    },
    // A line of which nothing has gone out yet has no outUnitNumber, so it is told as 0 with its
    // unit.
    note: (line) => isWaiting && `已出库 ${line.outUnitNumber ?? 0}${line.unit}`,
    action: (group) =>
      isShowGoodsBatchIcon(group.unitList) && {
        text: '查看批次',
        run: () => showGoodsBatchSettingDetails({ group, storehouseId: order.depotId }),
      },
    showsLocations: !isReturn,
    serialNos: {
      ordersSn: order.ordersSn,
      type: isReturn ? SERIAL_FROM_TYPE.FROMSALERETURN : SERIAL_FROM_TYPE.FROMSALEORDER,
      rows: serialNos,
    },
  }
}
