/*
 * Builds one page of the list of sales or of another kind of document. The search yields the ids
 * of the page and the total count, a second query fetches the orders for those ids, and each order
 * is then completed with its payments and the amount still open.
 */
import type { OrderRow } from '@/features/sales/saleList/types'
import type { Sent } from '@/foundation/core/http/sent'
import { askedFor } from '../books/documents'
import type { DocumentKind, DocumentRow } from '../books/types'
import { findOrders } from '../documents/findOrders'
import type { Call } from '../frame/area'
import { IN_LIST } from '../frame/database'
import { rowsPage } from '../frame/replies'

/**
 * The ids arrive as one JSON text. Their order is not kept by the condition, so the sorting is
 * stated here: newest first, and the higher id first at equal times. The left join keeps orders
 * without a client.
 */
const ORDERS = `
  SELECT orders.*, clientName
  FROM documentAmounts AS orders LEFT JOIN clients ON clients.id = clientId
  WHERE orders.id ${IN_LIST} ORDER BY businessTime DESC, orders.id DESC`

/**
 * A payment without a trade number has no trade status; one that has a number is shown as
 * successful.
 */
const PAYS = `
  SELECT payType, amount, iif(tradeSn IS NULL, NULL, 'success') AS tradeStatus
  FROM documentPayments WHERE documentId = ? ORDER BY position`

export function listOrders(call: Call, kind: DocumentKind) {
  const { db, input } = call
  const { ids, records, page } = findOrders(call, kind)
  const orders = db.all<DocumentRow & { clientName: string | null }>(ORDERS, JSON.stringify(ids))
  // Prepared once for the whole page, then asked per order in the loop.
  const asked = askedFor(db, orders)
  const rows = orders.map((order): Sent<OrderRow> => {
    const { ordersSn, state, trueTotalAmount, otherCost, wipeZero } = order
    const { clientName, salerId, businessTime } = order
    const pays = db.all<{ payType: string; amount: number }>(PAYS, order.id)
    return {
      ordersSn,
      state,
      trueTotalAmount,
      otherCost,
      wipeZero,
      clientName,
      salerId,
      businessTime,
      receiptRemain: asked(order.id),
      remark: order.remark || null,
      saleCombinedPays: pays.length > 0 ? pays : null,
      printCounts: input.flag('isShowPrintCounts') ? order.printCounts : undefined,
    }
  })
  // The total is passed to the page and also set beside it under its own name.
  return { ...rowsPage(rows, records, page), records }
}
