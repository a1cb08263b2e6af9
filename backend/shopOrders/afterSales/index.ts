/*
 * Ends after-sales requests, and serves the endpoints that reach a request through its order's
 * number. Whether the shop approves or an online refund arrives through tradeKeeper, completion
 * goes through completeAfterSales, which gives back the money, stores the result and cancels an
 * unsold order. The lookups here see only open requests, so a closed or completed one cannot be
 * decided again.
 */
import { AFTER_SALES_STATE, AFTER_SALES_TYPE } from '@/features/shopOrders/afterSalesTypes'
import { MEMBER_ORDER_STATE } from '@/features/shopOrders/types'
import type { Actor } from '../../books/types'
import type { TradeKeeper } from '../../documents/refunds'
import { type Call, endpoint, requireRight } from '../../frame/area'
import type { Database } from '../../frame/database'
import { ok, refuse } from '../../frame/replies'
import { paidAmountOf } from '../convert'
import { giveBack } from '../money'
import { readShopOrder, type ShopOrderRow } from '../read'

export interface AfterSalesRow {
  id: number
  afterSalesSn: string
  orderId: number
  afterSalesType: string
  afterSalesState: number
  reason: string
}

const { waitsForShop, waitsForParcel, completed, closed } = AFTER_SALES_STATE

export const bringsGoods = ({ afterSalesType }: Pick<AfterSalesRow, 'afterSalesType'>) =>
  afterSalesType === AFTER_SALES_TYPE.rejectAndRefund

export const changeRequest = (
  db: Database,
  { id }: AfterSalesRow,
  changes: Parameters<Database['update']>[2],
) => db.update('memberOrderAfterSales', id, changes)

/** Ends a request with the buyer's money, and with her goods where they come back. */
export function completeAfterSales(
  db: Database,
  request: AfterSalesRow,
  order: ShopOrderRow,
  actor: Actor,
  salerId?: number,
): void {
  // The amount must be taken before giveBack runs, because afterwards the order counts this money
  // as refunded.
  const refundAmount = paidAmountOf(db, order)
  // The document's id is kept on the request, so that its detail can later show what gave the
  // money back. It is null when giveBack returns nothing.
  const documentId =
    giveBack(db, order, actor, { withGoods: bringsGoods(request), salerId }) ?? null
  changeRequest(db, request, { afterSalesState: completed, refundAmount, documentId })
  // Nothing was sold yet, so nothing is left to sell.
  if (order.state === MEMBER_ORDER_STATE.toConfirm) {
    // The state tested is the one the caller read before giveBack, so the order must be passed in
    // fresh.
    db.update('memberOrders', order.id, { ownState: MEMBER_ORDER_STATE.cancelled })
  }
}

/**
 * States 1 to 3 are those in which a request still waits for somebody. Closed at -1 and completed
 * at 6 fall outside. If an order has several open ones, the newest counts.
 */
const findOpenRequest = (db: Database, { id }: ShopOrderRow) =>
  db.get<AfterSalesRow>(
    `SELECT * FROM memberOrderAfterSales
      WHERE orderId = ? AND afterSalesState BETWEEN 1 AND 3 ORDER BY id DESC`,
    id,
  )

const openRequest = (db: Database, order: ShopOrderRow) =>
  findOpenRequest(db, order) ?? refuse('该订单没有待处理的售后申请')

/**
 * Ties online trades to member orders: a trade belongs here when its businessSn is the number of
 * one.
 */
export const tradeKeeper: TradeKeeper = {
  keeps: (db, { businessSn }) =>
    db.get('SELECT id FROM memberOrders WHERE ordersSn = ?', businessSn) !== undefined,
  checkRefund: ({ user }) => requireRight(user, 'memberOrderRefund'),
  // Each path gives the money back once. A request that also brings goods is left open, and only
  // the money is returned.
  onRefunded({ db, user }, { businessSn }) {
    const order = readShopOrder(db, businessSn)
    const request = findOpenRequest(db, order)
    // A buyer who asked for no more than her money has it now.
    if (request && !bringsGoods(request)) completeAfterSales(db, request, order, user)
    else giveBack(db, order, user)
  },
}

function answered(call: Call) {
  const { ordersSn, isRefuse } = call.input.jsonWith<{ ordersSn: string; isRefuse?: number }>(
    { ordersSn: 'text', isRefuse: 'number' },
    'ordersSn',
  )
  const order = readShopOrder(call.db, ordersSn)
  // Only 1 means refusal. An omitted isRefuse becomes NaN, which is not 1, so the call counts as
  // consent.
  return { order, request: openRequest(call.db, order), isRefuse: Number(isRefuse) === 1 }
}

const PATH = '/admin/shop/wechat/memberOrders'

export const afterSalesEndpoints = [
  endpoint(`${PATH}/orderRefundGet.ac`, 'shopOrderView', ({ db, input }) => {
    const order = readShopOrder(db, input.text('ordersSn'))
    const { id, afterSalesSn, afterSalesType, reason } = openRequest(db, order)
    const { ordersSn } = order
    return ok({ memberOrdersRefundVO: { id, ordersSn, afterSalesSn, afterSalesType, reason } })
  }),

  endpoint(`${PATH}/confirmDealRefundOrder.ac`, 'memberOrderRefund', (call) => {
    const { order, request, isRefuse } = answered(call)
    // An open request may already be agreed to, so being open is not enough here.
    if (request.afterSalesState !== waitsForShop) refuse('该申请已处理，请刷新后重试')
    if (isRefuse) {
      // This call carries no reason of its own, so a fixed one is stored.
      changeRequest(call.db, request, { afterSalesState: closed, refuseReason: 1 })
    } else if (bringsGoods(request)) {
      changeRequest(call.db, request, { afterSalesState: waitsForParcel })
    } else {
      completeAfterSales(call.db, request, order, call.user)
    }
    return ok()
  }),

  endpoint(`${PATH}/confirmReciveBuyerReject.ac`, 'memberOrderRefund', (call) => {
    const { order, request } = answered(call)
    // Of the open states, those after the shop's consent remain, so goods are not booked back
    // before a return was agreed to.
    if (request.afterSalesState === waitsForShop) refuse('请先同意买家的退货申请')
    completeAfterSales(call.db, request, order, call.user)
    return ok()
  }),
]
