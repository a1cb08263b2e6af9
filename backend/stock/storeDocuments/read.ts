/*
 * Turns a store document into what the client shows or prints. The document is looked up by number
 * and its order read through sourceOf. passagesOf then pairs the order's lines with the quantities
 * that wait and move, and wireLines adds the goods' data, units and any prices that may be seen.
 * storeDocument and printable both follow this path. Quantities stay in main units up to
 * wireLines, which divides them by the line's rate.
 */
import {
  SOURCE_TYPE,
  STORE_STATUS,
  type StoreHeader,
  type StoreSerialNo,
  type WireStoreDocument,
  type WireStoreLine,
} from '@/features/stock/storeDocuments/types'
import type { PrintableStoreOrder } from '@/features/stock/print/storeOrder'
import { divide, multiply, pricePrecisionOf } from '../../books/amounts'
import { maySeePurchasePrices } from '../../books/catalogue/read'
import { findClient } from '../../books/clients'
import { readAsked, readDocument } from '../../books/documents'
import { waitingLines, waitingSerialNos } from '../../books/stock'
import { type DocumentRow, STATE, type StoredDocument, type StoredLine } from '../../books/types'
import { numbersAsSeenBy } from '../../clients/records/read'
import { readDelivery, readExpressInfo } from '../../delivery/shipping/deliveries'
import { type Call, requireRight } from '../../frame/area'
import type { Database } from '../../frame/database'
import { refuse } from '../../frame/replies'
import { readSetting } from '../../frame/settings'
import { goodsUnitRows, unitKey } from '../../lines/offers'
import { type Door, OUT, type Stage } from './doors'

type Asker = Pick<Call, 'db' | 'user'>

/**
 * Reads the order anew at each call, so its figures are those of the moment. takeBack counts on
 * that when it calls this after revoking a document.
 */
export const sourceOf = (db: Database, { sourceId }: DocumentRow) => readDocument(db, sourceId ?? 0)

/**
 * Revocation is tested first, since a revoked document would otherwise pass as done by its kind. A
 * pending document counts as done once nothing of its order waits at this door.
 */
function statusOf(door: Door, document: DocumentRow, source: StoredDocument): number {
  if (document.state === STATE.revoked) return STORE_STATUS.revoked
  if (document.kind === door.done || waitingLines(source, door.done).length === 0) {
    return STORE_STATUS.done
  }
  // With 10 ordered and 4 stored out, something has moved and 6 still wait, so the status is
  // partly.
  const hasBegun = source.lines.some((line) => line[`${door.quantities.done}Number`] > 0)
  return hasBegun ? STORE_STATUS.partly : STORE_STATUS.pending
}

function sourceTypeOf({ kind }: DocumentRow): number {
  if (kind === 'transfer') return SOURCE_TYPE.transfer
  return kind === 'sale' ? SOURCE_TYPE.sale : SOURCE_TYPE.purchase
}

/** Party and warehouse are the order's as it stands now. A `salerId` here is the distributor. */
export function storeHeader({ db, user }: Asker, door: Door, document: DocumentRow): StoreHeader {
  // Most of the header comes from this order. Times, handler, print count and the distributor are
  // the document's own.
  const source = sourceOf(db, document)
  const isDone = document.kind === door.done
  const nameOf = (table: string, id?: number | null, column = 'name') =>
    db.value<string>(`SELECT ${column} FROM ${table} WHERE id = ?`, id)
  const storehouseAt = (direction: number) =>
    source.lines.find((line) => line.direction === direction)?.lineStorehouseId
  // A completed document knows its warehouse. A pending one takes that of the first order line in
  // the door's direction, and 0 stands for none.
  const storehouseId = (isDone ? document.storehouseId : storehouseAt(door.direction)) ?? 0
  const client = findClient(db, source.clientId ?? undefined)
  // Finds the latest pending document of the order that is no newer than this one. For a pending
  // document that is itself, and for a completed one the one that came before it. Its state does
  // not matter, so a revoked one is found too.
  const pendingSql = 'SELECT ordersSn FROM documents WHERE sourceId = ? AND +kind = ? AND id <= ?'
  const { businessTime, createTime, handlerId, printCounts } = document
  const status = statusOf(door, document, source)
  // The first store-out proposes the sale's other cost, unless the company starts each at 0.
  const proposesCost =
    status === STORE_STATUS.pending &&
    source.kind === 'sale' &&
    !Number(readSetting(db, 'otherCostAvailable'))
  // Cost and account item are taken from the same record, so they belong together. After a first
  // partial store-out the status is no longer pending, and the sale's cost is not proposed again.
  const { otherCost, accountItemId } = proposesCost ? source : document
  // The lock version is the order's, because that is the one takeBack raises. An empty remark
  // gives way to the order's remark.
  return {
    businessTime,
    createTime,
    handlerId,
    otherCost,
    printCounts,
    storehouseId,
    orderSn: source.ordersSn,
    orderType: sourceTypeOf(source),
    [door.numbers.pending]: db.value(
      `${pendingSql} ORDER BY id DESC`,
      ...[source.id, door.pending, document.id],
    ),
    ...(isDone && { [door.numbers.done]: document.ordersSn }),
    businessSn: document.ordersSn,
    status,
    optimisticLockVersion: source.optimisticLockVersion,
    storehouseName: nameOf('storehouses', storehouseId) ?? '',
    oppositeId: source.clientId ?? source.supplierId ?? undefined,
    clientName: client?.clientName,
    cellphone: client && numbersAsSeenBy(user, client).cellphone,
    supplierName: nameOf('suppliers', source.supplierId, 'supplierName'),
    otherStorehouseName: nameOf('storehouses', storehouseAt(-door.direction)),
    handlerName: nameOf('staff', handlerId) ?? '',
    distributionUserId: document.salerId ?? undefined,
    distributionUserName: nameOf('staff', document.salerId),
    otherAccountItemId: accountItemId ?? undefined,
    otherAccountItemName: nameOf('accountItems', accountItemId),
    remark: document.remark || source.remark,
  }
}

