import { type PurchaseOrder, STORE_STATUS } from '@/features/purchases/types'
import type { WireLine } from '@/features/purchases/wire'
import { waitingLines } from '../books/stock'
import type { StoredDocument } from '../books/types'
import type { User } from '../frame/area'
import type { Database } from '../frame/database'
import { savedLines } from '../documents/savedLines'
import { signOf } from './kinds'

function storeStatusOf(order: StoredDocument) {
  const door = order.kind === 'purchase' ? 'storeIn' : 'storeOut'
  if (waitingLines(order, door).length === 0) return STORE_STATUS.done
  const hasBegun = order.lines.some((line) => line.inNumber + line.outNumber > 0)
  return hasBegun ? STORE_STATUS.partly : STORE_STATUS.waiting
}

const SOURCE_SN = 'SELECT ordersSn FROM documents WHERE id = ?'

export function purchaseHeader(db: Database, order: StoredDocument): PurchaseOrder {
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
    trueTotalAmount,
    otherCost,
    wipeZero,
    purchaseSn: order.ordersSn,
    supplierId: supplierId ?? 0,
    supplierName: nameOf('SELECT supplierName FROM suppliers WHERE id = ?', supplierId),
    depotId: storehouseId ?? 0,
    depotName: nameOf('SELECT name FROM storehouses WHERE id = ?', storehouseId),
    handlerName: nameOf('SELECT name FROM staff WHERE id = ?', order.handlerId),
    otherAccountItemId: order.accountItemId ?? undefined,
    alreadyPaid: order.realAmount * signOf(order.kind) || 0,
    accountId: order.payments[0]?.accountId,
    storeStatus: storeStatusOf(order),
    sourceSn: order.kind === 'purchaseReturn' ? nameOf(SOURCE_SN, order.sourceId) : undefined,
  }
}

export const purchaseLines: (db: Database, order: StoredDocument, user: User) => WireLine[] =
  savedLines
