/*
 * Handles the requests that change a stock count while it is a draft, from starting or copying it
 * to entering lines, ticking serial numbers, saving and deleting. Entries belong to a sub-order,
 * and edits reach them through changeHolding, which is given a function from the held lines and
 * serial numbers to the new ones. Such an edit stays pending until saveDraft or a commit keeps it,
 * and discardChanges drops it. Serial numbers are checked against the lines held at that moment,
 * so the quantity has to be entered first.
 */
import type { CountSerialNo, SavedCountLine } from '@/features/stock/counts/types'
import { groupBy } from '@/foundation/core/collections/collections'
import { batchIdFor } from '../../books/batches'
import { findGoodsBySn } from '../../books/catalogue/read'
import { changeHeader, deleteDraft, findDocument } from '../../books/documents'
import { recordOperation } from '../../books/operations'
import { checkMayBook } from '../../books/scope'
import { type DocumentRow, STATE } from '../../books/types'
import { refuseMissing } from '../../documents/orderLines'
import type { Call } from '../../frame/area'
import type { Database } from '../../frame/database'
import { ok, refuse } from '../../frame/replies'
import type { Shape } from '../../frame/shapes'
import { findNotCounted } from './goodsRows'
import {
  addSubOrder,
  askedCount,
  askedDraft,
  beginCount,
  changeHolding,
  headerOf,
  keepChanges,
  type Line,
  mainUnitsOf,
  ownSubOrder,
  readSubOrders,
  sentHeader,
  usableStorehouse,
} from './records'
import { countedEntries } from './results'

/**
 * The limit holds in both directions, since quantityOf compares the absolute value.
 */
const MOST = 999_999_999
const SERIAL_NO_LENGTH = 32

const LINE_SHAPE: Shape<SavedCountLine> = {
  goodsSn: 'text',
  unitId: 'number',
  unitNumber: 'number',
  batchId: 'number',
  batchSn: 'text',
}

const goodsIdOf = (db: Database, goodsSn = '') =>
  db.value<number>('SELECT id FROM skus WHERE goodsSn = ?', goodsSn) ??
  refuse(`商品（${goodsSn}）不存在`)

/**
 * Zero and negative counts are valid. Empty text needs its own test because Number('') is 0, while
 * text that is no number becomes NaN and fails the comparison.
 */
const quantityOf = (sent: unknown) =>
  sent !== '' && sent != null && Math.abs(Number(sent)) <= MOST
    ? Number(sent)
    : refuse('盘点数量不正确')

/** The count and the sub-order that a request wants to change. */
function target(call: Call) {
  const count = askedDraft(call, sentHeader(call).orderNo)
  return { count, subOrderId: ownSubOrder(call, count, call.input.number('affiliationId')) }
}

/**
 * Takes the rate from the goods as they are now and not from the request. If the goods have no
 * such unit any more, refuseMissing answers.
 */
function lineOf(db: Database, goodsId: number, sent: SavedCountLine): Line {
  const unitId = Number(sent.unitId) || 0
  const sql = 'SELECT rate FROM goodsUnits WHERE goodsId = ? AND unitId = ?'
  const batch = { batchId: Number(sent.batchId), batchSn: sent.batchSn }
  return {
    unitId,
    rate: db.value<number>(sql, goodsId, unitId) ?? refuseMissing(db, goodsId),
    unitNumber: quantityOf(sent.unitNumber),
    batchId: batchIdFor(db, goodsId, batch) ?? null,
  }
}

/**
 * Unit and batch together identify a line; rate and quantity play no part. Two lines without a
 * batch match each other, as both hold null.
 */
const isSameLine = (a: Line, b: Line) => a.unitId === b.unitId && a.batchId === b.batchId

/**
 * Groups the lines by SKU so that each holding is rewritten once. `change` folds the sent lines
 * into the held ones in the order they came, so of two sent lines with the same unit and batch the
 * later one has the last word.
 */
function withSentLines(call: Call, change: (held: Line[], sent: Line) => Line[]) {
  const { db, input } = call
  const { subOrderId } = target(call)
  const sent = input.jsonList<SavedCountLine>(LINE_SHAPE, 'goods')
  for (const [goodsSn, own] of groupBy(sent, (line) => line.goodsSn)) {
    const goodsId = goodsIdOf(db, goodsSn)
    changeHolding(db, subOrderId, goodsId, ({ lines }) => ({
      lines: own.map((line) => lineOf(db, goodsId, line)).reduce(change, lines),
    }))
  }
  return ok()
}