/** A line of the order, with the main units that wait and that this document moves. */
interface Passage {
  line: StoredLine
  /**
   * What waits at the time of reading, even on a store-out made long ago. A revoked pending
   * document shows the line's full quantity instead.
   */
  pending: number
  /**
   * On a completed document what it moved, on an open pending one what it proposes, and 0 on a
   * revoked pending one.
   */
  done: number
  /**
   * Written at the door for this movement, apart from the order line's own remark. Empty on
   * pending documents.
   */
  dtRemark: string
  serialNos: string[]
}

/** A pending document proposes to move all that waits. */
function passagesOf(db: Database, door: Door, document: StoredDocument): Passage[] {
  // Take a line of 10 of which a first store-out moved 4. That store-out gives pending 6 and done
  // 4, while the pending document gives 6 for both.
  const source = sourceOf(db, document)
  const waiting = new Map(waitingLines(source, door.done).map((line) => [line.id, line.waiting]))
  // A transfer has lines in both directions, and just those of this door's direction belong here.
  return source.lines
    .filter((line) => line.direction === door.direction)
    .flatMap((line): Passage | [] => {
      const pending = waiting.get(line.id) ?? 0
      if (document.kind === door.done) {
        // One match is enough, since passDoor refuses to book the same order line twice in one
        // document. Order lines that this document did not move are left out.
        const handed = document.lines.find(({ sourceLineId }) => sourceLineId === line.id)
        if (!handed) return []
        const { quantity: done, remark: dtRemark, serialNos } = handed
        return { line, pending, done, dtRemark, serialNos }
      }
      return document.state === STATE.revoked
        ? { line, pending: line.quantity, done: 0, dtRemark: '', serialNos: line.serialNos }
        : { line, pending, done: pending, dtRemark: '', serialNos: waitingSerialNos(db, line) }
    })
}

/** A sale's prices go by the company's choice. Any other price is a cost. */
function seesPrices({ db, user }: Asker, door: Door, source: DocumentRow): boolean {
  // Goods that come in never show prices, and for those that leave the setting has to be exactly
  // 1.
  if (door !== OUT || Number(readSetting(db, 'showStoreOutPrice')) !== 1) return false
  // Transfers show no price to anyone. What is neither a sale nor a transfer needs the right to
  // see purchase prices.
  return source.kind === 'sale' || (source.kind !== 'transfer' && maySeePurchasePrices(user))
}

function wireLines(asker: Asker, door: Door, source: DocumentRow, passages: Passage[]) {
  const { db, user } = asker
  const goodsIds = passages.map(({ line }) => line.goodsId)
  // The first line's warehouse is used for the goods' data of all lines. It is undefined when
  // there are no lines.
  const storehouseId = passages[0]?.line.lineStorehouseId
  const rows = goodsUnitRows(db, goodsIds, { user, storehouseId })
  // The key joins goods and unit, because the same goods may be on the order in two units.
  const byUnit = new Map(rows.map((row) => [unitKey(row.goodId, row.unitId), row]))
  const showsPrices = seesPrices(asker, door, source)
  return passages.map(({ line, dtRemark, ...passage }): WireStoreLine => {
    const { id, goodsId, unitId, rate, remark } = line
    // One line without its goods and unit row refuses the whole document, so nobody works from an
    // incomplete one.
    const row = byUnit.get(unitKey(goodsId, unitId)) ?? refuse('单据中有商品已被删除')
    // The keys are made from the door's names. For 24 main units at a rate of 12, goods that leave
    // get woutNumber 24 and woutUnitNumber 2. Goods that come in get one figure, winNumber 2, in
    // the line's unit.
    const figures = (stage: Stage) => {
      const name = door.quantities[stage]
      const inUnit = divide(passage[stage], rate)
      return door === OUT
        ? { [`${name}Number`]: passage[stage], [`${name}UnitNumber`]: inUnit }
        : { [`${name}Number`]: inUnit }
    }
    return {
      id,
      goodsId,
      unitId,
      rate,
      remark,
      dtRemark,
      goodsSn: row.goodsSn,
      goodName: row.name,
      barCode: row.barCode,
      specs: row.specs ?? '',
      imgUrl: row.imagine ?? '',
      unit: row.unitName ?? '',
      ...(door === OUT && { number: row.number ?? 0 }),
      mainUnitName: row.mainUnitName ?? '',
      serialnoEnable: Number(row.serialnoEnable),
      storageLocations: row.storageLocationName ?? '',
      ...figures('pending'),
      ...figures('done'),
      ...(showsPrices && {
        truePrice: line.isGift ? 0 : line.truePrice,
        trueAmount: line.trueAmount,
      }),
    }
  })
}

