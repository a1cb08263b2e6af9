import { stockWithin } from './scope'
import { refuse } from '../frame/replies'
import { readSetting } from '../frame/settings'
import { type Database, IN_LIST } from '../frame/database'
import { add } from './amounts'
import { findGoods } from './catalogue/read'
import { bookDocument, changeHeader, documentsMadeFrom, readDocument } from './documents'
import { KINDS } from './kinds'
import { recordOperation } from './operations'
import {
  type Actor,
  DIRECTION,
  type NewDocument,
  type NewLine,
  STATE,
  type StockEntry,
  type StoredDocument,
  type StoredLine,
} from './types'

/** In main units. What is sold but not stored out yet is still there, but no longer available. */
interface Stock {
  number: number
  availableNumber: number
}

const NO_STOCK: Stock = { number: 0, availableNumber: 0 }
const SUMS = 'round(sum(number), 6) AS number, round(sum(availableNumber), 6) AS availableNumber'

/**
 * Gives the function that finds the stock of one of these SKUs, in one warehouse or in all
 * that are within a store.
 */
export function readStock(
  db: Database,
  goodsIds: number[],
  storehouseId?: number,
  onlyStore?: number,
) {
  const sql = `
    SELECT goodsId, ${SUMS} FROM stockMoves
    WHERE goodsId ${IN_LIST} AND storehouseId = coalesce(?, storehouseId)
      AND ${stockWithin(onlyStore)} GROUP BY goodsId`
  const rows = db.all<Stock & { goodsId: number }>(sql, JSON.stringify(goodsIds), storehouseId)
  const byGoods = new Map(rows.map(({ goodsId, ...stock }) => [goodsId, stock]))
  return (goodsId: number): Stock => byGoods.get(goodsId) ?? NO_STOCK
}

/** One row for each warehouse that has ever held one of these SKUs. */
export function readStockByStorehouse(db: Database, goodsIds: number[]) {
  const sql = `
    SELECT goodsId, storehouseId, ${SUMS} FROM stockMoves
    WHERE goodsId ${IN_LIST} GROUP BY goodsId, storehouseId`
  return db.all<Stock & StockEntry>(sql, JSON.stringify(goodsIds))
}

export function readBatchStock(db: Database, batchId: number, storehouseId: number): Stock {
  const sql = `SELECT ${SUMS} FROM stockMoves WHERE batchId = ? AND storehouseId = ? GROUP BY batchId`
  return db.get<Stock>(sql, batchId, storehouseId) ?? NO_STOCK
}

export function readSerialNos(db: Database, goodsId: number, storehouseId: number): string[] {
  const sql = 'SELECT serialNo FROM serialNoStock WHERE goodsId = ? AND storehouseId = ?'
  return db.all<{ serialNo: string }>(sql, goodsId, storehouseId).map((row) => row.serialNo)
}

/** Whether the shop has or awaits a serial number, also one that is sold and has not left yet. */
export const isHeld = (db: Database, goodsId: number, serialNo: string): boolean =>
  db.get('SELECT 1 FROM heldSerialNos WHERE goodsId = ? AND serialNo = ?', goodsId, serialNo) !==
  undefined

export const usesStoreOut = (db: Database) => Number(readSetting(db, 'woutOrWinStore')) === 1

/** The figure by which the company judges whether there is enough. */
export function judgedFigure(db: Database): keyof Stock {
  const byAvailable = readSetting(db, 'storedNumberJudgeWay') === 'availableNumber'
  return usesStoreOut(db) && byAvailable ? 'availableNumber' : 'number'
}

export const hasStock = (db: Database, goodsId: number): boolean =>
  readStockByStorehouse(db, [goodsId]).some((stock) => stock.number !== 0)

/**
 * Whether any document but its opening stock names the SKU, or that unit of it. The lines of open counts
 * and of shop orders are kept apart.
 */
export function hasBusinessData(db: Database, goodsId: number, unitId?: number): boolean {
  const sql = `
    SELECT 1 FROM documentLines CROSS JOIN documents ON documents.id = documentId
    WHERE goodsId = :goodsId AND unitId = coalesce(:unitId, unitId) AND kind != 'openingStock'
    UNION ALL
    SELECT 1 FROM openCountLines WHERE goodsId = :goodsId AND unitId = coalesce(:unitId, unitId)
    UNION ALL
    SELECT 1 FROM memberOrderLines WHERE goodsId = :goodsId AND unitId = coalesce(:unitId, unitId) LIMIT 1`
  return db.get(sql, { goodsId, unitId }) !== undefined
}

type StockChange = StockEntry & Pick<NewLine, 'batchId' | 'serialNos' | 'countedNumber'>