const without = (held: Line[], sent: Line) => held.filter((line) => !isSameLine(line, sent))

/**
 * A new quantity replaces the old one instead of adding to it: 5 boxes followed by 2 boxes leaves
 * 2.
 */
export const saveLines = (call: Call) =>
  withSentLines(call, (held, sent) => [...without(held, sent), sent])

/**
 * The quantity does not matter for the match, but lineOf still checks it.
 */
export const deleteLines = (call: Call) => withSentLines(call, without)

export function deleteGoods(call: Call) {
  const { db, input } = call
  const { subOrderId } = target(call)
  // A unit or batch that was not sent is compared with the line's own and so matches. With just
  // `goodsSn`, all lines of the SKU go.
  const isNamed = (line: Line) =>
    line.unitId === (input.number('unitId') ?? line.unitId) &&
    line.batchId === (input.number('batchId') ?? line.batchId)
  changeHolding(db, subOrderId, goodsIdOf(db, input.text('goodsSn')), (holding) => {
    const lines = holding.lines.filter((line) => !isNamed(line))
    // Ticked numbers cannot outlive the last line, as there is no quantity left to cover them.
    return { lines, serialNos: lines.length > 0 ? holding.serialNos : [] }
  })
  return ok()
}

export function saveSerialNos(call: Call) {
  const { db, input } = call
  const { subOrderId } = target(call)
  const goods = findGoodsBySn(db, input.text('goodsSn')) ?? refuse('商品不存在')
  const sent = input.jsonList<CountSerialNo>(
    { serialNo: 'text', remark: 'text' },
    'goodsSerialnoList',
  )
  // A number may have rows in more than one storehouse. The order puts one where the piece is
  // there first, and that is the row `get` returns.
  const holderSql = `
    SELECT id, name FROM heldSerialNos JOIN storehouses ON id = storehouseId
    WHERE goodsId = ? AND serialNo = ? ORDER BY isThere DESC`
  changeHolding(db, subOrderId, goods.id, ({ lines, serialNos: ticked }) => {
    // The limit is in main units: one box of 10 allows ten numbers. A negative count allows none,
    // but an empty list still passes.
    if (sent.length > Math.max(0, mainUnitsOf(lines))) refuse('序列号数量不能超过盘点数量')
    const serialNos = sent.map(({ serialNo, remark }) => {
      if (!serialNo || serialNo.length > SERIAL_NO_LENGTH) refuse('序列号长度不能够超过32')
      const holder = db.get<{ id: number; name: string }>(holderSql, goods.id, serialNo)
      // A number without any holder passes as a piece found during the count.
      if (holder && holder.id !== Number(sentHeader(call).storehouseId)) {
        refuse(`添加的序列号（${serialNo}）已存在于其他仓库（${holder.name}）`)
      }
      const before = ticked.find((one) => one.serialNo === serialNo)
      // The order of the spreads matters. A number ticked before keeps the storehouse noted then,
      // even if the piece has left since, and the commit needs that to see that it is absent. The
      // number and the remark come from this request.
      return { storehouseId: holder?.id, ...before, serialNo, remark: remark ?? '' }
    })
    return { serialNos }
  })
  return ok()
}

/** Gives one quantity, in main units, to all goods that match and that nobody has counted. */
export function countTheRest(call: Call) {
  const { db, input } = call
  const { count, subOrderId } = target(call)
  const unitNumber = quantityOf(input.text('storeNumber'))
  const storehouseId = usableStorehouse(db, sentHeader(call).storehouseId)
  const rest = findNotCounted(call, count, storehouseId, input.list('categoryIds').join())
  for (const { id, unitId } of rest) {
    // `unitId` is the goods' own unit here, so rate 1 takes the quantity as it stands.
    const lines = [{ unitId, rate: 1, unitNumber, batchId: null }]
    changeHolding(db, subOrderId, id, () => ({ lines }))
  }
  return ok(undefined, `已盘点${rest.length}种商品`)
}

export function discardChanges(call: Call) {
  const { subOrderId } = target(call)
  // An entry that was never saved has nothing to fall back on and goes entirely. The others lose
  // just their pending change and show the saved lines again.
  call.db.run('DELETE FROM countEntries WHERE subOrderId = ? AND saved IS NULL', subOrderId)
  call.db.run('UPDATE countEntries SET changed = NULL WHERE subOrderId = ?', subOrderId)
  return ok()
}