/** Matching goods and accessories are lines of the order, which a pending document puts below their goods. */
function nested(db: Database, lines: WireStoreLine[]): WireStoreLine[] {
  const sql = 'SELECT ownerId, list FROM additionalLines WHERE lineId = ?'
  type Place = { ownerId: number; list: 'matchingGoodsList' | 'accessoryList' }
  // The filter keeps the line objects themselves, so an owner that has already been passed still
  // receives its lines. A line whose owner is not on this document stays at the top level and is
  // not lost.
  return lines.filter((line) => {
    const place = db.get<Place>(sql, line.id)
    const owner = place && lines.find(({ id }) => id === place.ownerId)
    if (owner) owner[place.list] = [...(owner[place.list] ?? []), line]
    return !owner
  })
}

/**
 * The list is flat, and `ordersDtId` leads each number back to its line, also to one that `nested`
 * has moved below another.
 */
function serialNosOf(db: Database, passages: Passage[]): StoreSerialNo[] {
  const remarkSql = 'SELECT remark FROM serialNoRemarks WHERE goodsId = ? AND serialNo = ?'
  return passages.flatMap(({ line, serialNos }) =>
    serialNos.map((serialNo) => ({
      serialNo,
      ordersDtId: line.id,
      goodsSn: db.value<string>('SELECT goodsSn FROM skus WHERE id = ?', line.goodsId) ?? '',
      remark: db.value<string>(remarkSql, line.goodsId, serialNo) ?? '',
    })),
  )
}

/** A pending document proposes its order's delivery. A done one has its own, or leaves it to the order. */
function deliveryOf(db: Database, door: Door, document: DocumentRow, source: DocumentRow) {
  // A delivery has the same id as the document it belongs to.
  const hasOne = ({ id }: DocumentRow) => db.get('SELECT 1 FROM deliveries WHERE id = ?', id)
  if (document.kind === door.pending) return { orderDelivery: readDelivery(db, source) }
  // The empty object leaves both delivery fields out of the reply, which tells this case from a
  // document with a delivery of its own.
  if (!hasOne(document) && hasOne(source)) return {}
  return {
    orderDelivery: readDelivery(db, document),
    expressInfo: readExpressInfo(db, document.id),
  }
}

/**
 * Nesting is done last, on finished lines, and serial numbers are taken from the passages, so they
 * do not depend on it.
 */
export function storeDocument(asker: Asker, door: Door, stage: Stage, sn: string) {
  const { db } = asker
  const document = readAsked(asker, sn, door[stage])
  const source = sourceOf(db, document)
  const passages = passagesOf(db, door, document)
  const lines = wireLines(asker, door, source, passages)
  return {
    order: storeHeader(asker, door, document),
    orderGoods: stage === 'pending' && door === OUT ? nested(db, lines) : lines,
    goodsSerialnoList: serialNosOf(db, passages),
    ...deliveryOf(db, door, document, source),
  } satisfies WireStoreDocument
}

/** On paper the quantities are in the line's unit, and the amount is that of what was stored out. */
export const printable =
  (door: Door, stage: Stage) =>
  (call: Call, sn: string, lineIds?: number[]): PrintableStoreOrder => {
    // Door and stage are fixed when the reader is made, and the call comes later. The right to
    // view is needed even for pending documents, where the lists also accept the right to approve.
    const { db, user } = call
    requireRight(user, door.rights.view)
    const document = readAsked(call, sn, door[stage])
    // Lines with nothing to move in this stage are not printed. A missing or empty lineIds means
    // all lines.
    const passages = passagesOf(db, door, document).filter(
      (passage) => passage[stage] > 0 && (!lineIds?.length || lineIds.includes(passage.line.id)),
    )
    // The figures in main units are replaced by those in the line's unit, and the amount is worked
    // out again: a price of 30 for 2 units stored out gives 60. A hidden price leaves the amount
    // undefined, and a gift's price of 0 leaves it 0.
    const orderGoods = wireLines(call, door, sourceOf(db, document), passages).map((line) => ({
      ...line,
      woutNumber: line.woutUnitNumber,
      outNumber: line.outUnitNumber,
      trueAmount:
        line.truePrice && multiply(line.truePrice, line.outUnitNumber ?? 0, pricePrecisionOf(db)),
    }))
    return { order: storeHeader(call, door, document), orderGoods }
  }
