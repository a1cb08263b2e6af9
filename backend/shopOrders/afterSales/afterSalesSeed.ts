/*
 * Gives the seeded shop one after-sales request for each entry of AFTER_SALES, each on a paid
 * order that has none yet. A request is inserted directly in its intended state, and the completed
 * one is then also run through completeAfterSales, so that its money and document exist. The
 * orders must be there first, because an entry that finds no fitting order is skipped. Reasons
 * must stay distinct, as afterSalesSnOf finds a request by its reason.
 */
import { AFTER_SALES_STATE, AFTER_SALES_TYPE } from '@/features/shopOrders/afterSalesTypes'
import { MEMBER_ORDER_STATE } from '@/features/shopOrders/types'
import { DAY } from '../../books/seed/fixed'
import type { Database, SqlValue } from '../../frame/database'
import { wallClock } from '../../frame/days'
import { returnAddressOf } from '../../shop/front'
import { type AfterSalesRow, completeAfterSales } from './index'
import { shopItself } from '../actor'
import { readShopOrder } from '../read'
import { SHOP_ORDERS } from '../seed'

const { refund, rejectAndRefund } = AFTER_SALES_TYPE
const { waitsForParcel, waitsForReceipt, refundFailed, refunding, completed, closed } =
  AFTER_SALES_STATE

interface SeededRequest {
  reason: string
  afterSalesType: string
  /**
   * Left out for a request that nobody has decided yet, in which case the insert leaves the state
   * to the column's default.
   */
  afterSalesState?: number
  refuseReason?: number
  refuseRemark?: string
  deliverySn?: string
  payRemark?: string
  /** The order is still to become a sale. */
  isUnsold?: boolean
}

/** One request for each way that the app shows them, by their reasons. */
export const AFTER_SALES = {
  toReturn: { reason: '包装破损，申请退货', afterSalesType: rejectAndRefund },
  toRefund: { reason: '拍错了，不想要了', afterSalesType: refund, isUnsold: true },
  onItsWay: {
    reason: '口味不合适',
    afterSalesType: rejectAndRefund,
    afterSalesState: waitsForParcel,
  },
  arrived: {
    reason: '少发一件，整单退回',
    afterSalesType: rejectAndRefund,
    afterSalesState: waitsForReceipt,
    deliverySn: 'SF1420087766531',
  },
  failed: {
    reason: '降价补差',
    afterSalesType: refund,
    afterSalesState: refundFailed,
    payRemark: '商户余额不足',
  },
  refunding: { reason: '重复下单', afterSalesType: rejectAndRefund, afterSalesState: refunding },
  done: {
    reason: '地址填错了',
    afterSalesType: refund,
    afterSalesState: completed,
    isUnsold: true,
  },
  refused: {
    reason: '不喜欢',
    afterSalesType: refund,
    afterSalesState: closed,
    isUnsold: true,
    refuseReason: 1,
    refuseRemark: '已在电话里说明',
  },
  withdrawn: {
    reason: '等太久',
    afterSalesType: refund,
    afterSalesState: closed,
    isUnsold: true,
  },
} satisfies Record<string, SeededRequest>

/**
 * Gives an empty text when the entry was skipped for want of an order.
 */
export const afterSalesSnOf = (db: Database, name: keyof typeof AFTER_SALES): string =>
  db.value<string>(
    'SELECT afterSalesSn FROM memberOrderAfterSales WHERE reason = ?',
    AFTER_SALES[name].reason,
  ) ?? ''

/**
 * The first parameter is isUnsold: true asks for an order in toConfirm, false for one already
 * sold. Orders that have a request are left out, so each insert takes its order away from the next
 * search, and the oldest remaining one is used.
 */
const ORDERS = `
  SELECT id FROM memberOrderRows
  WHERE paymentStatus = 1 AND CASE WHEN ? THEN state = ${MEMBER_ORDER_STATE.toConfirm}
    ELSE state IN (${MEMBER_ORDER_STATE.toReceive}, ${MEMBER_ORDER_STATE.completed}) END
    AND businessRemark NOT IN (SELECT value FROM json_each(?))
    AND id NOT IN (SELECT orderId FROM memberOrderAfterSales)
  ORDER BY createTime`

/**
 * The number joins the day of createTime with the order's id, padded to four digits: order 57 ends
 * in 0057. Each order gets one request at most, so the id keeps the numbers apart.
 */
function insertRequest(db: Database, orderId: number, fields: Record<string, SqlValue>): number {
  const createTime = Date.now() - DAY / 2
  const afterSalesSn = `SH${wallClock(createTime).format('YYYYMMDD')}${String(orderId).padStart(4, '0')}`
  return db.insert('memberOrderAfterSales', { afterSalesSn, orderId, createTime, ...fields })
}

/** Journeys rely on the fixed orders as they are, so buyers ask after others. */
export function seedAfterSales(db: Database): void {
  // The fixed orders are recognised by their remarks, which the query receives as a JSON list.
  const fixed = JSON.stringify(Object.values(SHOP_ORDERS).map((order) => order.businessRemark))
  const { sellerRecipientName, sellerCellphone, sellerRecipientArea, sellerToPoint } =
    returnAddressOf(db) ?? {}
  const address = { sellerRecipientName, sellerCellphone, sellerRecipientArea, sellerToPoint }
  const requests: SeededRequest[] = Object.values(AFTER_SALES)
  // isUnsold only steers the choice of the order and is taken out here, because the remaining
  // fields go into the insert as columns.
  for (const { isUnsold = false, ...request } of requests) {
    const orderId = db.value<number>(ORDERS, isUnsold, fixed)
    if (!orderId) continue
    // Only a request whose return was agreed to carries the address. For the others, spreading
    // false adds nothing.
    const isAgreed = [waitsForParcel, waitsForReceipt].some(
      (one) => one === request.afterSalesState,
    )
    const id = insertRequest(db, orderId, { ...request, ...(isAgreed && address) })
    if (request.afterSalesState !== completed) continue
    const sql = `SELECT requests.*, ordersSn FROM memberOrderAfterSales AS requests
      JOIN memberOrders ON memberOrders.id = orderId WHERE requests.id = ?`
    // The row is read back because completeAfterSales needs its id and stored fields, and the
    // order's number leads to the full order.
    const stored = db.get<AfterSalesRow & { ordersSn: string }>(sql, id)
    if (stored) completeAfterSales(db, stored, readShopOrder(db, stored.ordersSn), shopItself(db))
  }
}
