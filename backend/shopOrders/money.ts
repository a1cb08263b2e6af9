import { add } from '../books/amounts'
import { bookDocument, changeHeader, readDocument } from '../books/documents'
import { clientMoneyDocument } from '../books/money'
import { type Actor, DIRECTION, STATE, type StoredDocument } from '../books/types'
import { tradeKeepers } from '../documents/refunds'
import { requireRight } from '../frame/area'
import type { Database } from '../frame/database'
import { refuse } from '../frame/replies'
import { paidAmountOf } from './convert'
import { readShopOrder, type ShopOrderRow } from './read'

/** A draft only forgets the money. Of a sale that is booked it leaves the account, or her balance. */
function takeFromSale(
  db: Database,
  sale: StoredDocument,
  accountId: number,
  amount: number,
  actor: Actor,
): number | undefined {
  if (sale.state === STATE.draft) {
    const sql =
      'UPDATE documentPayments SET amount = round(amount - ?, 2) WHERE documentId = ? AND accountId = ?'
    db.run(sql, amount, sale.id, accountId)
    db.run('DELETE FROM documentPayments WHERE documentId = ? AND amount <= 0', sale.id)
    changeHeader(db, sale, {}, actor)
    return undefined
  }
  const { clientId, ordersSn } = sale
  const remark = `退款 ${ordersSn}`
  if (clientId) {
    const refund = { kind: 'refund', clientId, accountId, amount, remark } as const
    return bookDocument(db, clientMoneyDocument(refund), actor)
  }
  const payments = [{ accountId, amount: -amount }]
  return bookDocument(db, { kind: 'quickRefund', payments, needAmount: -amount, remark }, actor)
}

/** The goods come back into their warehouse, and her money goes with the same document. */
function bookReturn(
  db: Database,
  sale: StoredDocument,
  order: ShopOrderRow,
  { paid, salerId }: { paid: number; salerId: number | null },
  actor: Actor,
): number {
  const { clientId, storehouseId, totalAmount, otherCost, accountItemId, needAmount } = sale
  const money = paid && order.accountId ? [{ accountId: order.accountId, amount: -paid }] : []
  return bookDocument(
    db,
    {
      ...{ kind: 'saleReturn', sourceId: sale.id, clientId, storehouseId, salerId },
      ...{ totalAmount, trueTotalAmount: totalAmount, otherCost, accountItemId },
      needAmount: -needAmount,
      remark: `商城售后 ${order.ordersSn}`,
      payments: money,
      lines: sale.lines.map(({ id: sourceLineId, inNumber, outNumber, quantity, ...line }) => ({
        ...line,
        id: undefined,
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
  db.update('memberOrders', order.id, { refundedAmount: add(order.refundedAmount, paid) })
  db.run("UPDATE trades SET refundStatus = 'refund_success' WHERE tradeSn = ?", order.tradeSn)
  const sale = order.saleId ? readDocument(db, order.saleId) : undefined
  if (!sale || sale.state === STATE.revoked) return undefined
  if (withGoods && sale.state === STATE.booked) {
    return bookReturn(db, sale, order, { paid, salerId: salerId ?? sale.salerId }, actor)
  }
  if (!paid || !order.accountId) return undefined
  return takeFromSale(db, sale, order.accountId, paid, actor)
}

tradeKeepers.add({
  keeps: (db, { businessSn }) =>
    db.get('SELECT id FROM memberOrders WHERE ordersSn = ?', businessSn) !== undefined,
  checkRefund: ({ user }) => requireRight(user, 'memberOrderRefund'),
  onRefunded({ db, user }, { businessSn }) {
    giveBack(db, readShopOrder(db, businessSn), user)
  },
})
