/*
 * Turns a stored transfer into what the user is shown, and decides who may open it. The outgoing
 * lines supply the goods and quantities, the incoming ones the destination. Callers first get the
 * document from readTransfer or from the books, then pass it to the functions for header, lines
 * and serial numbers. These only read, so after a change they need a freshly read document.
 */
import {
  TRANSFER_STATUS,
  type TransferHeader,
  type TransferSerialNo,
  type WireTransferLine,
} from '@/features/stock/transfers/types'
import { add, divide } from '../../books/amounts'
import { maySeePurchasePrices } from '../../books/catalogue/read'
import { readDocument } from '../../books/documents'
import { checkMayView, isWithin } from '../../books/scope'
import { readStock } from '../../books/stock'
import { DIRECTION, STATE, type StoredDocument } from '../../books/types'
import { savedLines } from '../../documents/savedLines'
import type { Call, User } from '../../frame/area'
import type { Database } from '../../frame/database'
import { readSetting } from '../../frame/settings'

const linesGoing = ({ lines }: StoredDocument, way: keyof typeof DIRECTION) =>
  lines.filter((line) => line.direction === DIRECTION[way])

/**
 * The document itself names only the storehouse that goods leave. The destination is taken from
 * the first incoming line, which presumes that all incoming lines share it; without such a line it
 * is 0.
 */
export const inStorehouseOf = (order: StoredDocument) =>
  linesGoing(order, 'in')[0]?.lineStorehouseId ?? 0

/** The shop that receives the goods sees the transfer too. */
export function readTransfer({ db, user }: Pick<Call, 'db' | 'user'>, orderNo: string) {
  const order = readDocument(db, orderNo, 'transfer')
  const sql = 'SELECT storeId FROM storehouses WHERE id = ?'
  const inStoreId = db.value<number>(sql, inStorehouseOf(order)) ?? null
  // Either side is enough. Only when the receiving store is outside her view does the ordinary
  // check on the document decide, and it must throw to refuse, as its result is not used.
  if (!isWithin(user.scope.view, inStoreId)) checkMayView(user.scope, order)
  return order
}

export function transferHeader(db: Database, order: StoredDocument): TransferHeader {
  const { id, optimisticLockVersion, businessTime, createTime, updateTime, remark } = order
  const nameOf = (table: string, key: number | null) =>
    db.value<string>(`SELECT name FROM ${table} WHERE id = ?`, key) ?? ''
  // Only outgoing lines are added up; with the incoming ones the same goods would count twice.
  const transferNumber = add(...linesGoing(order, 'out').map((line) => line.quantity))
  const isBooked = order.state === STATE.booked
  // A booked transfer that is not deferred has moved in full at once, so its line figures are not
  // consulted. Otherwise the figures of all lines are added, in both directions.
  const handed = (figure: 'outNumber' | 'inNumber') =>
    isBooked && !order.isDeferred ? transferNumber : add(...order.lines.map((line) => line[figure]))
  // With 48 to move and 20 arrived it is still moving; at 48 it shows its stored state again. The
  // list's status filter states the same rule in SQL, so change both together.
  const isMoving = isBooked && handed('inNumber') < transferNumber
  return {
    id,
    optimisticLockVersion,
    businessTime,
    createTime,
    updateTime,
    remark,
    orderNo: order.ordersSn,
    status: isMoving ? TRANSFER_STATUS.moving : order.state,
    outStorehouseId: order.storehouseId ?? 0,
    outStorehouseName: nameOf('storehouses', order.storehouseId),
    inStorehouseId: inStorehouseOf(order),
    inStorehouseName: nameOf('storehouses', inStorehouseOf(order)),
    submitUserName: nameOf('staff', order.handlerId),
    printCounts: order.printCounts,
    transferNumber,
    outNumber: handed('outNumber'),
    inNumber: handed('inNumber'),
  }
}

/**
 * Both must hold: the company's setting is on and the user may see purchase prices. Saving relies
 * on this too, to decide whether a price she sent counts.
 */
export const seesPrices = (db: Database, user: User) =>
  !!readSetting(db, 'storeTransferOrderPrice') && maySeePurchasePrices(user)

export function transferLines(db: Database, order: StoredDocument, user: User): WireTransferLine[] {
  const lines = linesGoing(order, 'out')
  const goodsIds = lines.map((line) => line.goodsId)

  /** As it was when the transfer was committed; for a draft, as it is now. */
  function stockBefore(storehouseId: number) {
    // Present stock is fetched once for all the goods, and the returned function then looks up one
    // at a time. A recorded 0 is kept, because only a missing row falls back.
    const stockNow = readStock(db, goodsIds, storehouseId)
    const sql = `
      SELECT number FROM transferStockBefore WHERE documentId = ? AND storehouseId = ? AND goodsId = ?`
    return (goodsId: number) =>
      db.value<number>(sql, order.id, storehouseId, goodsId) ?? stockNow(goodsId).number
  }
  const outBefore = stockBefore(order.storehouseId ?? 0)
  const inBefore = stockBefore(inStorehouseOf(order))

  // The fields named first are taken out so that no price reaches a user who may not see it. Those
  // who may get the price of a base unit: a box of 24 at 48 shows 2, while the amount stays that
  // of the whole line.
  return savedLines(db, { ...order, lines }, user).map(
    ({ unitQuantity, price, discount, truePrice, trueAmount, remark, number, ...line }) => ({
      ...line,
      transferNumber: line.quantity,
      outBeforeNumber: outBefore(line.goodId),
      inBeforeNumber: inBefore(line.goodId),
      ...(seesPrices(db, user) && { price: divide(truePrice, line.rate), amount: trueAmount }),
    }),
  )
}

/**
 * Reads outgoing lines only, so storehouseId is where the goods leave from. A number without a
 * remark gets an empty one.
 */
export function transferSerialNos(db: Database, { id }: StoredDocument) {
  const sql = `
    SELECT goodsSn, serialNo, coalesce(noted.remark, '') AS remark, lineStorehouseId AS storehouseId
    FROM documentLines JOIN documentSerialNos ON lineId = documentLines.id
    JOIN skus ON skus.id = goodsId LEFT JOIN serialNoRemarks AS noted USING (goodsId, serialNo)
    WHERE documentId = ? AND direction < 0 ORDER BY lineId, serialNo`
  return db.all<TransferSerialNo>(sql, id)
}