/** The warehouse and the remark that a draft or a commit brings. */
export function sentChanges(call: Call) {
  const { storehouseId, remark } = sentHeader(call)
  return { storehouseId: usableStorehouse(call.db, storehouseId), remark: remark ?? '' }
}

export function saveDraft(call: Call) {
  const { db, input, user } = call
  const count = askedDraft(call, sentHeader(call).orderNo)
  const { id } = input.json<{ id?: number }>({ id: 'number' }, 'storeOrderAffiliation')
  const changes = sentChanges(call)
  // Checked with the warehouse that was sent, before anything is kept or changed.
  checkMayBook(db, user, { kind: 'count', ...changes })
  keepChanges(db, count.id, ownSubOrder(call, count, id))
  // The store is looked up again because the draft may move to a warehouse of another store.
  const storeSql = 'SELECT storeId FROM storehouses WHERE id = ?'
  const storeId = db.value<number>(storeSql, changes.storehouseId)
  changeHeader(db, count, { ...changes, storeId }, user)
  recordOperation(db, count.ordersSn, 'draft', user)
  return ok(headerOf(db, count.id))
}

export function startCount(call: Call) {
  const { db, user } = call
  const { storehouseId, remark } = sentChanges(call)
  const { count } = beginCount(db, storehouseId, remark, user)
  // Marks the count as opened but not saved, and clears the operation records under its number.
  // The first draft saved afterwards writes its own record.
  db.insert('unsavedCounts', { documentId: count.id })
  db.run('DELETE FROM operationRecords WHERE orderSn = ?', count.ordersSn)
  const [currentAffiliation] = readSubOrders(db, count.id, user.id)
  return ok({ ...headerOf(db, count.id), currentAffiliation })
}

/** A sub-order holds one batch of a SKU, so further batches go into further sub-orders. */
export function copyCount(call: Call) {
  const { db, user } = call
  const source = askedCount(call, sentHeader(call).orderNo)
  const { count, subOrderId } = beginCount(db, Number(source.storehouseId), source.remark, user)
  const subOrderIds = [subOrderId]
  for (const { goodsId, lines, serialNos } of countedEntries(db, source, user.id)) {
    // With milk in two batches, the first goes into the sub-order made with the count and the
    // second into a new one. `??=` creates that sub-order once, and later goods with a second
    // batch share it.
    for (const [position, own] of [...groupBy(lines, (line) => line.batchId).values()].entries()) {
      const id = (subOrderIds[position] ??= addSubOrder(db, count.id, user))
      // The numbers belong to the whole SKU, so they go with its first batch alone and are not
      // counted twice.
      changeHolding(db, id, goodsId, () => ({ lines: own, serialNos: position ? [] : serialNos }))
    }
  }
  // A copy is kept at once and, unlike a count just started, gets no mark as unsaved.
  for (const id of subOrderIds) keepChanges(db, count.id, id)
  return ok({ orderNo: count.ordersSn })
}

export function deleteCount(call: Call) {
  deleteDraft(call.db, askedDraft(call, call.input.text('orderNo')), call.user)
  return ok()
}

export function createSubOrder(call: Call) {
  const { db, input, user } = call
  const count = askedDraft(call, input.text('orderNo'))
  addSubOrder(db, count.id, user)
  return ok(readSubOrders(db, count.id, user.id))
}

export function deleteSubOrder(call: Call) {
  const { db, input, user } = call
  // The request names no count, so the count is found through the sub-order. Of the ids sent, the
  // first one is used.
  const [id] = input.jsonList<number>('number', 'affiliationIds')
  const countId = db.value<number>('SELECT documentId FROM countSubOrders WHERE id = ?', id)
  const count: DocumentRow = findDocument(db, countId ?? 0) ?? refuse('盘点子单不存在或已被删除')
  if (count.state !== STATE.draft) refuse('该盘点单已提交，不能再修改')
  // ownSubOrder is an argument here, so it runs, and can refuse, before the delete does.
  db.run('DELETE FROM countSubOrders WHERE id = ?', ownSubOrder(call, count, id))
  return ok(readSubOrders(db, count.id, user.id))
}