function bookByStorehouse(
  db: Database,
  kind: 'openingStock' | 'count',
  changes: StockChange[],
  actor: Actor,
): void {
  for (const storehouseId of new Set(changes.map((change) => change.storehouseId))) {
    if (!db.get('SELECT 1 FROM storehouses WHERE id = ?', storehouseId)) refuse('仓库不存在')
    const lines = changes
      .filter((change) => change.storehouseId === storehouseId)
      .map(({ goodsId, number, batchId, serialNos, countedNumber }) => ({
        goodsId,
        unitQuantity: Math.abs(number),
        direction: number < 0 ? DIRECTION.out : DIRECTION.in,
        batchId,
        serialNos,
        countedNumber,
      }))
    bookDocument(db, { kind, storehouseId, lines }, actor)
  }
}

/** `number` is in main units. */
export function bookOpeningStock(db: Database, entries: StockChange[], actor: Actor): void {
  const filled = entries.filter((entry) => entry.number !== 0)
  bookByStorehouse(db, 'openingStock', filled, actor)
}

/** Comes before deleting SKUs that have no business data. */
export function removeOpeningStock(db: Database, goodsIds: number[]): void {
  const sql = `
    DELETE FROM documentLines WHERE goodsId ${IN_LIST}
      AND (SELECT kind FROM documents WHERE id = documentId) = 'openingStock'`
  db.run(sql, JSON.stringify(goodsIds))
}

/**
 * What was counted is there, so no batch lacks any. What is missing then is taken from the stock without a
 * batch first, and from the oldest batches next.
 */
export function spreadOverBatches(db: Database, difference: StockEntry): StockChange[] {
  const sql = `
    SELECT batchId, round(sum(number), 6) AS held FROM stockMoves
    WHERE goodsId = ? AND storehouseId = ? GROUP BY batchId
    HAVING held > 0 OR held < 0 AND batchId ORDER BY held > 0, batchId`
  const { goodsId, storehouseId } = difference
  const sources = db.all<{ batchId: number | null; held: number }>(sql, goodsId, storehouseId)
  const changes: StockChange[] = []
  let left = difference.number
  for (const { batchId, held } of sources) {
    if (held > 0 && left >= 0) break
    const number = held < 0 ? -held : Math.max(left, -held)
    changes.push({ goodsId, storehouseId, batchId, number })
    left = add(left, -number)
  }
  return changes.length > 0 && left === 0 ? changes : [...changes, { ...difference, number: left }]
}

/**
 * Where as many serial numbers are chosen as were counted, they are the warehouse's. Where fewer are, nobody
 * has said which are missing: none leaves, and new ones join.
 */
export function countedSerialNos(
  db: Database,
  { goodsId, storehouseId, number }: StockEntry,
  chosen: string[] = [],
): StockChange[] {
  const free = readSerialNos(db, goodsId, storehouseId)
  const gone = free.filter((serialNo) => chosen.length >= number && !chosen.includes(serialNo))
  const found = chosen.filter((serialNo) => !isHeld(db, goodsId, serialNo))
  // Pieces without a number move the other way, so these change no stock.
  return [
    { goodsId, storehouseId, number: -gone.length, serialNos: gone },
    { goodsId, storehouseId, number: found.length, serialNos: found },
    { goodsId, storehouseId, number: gone.length - found.length },
  ].filter((change) => change.number !== 0)
}

/** Sets stock to the counted numbers, by one count document of the differences for each warehouse. */
export function bookCount(db: Database, counted: StockEntry[], actor: Actor): void {
  const differences = counted.flatMap((entry) => {
    const { goodsId, storehouseId, number } = entry
    const before = readStock(db, [goodsId], storehouseId)(goodsId)
    const difference = { goodsId, storehouseId, number: add(number, -before.number) }
    const changes = [...spreadOverBatches(db, difference), ...countedSerialNos(db, entry)]
    return changes.map((change) => ({ ...change, countedNumber: number }))
  })
  bookByStorehouse(db, 'count', differences, actor)
}

/**
 * Gives serial numbers to pieces in stock, or with `number` below 0 takes them away. As many pieces
 * without a number move the other way, so the stock stays as it is.
 */
export function bookSerialNos(db: Database, change: StockChange, actor: Actor): void {
  if (change.number === 0) return
  const unnumbered = { ...change, number: -change.number, serialNos: [] }
  bookByStorehouse(db, 'count', [change, unnumbered], actor)
}

/** The two ways through a warehouse's door. */
const DOORS = {
  storeOut: { direction: DIRECTION.out, pending: 'pendingOut', noun: '出库' },
  storeIn: { direction: DIRECTION.in, pending: 'pendingIn', noun: '入库' },
} as const

type Door = keyof typeof DOORS

