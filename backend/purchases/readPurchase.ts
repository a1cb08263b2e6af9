/*
 * Turns a stored purchase or purchase return into the header and lines that the client gets. Both
 * exports ask seesPrices and leave price fields out for a user who may not see them. savePurchase
 * takes a line without a price as one whose price it must find itself, so such a buyer can still
 * save an order.
 */
import { type PurchaseOrder, STORE_STATUS } from '@/features/purchases/types'
import type { WireLine } from '@/features/purchases/wire'
import { maySeePurchasePrices } from '../books/catalogue/read'
import { waitingLines } from '../books/stock'
import type { StoredDocument } from '../books/types'
import type { User } from '../frame/area'
import type { Database } from '../frame/database'
import { savedLines } from '../documents/savedLines'
import { signOf } from './kinds'

/**
 * Goods still waiting at the order's door decide first: with none left it is done, whatever the
 * lines say. Otherwise one line with something moved is enough for partly.
 */
function storeStatusOf(order: StoredDocument) {
  const door = order.kind === 'purchase' ? 'storeIn' : 'storeOut'
  if (waitingLines(order, door).length === 0) return STORE_STATUS.done
  const hasBegun = order.lines.some((line) => line.inNumber + line.outNumber > 0)
  return hasBegun ? STORE_STATUS.partly : STORE_STATUS.waiting
}

const SOURCE_SN = 'SELECT ordersSn FROM documents WHERE id = ?'

/** By the purchases, or by the goods themselves. */
const seesPrices = (user: User) =>
  user.can('purchaseOrderPurchasePrice') || maySeePurchasePrices(user)

/**
 * Stored payments carry the sign of their kind, so alreadyPaid is multiplied by signOf to undo it,
 * and || 0 turns a -0 into 0. A lookup that finds no name gives empty text.
 */
export function purchaseHeader(db: Database, order: StoredDocument, user: User): PurchaseOrder {
  const { id, state, optimisticLockVersion, businessTime, updateTime, remark, printCounts } = order
  const { supplierId, storehouseId, trueTotalAmount, otherCost, wipeZero } = order
  const nameOf = (sql: string, key: number | null) => db.value<string>(sql, key) ?? ''
  return {
    id,
    state,
    optimisticLockVersion,
    businessTime,
    updateTime,
    remark,
    printCounts,
    otherCost,
    wipeZero,
    purchaseSn: order.ordersSn,
    supplierId: supplierId ?? 0,
    supplierName: nameOf('SELECT supplierName FROM suppliers WHERE id = ?', supplierId),
    depotId: storehouseId ?? 0,
    depotName: nameOf('SELECT name FROM storehouses WHERE id = ?', storehouseId),
    handlerName: nameOf('SELECT name FROM staff WHERE id = ?', order.handlerId),
    otherAccountItemId: order.accountItemId ?? undefined,
    storeStatus: storeStatusOf(order),
    sourceSn: order.kind === 'purchaseReturn' ? nameOf(SOURCE_SN, order.sourceId) : undefined,
    ...(seesPrices(user) && {
      trueTotalAmount,
      alreadyPaid: order.realAmount * signOf(order.kind) || 0,
      accountId: order.payments[0]?.accountId,
    }),
  }
}

/**
 * Spreading false adds nothing, so the four price keys are absent rather than null.
 */
export const purchaseLines = (db: Database, order: StoredDocument, user: User): WireLine[] =>
  savedLines(db, order, user).map(({ price, discount, truePrice, trueAmount, ...line }) => ({
    ...line,
    ...(seesPrices(user) && { price, discount, truePrice, trueAmount }),
  }))
