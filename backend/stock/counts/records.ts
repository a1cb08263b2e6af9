/*
 * Keeps what has been counted until a count is committed, and guards access to it. A count is a
 * draft document with sub-orders, and each sub-order has one entry for each SKU, held in two
 * versions. changeHolding writes the counter's own version, changed; keepChanges turns it into
 * saved, which other users see; readEntries picks the version that fits the user. The functions
 * that look up a requested count or sub-order refuse before anything is read from it or written to
 * it.
 */
import {
  COUNT_STATUS,
  type CountHeader,
  type CountSerialNo,
  type WireSubOrder,
} from '@/features/stock/counts/types'
import { groupBy } from '@/foundation/core/collections/collections'
import { add, multiply } from '../../books/amounts'
import { bookDocument, findDocument } from '../../books/documents'
import { checkMayChange, checkMayView } from '../../books/scope'
import { type Actor, type DocumentRow, STATE } from '../../books/types'
import type { Call } from '../../frame/area'
import { type Database, IN_LIST } from '../../frame/database'
import { refuse } from '../../frame/replies'

/**
 * The queries write IN unsavedCounts with the bare table name, which SQLite accepts only while
 * that table has a single column. The view prefers changed to saved, so a unit used only in
 * unsaved work is held as well.
 */
export const countsSchema = `
  -- The counts that were begun and never saved. No list shows them.
  CREATE TABLE unsavedCounts (documentId INTEGER PRIMARY KEY REFERENCES documents ON DELETE CASCADE);
  CREATE TABLE countSubOrders (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    documentId INTEGER NOT NULL REFERENCES documents ON DELETE CASCADE,
    handlerId INTEGER NOT NULL REFERENCES staff,
    createTime INTEGER NOT NULL,
    savedTime INTEGER
  );
  -- What a sub-order holds of one SKU, as JSON. Until the next draft, only she who counts sees her changes.
  CREATE TABLE countEntries (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    subOrderId INTEGER NOT NULL REFERENCES countSubOrders ON DELETE CASCADE,
    goodsId INTEGER NOT NULL REFERENCES skus ON DELETE CASCADE,
    saved TEXT,
    changed TEXT,
    UNIQUE (subOrderId, goodsId)
  );
  -- They keep the goods' units as they are. A count that no list shows cannot be finished, so it keeps none.
  CREATE VIEW openCountLines AS
  SELECT goodsId, value ->> 'unitId' AS unitId
  FROM countEntries JOIN countSubOrders ON countSubOrders.id = subOrderId
  JOIN documents ON documents.id = documentId, json_each(coalesce(changed, saved), '$.lines')
  WHERE state = ${STATE.draft} AND documentId NOT IN unsavedCounts;
`

/**
 * The rate says how many main units one of this unit makes: 3 boxes at rate 12 are 36 main units.
 */
export interface Line {
  unitId: number
  rate: number
  unitNumber: number
  batchId: number | null
}

export interface Holding {
  lines: Line[]
  /** Each with the warehouse that held it when it was ticked, if any did. */
  serialNos: (Omit<CountSerialNo, 'goodsSn'> & { storehouseId?: number })[]
}

export interface Entry extends Holding {
  goodsId: number
}

/**
 * Converts each line before adding, so units can be mixed: 2 boxes of 12 and 5 single pieces give
 * 2 × 12 + 5 = 29. No lines give 0.
 */
export const mainUnitsOf = (lines: Line[]) =>
  lines.reduce((total, line) => add(total, multiply(line.unitNumber, line.rate)), 0)

/**
 * Adds the figures as entered, whatever their unit: the same 2 boxes and 5 pieces give 7.
 */
export const enteredOf = (lines: Line[]) =>
  lines.reduce((total, line) => add(total, line.unitNumber), 0)

/**
 * The goods' units may have changed since. In an open count, a box holds what it holds now. What was
 * counted in a unit that is gone stands in main units, or it would be booked without being seen.
 */