/** The lines of a deferred order that still wait at that door, with what waits in main units. */
export function waitingLines(order: StoredDocument, door: Door = 'storeOut') {
  if (!order.isDeferred || order.state !== STATE.booked) return []
  // What comes from another warehouse waits only once it has left there.
  const dueOf = (line: StoredLine) =>
    order.lines.find(({ id }) => id === line.sourceLineId)?.outNumber ?? line.quantity
  return order.lines
    .filter((line) => line.direction === DOORS[door].direction)
    .map((line) => ({ ...line, waiting: add(dueOf(line), -line.outNumber, -line.inNumber) }))
    .filter((line) => line.waiting > 0)
}

function madeFrom({ id, clientId, supplierId, lines }: StoredDocument, door: Door) {
  const line = lines.find(({ direction }) => direction === DOORS[door].direction)
  return { sourceId: id, storehouseId: line?.lineStorehouseId, clientId, supplierId }
}

/** Called once an order is stored: raises the pending store-out and store-in that it lacks. */
export function raisePending(db: Database, orderId: number, actor: Actor): void {
  const order = readDocument(db, orderId)
  for (const door of ['storeOut', 'storeIn'] as const) {
    const kind = DOORS[door].pending
    if (waitingLines(order, door).length > 0 && documentsMadeFrom(db, orderId, kind).length === 0) {
      bookDocument(db, { kind, ...madeFrom(order, door) }, { ...actor, scope: undefined })
    }
  }
}

/** The serial numbers of an order's line that have not passed its door. A transfer's must have left. */
export function waitingSerialNos(db: Database, line: StoredLine): string[] {
  if (line.serialNos.length === 0) return []
  const sql = `
    SELECT serialNo FROM documentLines JOIN documentSerialNos ON lineId = documentLines.id
    CROSS JOIN documents ON documents.id = documentId
    WHERE sourceLineId = ? AND state = 2 AND +kind IN ('storeOut', 'storeIn')`
  const passedOf = (lineId: number) =>
    db.all<{ serialNo: string }>(sql, lineId).map(({ serialNo }) => serialNo)
  const passed = new Set(passedOf(line.id))
  const due = line.sourceLineId ? passedOf(line.sourceLineId) : line.serialNos
  return due.filter((serialNo) => !passed.has(serialNo))
}

/** The first of these goods of which its warehouse holds too few to let them leave. */
export function findShort(
  db: Database,
  lines: Pick<StoredLine, 'goodsId' | 'lineStorehouseId' | 'quantity'>[],
) {
  if (Number(readSetting(db, 'saleNegativeStore')) !== 2) return undefined
  const needed = new Map<string, number>()
  return lines.find(({ goodsId, lineStorehouseId, quantity }) => {
    const key = `${goodsId} ${lineStorehouseId}`
    const sum = add(needed.get(key) ?? 0, quantity)
    needed.set(key, sum)
    return sum > readStock(db, [goodsId], lineStorehouseId)(goodsId).number
  })
}

/** What the keeper adds: to the document, and to lines by the id of the order's line. */
interface Particulars {
  header?: Partial<NewDocument>
  details?: ReadonlyMap<number, Pick<NewLine, 'remark' | 'serialNos'>>
}

/** Hands over all that waits, or only the main units named by line id. Gives the document's id. */
const handOver =
  (door: Door) =>
  (
    db: Database,
    order: StoredDocument,
    actor: Actor,
    quantities?: ReadonlyMap<number, number>,
    { header, details }: Particulars = {},
  ) => {
    const lines = waitingLines(order, door)
      .map((line) => {
        const { id, goodsId, batchId, direction, lineStorehouseId, waiting } = line
        const unitQuantity = quantities ? Math.min(quantities.get(id) ?? 0, waiting) : waiting
        // A number that leaves is taken by its order already; one that comes can be sold once it is in.
        const { remark, serialNos = waitingSerialNos(db, line).slice(0, unitQuantity) } =
          details?.get(id) ?? {}
        const goods = { goodsId, batchId, direction, lineStorehouseId }
        return { ...goods, sourceLineId: id, unitQuantity, serialNos, remark }
      })
      .filter((line) => line.unitQuantity > 0)
    if (lines.length === 0) refuse(`该单据没有待${DOORS[door].noun}的商品`)
    const leaving = lines.map((line) => ({ ...line, quantity: line.unitQuantity }))
    const short = door === 'storeOut' && findShort(db, leaving)
    if (short) refuse(`【${findGoods(db, short.goodsId)?.name}】库存不足，不能出库`)

    // An editor that is open on the order does not know of this.
    const { carries } = KINDS[order.kind]
    changeHeader(db, order, {}, carries ? { ...actor, scope: undefined } : actor)
    recordOperation(db, order.ordersSn, door, actor)
    const id = bookDocument(db, { ...header, kind: door, ...madeFrom(order, door), lines }, actor)
    if (carries) raisePending(db, order.id, actor)
    return id
  }

export const storeOut = handOver('storeOut')
export const storeIn = handOver('storeIn')
