import { type PurchaseOrder, STORE_STATUS } from '@/features/purchases/types'
import type { WireLine } from '@/features/purchases/wire'
import { readBatchStock, waitingLines } from '../books/stock'
import type { StoredDocument, StoredLine } from '../books/types'
import type { User } from '../frame/area'
import type { Database } from '../frame/database'
import { refuse } from '../frame/replies'
import { goodsUnitRows, unitKey } from '../lines/offers'
import { signOf } from './kinds'

function storeStatusOf(order: StoredDocument) {
  const door = order.kind === 'purchase' ? 'storeIn' : 'storeOut'
  if (waitingLines(order, door).length === 0) return STORE_STATUS.done
  const hasBegun = order.lines.some((line) => line.inNumber + line.outNumber > 0)
  return hasBegun ? STORE_STATUS.partly : STORE_STATUS.waiting
}

export function purchaseHeader(db: Database, order: StoredDocument): PurchaseOrder {
  const { id, state, optimisticLockVersion, businessTime, updateTime, remark, printCounts } = order
  const { supplierId, storehouseId, trueTotalAmount, otherCost, wipeZero } = order
  const nameOf = (sql: string, key: number | null) => db.value<string>(sql, key) ?? ''
  return {
    ...{ id, state, optimisticLockVersion, businessTime, updateTime, remark, printCounts },
    ...{ trueTotalAmount, otherCost, wipeZero },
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
  }
}

function batchOf(db: Database, { batchId, lineStorehouseId }: StoredLine) {
  if (!batchId) return undefined
  const sql = 'SELECT batchSn, produceDate, expireDate FROM batches WHERE id = ?'
  const batch = db.get<Pick<WireLine, 'batchSn' | 'produceDate' | 'expireDate'>>(sql, batchId)
  return { ...batch, batchId, batchStored: readBatchStock(db, batchId, lineStorehouseId).number }
}

export function purchaseLines(db: Database, order: StoredDocument, user: User): WireLine[] {
  const goodsIds = order.lines.map((line) => line.goodsId)
  const rows = goodsUnitRows(db, goodsIds, { user, storehouseId: order.storehouseId ?? undefined })
  const byUnit = new Map(rows.map((row) => [unitKey(row.goodId, row.unitId), row]))
  return order.lines.map((line) => {
    const { id, rate, unitQuantity, quantity, price, discount, truePrice, trueAmount, remark } =
      line
    // Goods that named no unit when they were bought may have been given one since.
    const row =
      byUnit.get(unitKey(line.goodsId, line.unitId)) ??
      rows.find((other) => other.goodId === line.goodsId) ??
      refuse('单据中有商品已被删除')
    const { goodId, spuId, goodsSn, specs, skuProperty, categoryIds, number } = row
    const { unitId, main, mainUnitName, batchEnable, serialnoEnable } = row
    return {
      ...{ id, rate, unitQuantity, quantity, price, discount, truePrice, trueAmount, remark },
      ...{ goodId, spuId, goodsSn, specs, skuProperty, categoryIds, number },
      ...{ unitId, main, mainUnitName, batchEnable, serialnoEnable },
      ...{ goodName: row.name, imgUrl: row.imagine, unit: row.unitName },
      ...batchOf(db, line),
    }
  })
}
