/*
 * Turns the entries of a stock count into stock changes, and takes them back on request. A commit
 * first checks that the caller has seen the latest saved sub-orders, then keeps the actor's own
 * pending changes, clears those of others and replaces the draft with lines that hold the
 * difference between counted and present stock. Goods, batches and serial numbers each get their
 * own changes, which documentLines brings together. Commit and revoke both end with the same check
 * for lacking stock, once the document has changed.
 */
import { groupBy } from '@/foundation/core/collections/collections'
import { add } from '../../books/amounts'
import { INITIAL_BATCH } from '../../books/batches'
import { readDocument, replaceDocument, revokeDocument } from '../../books/documents'
import { countedSerialNos, readStock, spreadOverBatches } from '../../books/stock'
import { type Actor, DIRECTION, type DocumentRow, type NewLine, STATE } from '../../books/types'
import { checkNoneLacking } from '../../documents/orderLines'
import type { Call } from '../../frame/area'
import type { Database } from '../../frame/database'
import { ok, refuse } from '../../frame/replies'
import { sentChanges } from './counting'
import {
  askedCount,
  askedDraft,
  type Entry,
  keepChanges,
  mainUnitsOf,
  readEntries,
  sentHeader,
} from './records'
import { lastCommitted } from './results'

const REVOCABLE_FOR = 7 * 24 * 60 * 60 * 1000

/**
 * `number` is signed and in main units: -2 takes two pieces out of the stock.
 */
interface Change {
  number: number
  batchId?: number | null
  serialNos?: string[]
}

/** A line with a batch stands for that batch alone. Without any batch, the count is of all stock. */
function stockChanges(db: Database, { goodsId, lines }: Entry, storehouseId: number): Change[] {
  // With 26 held and 24 counted, -2 is left to spread over the batches.
  if (lines.every((line) => !line.batchId)) {
    const held = readStock(db, [goodsId], storehouseId)(goodsId).number
    return spreadOverBatches(db, { goodsId, storehouseId, number: add(mainUnitsOf(lines), -held) })
  }
  // As soon as one line names a batch, lines without one count for the initial batch, or for null
  // if the goods have none. `IS` in the query below matches that null too, which `=` would not.
  const initial = 'SELECT id FROM batches WHERE goodsId = ? AND batchSn = ?'
  const initialId = db.value<number>(initial, goodsId, INITIAL_BATCH) ?? null
  const sql = `
    SELECT round(total(number), 6) FROM stockMoves WHERE goodsId = ? AND storehouseId = ? AND batchId IS ?`
  // Lines of one batch are summed before its stock is taken off once. Taken one by one, a box line
  // and a piece line would each subtract the whole stock.
  return [...groupBy(lines, (line) => line.batchId ?? initialId)].map(([batchId, own]) => ({
    batchId,
    number: add(mainUnitsOf(own), -Number(db.value(sql, goodsId, storehouseId, batchId))),
  }))
}

function serialChanges(db: Database, entry: Entry, storehouseId: number): Change[] {
  const { goodsId, lines, serialNos } = entry
  const counted = { goodsId, storehouseId, number: mainUnitsOf(lines) }
  // The same number may be ticked in more than one sub-order, and it stands for one piece.
  const chosen = [...new Set(serialNos.map(({ serialNo }) => serialNo))]
  if (chosen.length > Math.max(0, counted.number)) {
    refuse('该商品勾选了序列号，盘点数量不能小于序列号数量')
  }
  for (const { serialNo, remark } of serialNos) {
    db.run('INSERT OR REPLACE INTO serialNoRemarks VALUES (?, ?, ?)', goodsId, serialNo, remark)
  }
  return countedSerialNos(db, counted, chosen)
}

const IS_THERE =
  'SELECT 1 FROM heldSerialNos WHERE goodsId = ? AND storehouseId = ? AND serialNo = ? AND isThere'