function inPresentUnits(db: Database, goodsIds: number[], isOpen: boolean) {
  const sql = `SELECT goodsId, unitId, rate, main FROM goodsUnits WHERE goodsId ${IN_LIST}`
  type Unit = Pick<Line, 'unitId' | 'rate'> & { goodsId: number; main: number }
  const units = groupBy(db.all<Unit>(sql, JSON.stringify(goodsIds)), (unit) => unit.goodsId)
  // The units of all the goods are read once above, so this can be called for each SKU without
  // another query.
  return (goodsId: number, lines: Line[]) => {
    const own = units.get(goodsId) ?? []
    const main = own.find((unit) => unit.main)
    // A line at rate 1 in a unit that is now a box of 12 finds no match, as only one side has rate
    // 1. It falls through to the main unit, and 4 pieces stay 4 pieces instead of becoming 48.
    return lines.map((line) => {
      // The name of a former main unit may now be that of a box.
      const unit = own.find(
        ({ unitId, rate }) => unitId === line.unitId && (rate === 1) === (line.rate === 1),
      )
      // If the box went from 12 to 10, 3 boxes read as 30 in an open count but still as 36 in a
      // closed one.
      if (unit) return isOpen ? { ...line, rate: unit.rate } : line
      // The old rate is worked into the number before it is replaced by 1: 2 boxes of 12 become
      // 24.
      return { ...line, unitId: main?.unitId ?? 0, rate: 1, unitNumber: mainUnitsOf([line]) }
    })
  }
}

/** What the user sees of a count or of one sub-order, each SKU once, in the order first counted. */
export function readEntries(db: Database, countId: number, userId: number, subOrderId?: number) {
  // In the user's own sub-orders changed wins over saved; in those of others only saved is read,
  // and an entry never saved is left out. Without a subOrderId the coalesce matches every
  // sub-order. Sorting by entry id gives the order first counted, because a later change updates
  // the row and keeps its id.
  const sql = `
    SELECT goodsId, iif(handlerId = ?, coalesce(changed, saved), saved) AS holding
    FROM countSubOrders JOIN countEntries ON subOrderId = countSubOrders.id
    WHERE documentId = ? AND subOrderId = coalesce(?, subOrderId) AND holding IS NOT NULL
    ORDER BY countEntries.id`
  const rows = db.all<{ goodsId: number; holding: string }>(sql, userId, countId, subOrderId)
  const byGoods = groupBy(rows, (row) => row.goodsId)
  const isOpen = findDocument(db, countId)?.state === STATE.draft
  const presentLines = inPresentUnits(db, [...byGoods.keys()], isOpen)
  // An SKU left without lines is filtered out together with its serial numbers, so an empty list
  // in changed hides from the counter what saved still holds.
  return [...byGoods]
    .map(([goodsId, own]): Entry => {
      const holdings = own.map((row): Holding => JSON.parse(row.holding))
      // Two sub-orders that counted the same SKU in the same unit give two lines here. They are
      // not added up at this point; countedEntries does that.
      const lines = holdings.flatMap((holding) => holding.lines)
      return {
        goodsId,
        lines: presentLines(goodsId, lines),
        serialNos: holdings.flatMap((holding) => holding.serialNos),
      }
    })
    .filter((entry) => entry.lines.length > 0)
}

/**
 * Starts from the unsaved version, or else the saved one, or else an empty holding, and writes the
 * result to changed, so other users see no difference until keepChanges. The callback gets lines
 * already in present units, and a field it leaves out keeps its value: returning only lines leaves
 * serialNos alone.
 */
export function changeHolding(
  db: Database,
  subOrderId: number,
  goodsId: number,
  change: (holding: Holding) => Partial<Holding>,
): void {
  const sql =
    'SELECT coalesce(changed, saved) FROM countEntries WHERE subOrderId = ? AND goodsId = ?'
  const stored = db.value<string>(sql, subOrderId, goodsId)
  const holding: Holding = stored ? JSON.parse(stored) : { lines: [], serialNos: [] }
  holding.lines = inPresentUnits(db, [goodsId], true)(goodsId, holding.lines)
  db.run(
    `INSERT INTO countEntries (subOrderId, goodsId, changed) VALUES (?, ?, ?)
     ON CONFLICT DO UPDATE SET changed = excluded.changed`,
    subOrderId,
    goodsId,
    JSON.stringify({ ...holding, ...change(holding) }),
  )
}

/** Makes a sub-order's changes part of the count. Each save is later than all before it. */
export function keepChanges(db: Database, countId: number, subOrderId: number, now = Date.now()) {
  const latestSql =
    'SELECT max(coalesce(savedTime, createTime)) FROM countSubOrders WHERE documentId = ?'
  // A sub-order not yet saved counts with its createTime. If the latest time is 1000 and now is
  // 1000 or less, this save gets 1001.
  const savedTime = Math.max(now, (db.value<number>(latestSql, countId) ?? 0) + 1)
  const changedSql = 'SELECT goodsId FROM countEntries WHERE subOrderId = ? AND changed IS NOT NULL'
  // The empty change is not idle: changeHolding converts the lines to present units before writing
  // them back. It has to run before the update below, which clears changed.
  for (const { goodsId } of db.all<{ goodsId: number }>(changedSql, subOrderId)) {
    // From now on the goods' units stay. They may have changed since she counted.
    changeHolding(db, subOrderId, goodsId, () => ({}))
  }
  // Without the condition on changed, entries that were not touched since the last save would have
  // saved overwritten with NULL.
  db.run(
    'UPDATE countEntries SET saved = changed, changed = NULL WHERE subOrderId = ? AND changed IS NOT NULL',
    subOrderId,
  )
  db.update('countSubOrders', subOrderId, { savedTime })
  // From its first save on, the count can appear in lists, and openCountLines holds its units.
  db.run('DELETE FROM unsavedCounts WHERE documentId = ?', countId)
}

