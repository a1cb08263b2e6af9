import { findClient } from '../books/clients'
import {
  balanceAccountId,
  bookDocument,
  changeHeader,
  readDocument,
  returnedLines,
  returnsOf,
} from '../books/documents'
import { clientMoneyDocument } from '../books/money'
import { waitingLines } from '../books/stock'
import { type Actor, DIRECTION, STATE, type StoredDocument, type StoredLine } from '../books/types'
import type { Database } from '../frame/database'
import { refuse } from '../frame/replies'
import { pointsOfReturn } from '../sales/promotions'
import { leftOfSale, paidAmountOf } from './convert'
import type { ShopOrderRow } from './read'
import { amountsForOrder, type Sold, soldForOrder } from './soldForOrder'

/** Where a buyer's payment stands in the sale: where it came in, or where the shop has put it since. */
function accountOf(db: Database, saleId: number, { accountId }: ShopOrderRow, paid: number) {
  const sql = `
    SELECT accountId FROM documentPayments WHERE documentId = ?
    ORDER BY accountId = ? DESC, abs(amount - ?)`
  return accountId && (db.value<number>(sql, saleId, accountId, paid) ?? accountId)
}

/** A draft only forgets the money. Of a sale that is booked it leaves the account. */
function takeFromSale(
  db: Database,
  sale: StoredDocument,
  order: ShopOrderRow,
  amount: number,
  actor: Actor,
): number | undefined {
  const accountId = accountOf(db, sale.id, order, amount)
  if (!accountId) return undefined
  if (sale.state === STATE.draft) {
    const sql =
      'UPDATE documentPayments SET amount = round(amount - ?, 2) WHERE documentId = ? AND accountId = ?'
    db.run(sql, amount, sale.id, accountId)
    db.run('DELETE FROM documentPayments WHERE documentId = ? AND amount <= 0', sale.id)
    changeHeader(db, sale, {}, actor)
    return undefined
  }
  // Back in her hand, it covers the goods that she keeps.
  if (accountId === balanceAccountId(db)) return undefined
  const { clientId, ordersSn } = sale
  const remark = `退款 ${ordersSn}`
  const payments = [{ accountId, amount: -amount }]
  const refund = clientId
    ? clientMoneyDocument({ kind: 'refund', clientId, accountId, amount, remark })
    : { kind: 'quickRefund' as const, payments, needAmount: -amount, remark }
  return bookDocument(db, { ...refund, sourceId: sale.id }, actor)
}

/** Returns of an order's goods that were made by hand, and not by a buyer's request. */
function checkNotReturned(
  db: Database,
  sale: StoredDocument,
  order: ShopOrderRow,
  withGoods: boolean,
): void {
  const sql = 'SELECT 1 FROM memberOrderAfterSales WHERE documentId = ?'
  const own = new Set(soldForOrder(db, { sale, returned: [] }, order).map(({ goodsId }) => goodsId))
  const returns = returnsOf(db, sale.id).filter(
    ({ id, realAmount }) =>
      !db.get(sql, id) &&
      (withGoods || realAmount !== 0) &&
      readDocument(db, id).lines.some(({ goodsId }) => own.has(goodsId)),
  )
  if (returns.length === 0) return
  refuse(`请先撤销关联的退货单：${returns.map(({ ordersSn }) => ordersSn).join('、')}`)
}

/** The goods come back into their warehouse, and her money goes with the same document. */
function bookReturn(
  db: Database,
  sold: Sold,
  order: ShopOrderRow,
  back: { lines: StoredLine[]; paid: number; salerId?: number },
  actor: Actor,
): number {
  const { clientId, storehouseId, accountItemId, ...sale } = sold.sale
  const { lines, paid, salerId = sale.salerId } = back
  const accountId = accountOf(db, sale.id, order, paid)
  return bookDocument(
    db,
    {
      ...amountsForOrder(db, sold, order, lines),
      kind: 'saleReturn',
      sourceId: sale.id,
      clientId,
      storehouseId,
      salerId,
      accountItemId,
      scoreChange: pointsOfReturn(db, findClient(db, clientId ?? undefined), lines, sold.sale),
      remark: `商城售后 ${order.ordersSn}`,
      payments: paid && accountId ? [{ accountId, amount: -paid }] : [],
      lines: lines.map(({ id: copiedLineId, inNumber, outNumber, quantity, ...line }) => ({
        ...line,
        copiedLineId,
        sourceLineId: undefined,
        direction: DIRECTION.in,
      })),
    },
    actor,
  )
}

interface GivenBack {
  /** The goods have come back too. */
  withGoods?: boolean
  /** To whom the return is put down; to who sold the goods, unless said. */
  salerId?: number
}

/**
 * Gives a buyer back what is left of her payment. Never twice, whichever screen asks. The answer is
 * the document that took it out of the books, where there was a sale.
 */
export function giveBack(
  db: Database,
  order: ShopOrderRow,
  actor: Actor,
  { withGoods, salerId }: GivenBack = {},
): number | undefined {
  const paid = paidAmountOf(db, order)
  if (paid <= 0 && !withGoods) refuse('该订单已退款，请勿重复退款')
  const sale = order.saleId ? readDocument(db, order.saleId) : undefined
  if (sale) checkNotReturned(db, sale, order, !!withGoods)
  if (paid) db.update('memberOrders', order.id, { refundedAmount: paid })
  const refunded =
    "UPDATE trades SET refundStatus = 'refund_success', updateTime = ? WHERE tradeSn = ?"
  db.run(refunded, actor.time ?? Date.now(), order.tradeSn)
  if (!sale || sale.state === STATE.revoked) return undefined
  if (withGoods && sale.state === STATE.booked) {
    const sold = { sale, returned: returnedLines(db, sale.id) }
    const lines = soldForOrder(db, sold, order)
    const waiting = new Set(waitingLines(sale).map(({ id }) => id))
    if (lines.some(({ id }) => waiting.has(id))) {
      refuse('该订单还有商品没有出库，不能退货：请先出库，或撤销销售单后再退款')
    }
    if (lines.length > 0) return bookReturn(db, sold, order, { lines, paid, salerId }, actor)
  }
  return paid ? takeFromSale(db, sale, order, paid, actor) : undefined
}

/** Her money has gone back for good, so the sale whose goods she keeps is not paid for. */
export function onReturnRevoked(
  db: Database,
  { id: returnId, sourceId, realAmount }: StoredDocument,
  actor: Actor,
): void {
  const sql = `
    SELECT orders.* FROM memberOrderRows AS orders JOIN memberOrderAfterSales ON orderId = orders.id
    WHERE documentId = ?`
  const order = db.get<ShopOrderRow>(sql, returnId)
  if (!order || !sourceId || !realAmount) return
  // The account is where the money was, whoever may use it.
  const booker = { ...actor, scope: undefined }
  const refundId = takeFromSale(db, readDocument(db, sourceId), order, -realAmount, booker)
  const renaming = 'UPDATE memberOrderAfterSales SET documentId = ? WHERE documentId = ?'
  if (refundId) db.run(renaming, refundId, returnId)
}

export function checkPayout(db: Database, saleId: number, payout: number): void {
  const sql = `
    SELECT total(refundedAmount) FROM memberOrders JOIN preOrders ON memberOrdersSn = ordersSn
    WHERE documentId = ?`
  const refunded = db.value<number>(sql, saleId)
  const left = leftOfSale(db, saleId) ?? 0
  if (refunded && payout > left) {
    refuse(`商城订单已退款¥${refunded}，实退金额不能超过¥${left}`)
  }
}