/** What has left since it was ticked is no longer counted, and what has yet to be stored in comes later. */
function withoutAbsent(
  db: Database,
  { goodsId, lines, serialNos }: Entry,
  storehouseId: number,
): Entry {
  // The storehouse was noted when the number was ticked. A number that had none then is a newly
  // found piece and stays counted; only one noted for this storehouse can be absent.
  const absent = serialNos.filter(
    (ticked) =>
      ticked.storehouseId === storehouseId &&
      !db.get(IS_THERE, goodsId, storehouseId, ticked.serialNo),
  )
  // The absent pieces become one more line in main units: 5 counted and 1 gone adds -1, so 4 is
  // compared with the stock. The copy of the first line keeps its batch. Without lines, nothing is
  // added.
  const fewer = lines.slice(0, 1).map((line) => ({ ...line, rate: 1, unitNumber: -absent.length }))
  return {
    goodsId,
    lines: [...lines, ...fewer],
    serialNos: serialNos.filter((ticked) => !absent.includes(ticked)),
  }
}

function documentLines(db: Database, entry: Entry, storehouseId: number): NewLine[] {
  const present = withoutAbsent(db, entry, storehouseId)
  const changes = [
    ...stockChanges(db, present, storehouseId),
    ...serialChanges(db, present, storehouseId),
  ]
  // A change of -2 becomes 2 pieces with direction out, and a change of 0 still makes a line.
  // `countedNumber` is what was entered, before absent pieces are taken off.
  return changes.map(({ number, batchId, serialNos }) => ({
    goodsId: entry.goodsId,
    unitQuantity: Math.abs(number),
    direction: number < 0 ? DIRECTION.out : DIRECTION.in,
    countedNumber: mainUnitsOf(entry.lines),
    batchId,
    serialNos,
  }))
}

/**
 * Reads the document again, so it has to run after the booking or the revoke that it checks.
 */
function checkNotNegative(db: Database, countId: number): void {
  const { lines, storehouseId } = readDocument(db, countId)
  const changed = lines.filter((line) => line.quantity > 0)
  checkNoneLacking(db, Number(storehouseId), changed, 'number')
}

/** Books the differences from the present stock. What others have not saved is left out. */
export function commit(
  db: Database,
  count: DocumentRow,
  header: { storehouseId: number; remark: string },
  actor: Actor,
): void {
  // Read before anything is written, so an empty count is refused with its entries as they were.
  const entries = readEntries(db, count.id, actor.id)
  if (entries.length === 0) refuse('盘点明细不能为空，请添加商品！')
  const sql = 'SELECT id FROM countSubOrders WHERE documentId = ? AND handlerId = ?'
  for (const { id } of db.all<{ id: number }>(sql, count.id, actor.id)) {
    keepChanges(db, count.id, id, actor.time)
  }
  // Has to follow keepChanges: this clears the pending changes of all sub-orders, and before it
  // the actor's own would be lost as well.
  db.run(
    'UPDATE countEntries SET changed = NULL WHERE subOrderId IN (SELECT id FROM countSubOrders WHERE documentId = ?)',
    count.id,
  )
  const lines = entries.flatMap((entry) => documentLines(db, entry, header.storehouseId))
  const businessTime = actor.time ?? Date.now()
  replaceDocument(db, count, { kind: 'count', ...header, businessTime, lines }, actor)
  checkNotNegative(db, count.id)
}

export function commitCount(call: Call) {
  const { db, input, user } = call
  const count = askedDraft(call, sentHeader(call).orderNo)
  // A save at exactly the time that was sent has been seen and passes. Without a time, 0 makes any
  // save count as new.
  const sql = 'SELECT 1 FROM countSubOrders WHERE documentId = ? AND savedTime > ?'
  if (db.value(sql, count.id, input.number('lastUpdateTime') ?? 0)) {
    refuse('盘点子单有新的改动，请核对后重新提交')
  }
  commit(db, count, sentChanges(call), user)
  return ok({ orderNo: count.ordersSn })
}

export function revokeCount(call: Call) {
  const { db, input, user } = call
  const count = askedCount(call, input.text('orderNo'))
  // These limits hold for a booked count only. A later count took its differences from a stock
  // that already includes this one, so the last one has to go first.
  if (count.state === STATE.booked) {
    if (lastCommitted(call)?.orderNo !== count.ordersSn) refuse('仅支持撤销最后一张盘点单')
    if (Date.now() - count.updateTime > REVOCABLE_FOR) refuse('该单生成时间已超过7天，不支持撤销')
  }
  revokeDocument(db, count, user)
  checkNotNegative(db, count.id)
  return ok(undefined, '撤销成功')
}