export const addSubOrder = (db: Database, documentId: number, actor: Actor) =>
  db.insert('countSubOrders', {
    documentId,
    handlerId: actor.id,
    createTime: actor.time ?? Date.now(),
  })

/**
 * The number is in main units and unitNumber is as entered. Both follow what this user sees, so
 * unsaved changes show only in the totals of the one who made them.
 */
export function readSubOrders(db: Database, countId: number, userId: number): WireSubOrder[] {
  const sql = `
    SELECT id, handlerId, createTime, coalesce(savedTime, createTime) AS updateTime
    FROM countSubOrders WHERE documentId = ? ORDER BY id`
  return db.all<WireSubOrder>(sql, countId).map((subOrder) => {
    const lines = readEntries(db, countId, userId, subOrder.id).flatMap((entry) => entry.lines)
    return { ...subOrder, number: mainUnitsOf(lines), unitNumber: enteredOf(lines) }
  })
}

export function usableStorehouse(db: Database, id: unknown): number {
  const sql = 'SELECT id FROM storehouses WHERE id = ?'
  return db.value<number>(sql, Number(id) || 0) ?? refuse('请选择仓库！')
}

/** A draft with a first sub-order, which is the actor's. */
export function beginCount(db: Database, storehouseId: number, remark: string, actor: Actor) {
  // Nothing is put into unsavedCounts here, so a caller that wants the count hidden until its
  // first save must add that row itself.
  const id = bookDocument(db, { kind: 'count', state: STATE.draft, storehouseId, remark }, actor)
  const subOrderId = addSubOrder(db, id, actor)
  return { count: findDocument(db, id) as DocumentRow, subOrderId }
}

/**
 * The status is the document's state, except that a count in unsavedCounts reports neverSaved
 * whatever its state.
 */
export function headerOf(db: Database, id: number): CountHeader {
  const sql = `
    SELECT ordersSn AS orderNo, 2 AS orderType, storehouseId, storehouses.name AS storehouseName,
      documents.remark, staff.name AS submitUserName, documents.createTime, documents.updateTime,
      iif(documents.id IN unsavedCounts, ${COUNT_STATUS.neverSaved}, documents.state) AS status
    FROM documents JOIN storehouses ON storehouses.id = storehouseId JOIN staff ON staff.id = handlerId
    WHERE documents.id = ?`
  return db.get<CountHeader>(sql, id) as CountHeader
}

export const sentHeader = ({ input }: Call) =>
  input.json<Partial<CountHeader>>(
    { orderNo: 'text', storehouseId: 'number', remark: 'text' },
    'storeOrder',
  )

/**
 * A document of another kind gets the same refusal as a number that does not exist. The scope is
 * checked only after that.
 */
export function askedCount({ db, user }: Call, orderNo = ''): DocumentRow {
  const count = findDocument(db, orderNo)
  if (count?.kind !== 'count') refuse('此单据不存在')
  checkMayView(user.scope, count)
  return count
}

export function askedDraft(call: Call, orderNo?: string): DocumentRow {
  const count = askedCount(call, orderNo)
  if (count.state !== STATE.draft) refuse('该盘点单已提交，不能再修改')
  checkMayChange(call.user, count)
  return count
}

/** Gives back the id of a sub-order of this count, if the user is the one who counts in it. */
export function ownSubOrder({ db, user }: Call, count: DocumentRow, id: number | undefined) {
  // The query asks for the count as well as the id, so a sub-order of another count is reported as
  // missing, not as someone else's.
  const sql = 'SELECT handlerId FROM countSubOrders WHERE id = ? AND documentId = ?'
  const handlerId = db.value<number>(sql, id, count.id) ?? refuse('盘点子单不存在或已被删除')
  return handlerId === user.id ? Number(id) : refuse('不能修改其他人的盘点子单')
}
