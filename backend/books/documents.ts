import type { Call } from '../frame/area'
import { BALANCE_ACCOUNT, ONLINE_ACCOUNT } from '@/domain/documents/rules/payWays'
import { rowOf } from '../frame/columns'
import { type Database, IN_LIST } from '../frame/database'
import { wallClock } from '../frame/days'
import { refuse } from '../frame/replies'
import { add, divide, moneyPlacesOf, multiply } from './amounts'
import { goodsIn, purchasePriceOf, updateCosts } from './cost'
import { KINDS, kindsWhere } from './kinds'
import { recordOperation } from './operations'
import { checkMayBook, checkMayChange, checkMayView } from './scope'
import {
  type Actor,
  DIRECTION,
  type DocumentHeader,
  type DocumentKind,
  type DocumentRow,
  HEADER_COLUMNS,
  LINE_COLUMNS,
  type NewDocument,
  type NewLine,
  type Payment,
  type Settlement,
  STATE,
  type StoredDocument,
  type StoredLine,
} from './types'

const MAIN_STORE_ID = 1

/** Counts on from the last number of this stem. None is given twice, even if nobody used it. */
export function countOn(db: Database, stem: string): number {
  db.run(
    'INSERT INTO documentNumbers VALUES (?, 1) ON CONFLICT DO UPDATE SET last = last + 1',
    stem,
  )
  return db.value<number>('SELECT last FROM documentNumbers WHERE stem = ?', stem) ?? 1
}

function nextNumber(db: Database, kind: DocumentKind, time: number): string {
  const stem = KINDS[kind].prefix + wallClock(time).format('YYYYMMDD')
  return stem + String(countOn(db, stem)).padStart(4, '0')
}

const headerOf = (document: NewDocument, now: number): DocumentHeader => ({
  ...rowOf(HEADER_COLUMNS, document),
  kind: document.kind,
  state: document.state ?? STATE.booked,
  businessTime: document.businessTime ?? now,
  // 0 stands for nobody on file.
  clientId: document.clientId || null,
  supplierId: document.supplierId || null,
})

function storeOf(
  db: Database,
  { storehouseId, clientId, payments }: NewDocument,
  actor: Actor,
): number {
  return (
    db.value<number>('SELECT storeId FROM storehouses WHERE id = ?', storehouseId) ??
    actor.scope?.edit ??
    db.value<number>('SELECT storeId FROM clients WHERE id = ?', clientId) ??
    db.value<number>(
      'SELECT storeId FROM accounts WHERE id = ? AND storeId',
      payments?.[0]?.accountId,
    ) ??
    MAIN_STORE_ID
  )
}

const mainUnitOf = (db: Database, goodsId: number) =>
  db.value<number>('SELECT unitId FROM goodsUnits WHERE goodsId = ? AND main = 1', goodsId)

function insertLine(db: Database, documentId: number, line: NewLine, showOrder: number): void {
  const row = rowOf(LINE_COLUMNS, line)
  const guessedCost = line.guessedCost ?? purchasePriceOf(db, line.goodsId)
  const lineId = db.insert('documentLines', {
    ...row,
    id: line.id,
    documentId,
    showOrder,
    unitId: line.unitId ?? mainUnitOf(db, line.goodsId),
    quantity: multiply(row.unitQuantity, row.rate),
    costPrice: guessedCost,
    guessedCost,
  })
  for (const serialNo of line.serialNos ?? []) db.insert('documentSerialNos', { lineId, serialNo })
}

/** The books and the till know these accounts by their names alone. */
export const BUILT_IN_ACCOUNTS: readonly string[] = [BALANCE_ACCOUNT, ONLINE_ACCOUNT]

/** The account through which clients pay with what they have in hand. It holds no money. */
export const balanceAccountId = (db: Database) =>
  db.value<number>('SELECT id FROM accounts WHERE name = ?', BALANCE_ACCOUNT)

export function insertPayment(
  db: Database,
  documentId: number,
  { kind, clientId }: Pick<NewDocument, 'kind' | 'clientId'>,
  { accountId, amount, payType = 'cash', tradeSn }: Payment,
  position: number,
): void {
  // Paying from her balance uses up what the client has in hand.
  const movesMoney = accountId !== balanceAccountId(db)
  if (!movesMoney && amount && !(clientId && KINDS[kind].isOrder)) {
    refuse('只有客户的单据可以使用余额支付')
  }
  const payment = { accountId, amount, payType, tradeSn, movesMoney }
  db.insert('documentPayments', { documentId, position, ...payment })
}

function insertParts(db: Database, documentId: number, document: NewDocument): void {
  document.lines?.forEach((line, index) => {
    const lineStorehouseId =
      line.lineStorehouseId ?? document.storehouseId ?? refuse('请选择仓库！')
    insertLine(db, documentId, { ...line, lineStorehouseId }, index)
  })
  document.payments?.forEach((payment, position) =>
    insertPayment(db, documentId, document, payment, position),
  )
  for (const { orderId, amount } of document.settlements ?? []) {
    db.insert('documentSettlements', { documentId, orderId, amount })
  }
}

function readLines(db: Database, documentId: number): StoredLine[] {
  const sql = `
    SELECT *, (SELECT json_group_array(serialNo) FROM documentSerialNos WHERE lineId = id) AS serialNos
    FROM orderLines WHERE documentId = ? ORDER BY showOrder`
  return db
    .all<Omit<StoredLine, 'serialNos'> & { serialNos: string }>(sql, documentId)
    .map((line) => ({ ...line, serialNos: JSON.parse(line.serialNos) }))
}

/** The header and its amounts, by id or by number. */
export function findDocument(db: Database, key: number | string): DocumentRow | undefined {
  const column = typeof key === 'number' ? 'id' : 'ordersSn'
  return db.get<DocumentRow>(`SELECT * FROM documentAmounts WHERE ${column} = ?`, key)
}

/** What these orders still ask for, by their ids. A client's are worked out together, so she is read once. */
export function askedFor(
  db: Database,
  orders: readonly Pick<DocumentRow, 'clientId' | 'receiptRemain'>[],
): (id: number) => number {
  const open = orders.filter(({ receiptRemain }) => receiptRemain !== 0)
  const clients = new Set(open.map(({ clientId }) => clientId))
  const sql = 'SELECT id, asked FROM openOrders WHERE clientId = ? AND asked != 0'
  const asked = [...clients].flatMap((id) => db.all<{ id: number; asked: number }>(sql, id))
  const byId = new Map(asked.map(({ id, asked }) => [id, asked]))
  return (id) => byId.get(id) ?? 0
}

/** The whole document, by id or by number. Refuses when there is none, or one of another kind. */
export function readDocument(
  db: Database,
  key: number | string,
  ...kinds: DocumentKind[]
): StoredDocument {
  const row = findDocument(db, key)
  if (!row || (kinds.length > 0 && !kinds.includes(row.kind))) refuse('单据不存在或已被删除')
  return {
    ...row,
    lines: readLines(db, row.id),
    payments: db.all(
      'SELECT accountId, amount, payType, tradeSn FROM documentPayments WHERE documentId = ? ORDER BY position',
      row.id,
    ),
    settlements: db.all(
      'SELECT orderId, amount FROM documentSettlements WHERE documentId = ? ORDER BY rowid',
      row.id,
    ),
  }
}

/** As `readDocument`, for one that a user asks for: it must be within her scope. */
export function readAsked(
  { db, user }: Pick<Call, 'db' | 'user'>,
  key: number | string,
  ...kinds: DocumentKind[]
): StoredDocument {
  const document = readDocument(db, key, ...kinds)
  checkMayView(user.scope, document)
  return document
}

/** The documents of a kind that were made from this one and are not revoked. */
export function documentsMadeFrom(db: Database, sourceId: number, kind: DocumentKind) {
  const sql = 'SELECT * FROM documentAmounts WHERE sourceId = ? AND +kind = ? AND state != 9'
  return db.all<DocumentRow>(sql, sourceId, kind)
}

/** The completed returns of a sale. A draft binds nobody. */
export const returnsOf = (db: Database, saleId: number) =>
  documentsMadeFrom(db, saleId, 'saleReturn').filter(({ state }) => state === STATE.booked)

type MovedLine = Pick<
  StoredLine,
  'goodsId' | 'direction' | 'quantity' | 'unitQuantity' | 'trueAmount'
>

/** What comes back with a return's lines. Goods that are swapped for the same goods stay sold. */
export function comingBack<Line extends MovedLine>(lines: readonly Line[]): Line[] {
  const swapped = new Map<number, number>()
  for (const { goodsId, direction, quantity } of lines) {
    if (direction === DIRECTION.out) {
      swapped.set(goodsId, add(swapped.get(goodsId) ?? 0, quantity))
    }
  }
  return lines.flatMap((line) => {
    if (line.direction === DIRECTION.out) return []
    const stays = Math.min(swapped.get(line.goodsId) ?? 0, line.quantity)
    if (stays === 0) return [line]
    swapped.set(line.goodsId, add(swapped.get(line.goodsId) ?? 0, -stays))
    const quantity = add(line.quantity, -stays)
    const partOf = (amount: number) => divide(multiply(amount, quantity), line.quantity)
    const [unitQuantity, trueAmount] = [partOf(line.unitQuantity), partOf(line.trueAmount)]
    return quantity === 0 ? [] : [{ ...line, quantity, unitQuantity, trueAmount }]
  })
}

/** What has come back with them. */
export const returnedLines = (db: Database, saleId: number) =>
  returnsOf(db, saleId).flatMap(({ id }) => comingBack(readLines(db, id)))

/** Stores a new document under a new number, and gives its id. */
export function bookDocument(db: Database, document: NewDocument, actor: Actor): number {
  checkMayBook(db, actor, document)
  const now = actor.time ?? Date.now()
  const header = headerOf(document, now)
  const ordersSn = nextNumber(db, document.kind, now)
  const id = db.insert('documents', {
    ...header,
    ordersSn,
    storeId: storeOf(db, document, actor),
    handlerId: actor.id,
    createTime: now,
    updateTime: now,
  })
  insertParts(db, id, document)
  recordOperation(db, ordersSn, header.state === STATE.draft ? 'draft' : 'book', actor)
  updateCosts(db, id)
  return id
}

/** Changes fields of the header and raises the lock version. The keys never come from a request. */
export function changeHeader(
  db: Database,
  stored: DocumentRow,
  changes: Partial<DocumentHeader & Pick<DocumentRow, 'storeId'>>,
  actor: Actor,
): void {
  checkMayChange(actor, stored)
  db.update('documents', stored.id, {
    ...changes,
    optimisticLockVersion: stored.optimisticLockVersion + 1,
    updateTime: actor.time ?? Date.now(),
  })
}

/** Gives a document a whole new content under its number. The caller checks the lock version. */
export function replaceDocument(
  db: Database,
  stored: DocumentRow,
  document: NewDocument,
  actor: Actor,
): void {
  if (stored.state === STATE.revoked) refuse('单据已撤销，不能修改')
  checkMayBook(db, actor, document, stored)
  const header = headerOf(document, stored.businessTime)
  // A line that a correction keeps also keeps its guess and its mark.
  const guessSql = 'SELECT guessedCost FROM documentLines WHERE id = ? AND goodsId = ?'
  const lines = document.lines?.map((line) => ({
    guessedCost: db.value<number>(guessSql, line.id, line.goodsId),
    ...line,
  }))
  const clearedSql = `
    SELECT json_group_array(lineId) FROM clearedLastPrices JOIN documentLines ON id = lineId
    WHERE documentId = ?`
  const cleared = db.value<string>(clearedSql, stored.id)
  const goodsBefore = goodsIn(db, stored.id)
  for (const table of ['documentLines', 'documentPayments', 'documentSettlements']) {
    db.run(`DELETE FROM ${table} WHERE documentId = ?`, stored.id)
  }
  changeHeader(db, stored, { ...header, storeId: storeOf(db, document, actor) }, actor)
  insertParts(db, stored.id, { ...document, lines })
  const keepCleared = `INSERT INTO clearedLastPrices SELECT id FROM documentLines WHERE id ${IN_LIST}`
  db.run(keepCleared, cleared)
  const ofDraft = header.state === STATE.draft ? 'draft' : 'book'
  recordOperation(db, stored.ordersSn, stored.state === STATE.draft ? ofDraft : 'change', actor)
  updateCosts(db, stored.id, goodsBefore)
}

/** A discount was given on orders, not in cash: an order's share of it lapses with the order. */
function withdrawDiscounts(db: Database, order: DocumentRow, actor: Actor): void {
  const sql = `
    SELECT receipt.*, own.amount AS share, (
      SELECT total(amount) FROM documentSettlements CROSS JOIN documents ON documents.id = orderId
      WHERE documentId = receipt.id AND state = 2 AND amount * own.amount > 0) AS shares
    FROM documentSettlements AS own CROSS JOIN documentAmounts AS receipt ON receipt.id = own.documentId
    WHERE own.orderId = ? AND receipt.state = 2 AND receipt.needAmount * own.amount < 0`
  for (const receipt of db.all<DocumentRow & { share: number; shares: number }>(sql, order.id)) {
    const weighted = multiply(receipt.discountAmount, receipt.share, 12)
    const lapsed = divide(weighted, receipt.shares, moneyPlacesOf(db))
    const discountAmount = add(receipt.discountAmount, -lapsed)
    const needAmount = Math.sign(receipt.needAmount) * discountAmount
    changeHeader(db, receipt, { discountAmount, needAmount }, actor)
    recordOperation(db, receipt.ordersSn, 'change', actor)
  }
}

/**
 * A sale and a return can settle each other in one receipt. Without the one, what it paid of the other is
 * open again, the newest order first.
 */
function reopenSettledBy(db: Database, revoked: DocumentRow, actor: Actor): void {
  const receiptsSql = `
    SELECT receipt.*, amount AS share FROM documentSettlements
    CROSS JOIN documentAmounts AS receipt ON receipt.id = documentId
    WHERE orderId = ? AND receipt.state = 2`
  const othersSql = `
    SELECT orderId, amount FROM documentSettlements JOIN documents ON documents.id = orderId
    WHERE documentId = ? AND state = 2 ORDER BY businessTime DESC, orderId DESC`
  const shareSql = 'UPDATE documentSettlements SET amount = ? WHERE documentId = ? AND orderId = ?'
  for (const { share, ...receipt } of db.all<DocumentRow & { share: number }>(
    receiptsSql,
    revoked.id,
  )) {
    const way = -Math.sign(share)
    const others = db.all<Settlement>(othersSql, receipt.id)
    const settled = way * add(...others.map(({ amount }) => amount))
    const paid = Math.max(way * add(receipt.realAmount, -receipt.needAmount), 0)
    let unpaid = Math.min(add(settled, -paid), Math.abs(share))
    if (unpaid <= 0) continue
    for (const { orderId, amount } of others) {
      const reopened = Math.max(Math.min(way * amount, unpaid), 0)
      unpaid = add(unpaid, -reopened)
      db.run(shareSql, add(amount, -way * reopened), receipt.id, orderId)
    }
    db.run('DELETE FROM documentSettlements WHERE documentId = ? AND amount = 0', receipt.id)
    changeHeader(db, receipt, {}, actor)
    recordOperation(db, receipt.ordersSn, 'change', actor)
  }
}

/**
 * Takes a document out of the books with those that follow it, and with that its stock, cost, debt,
 * money, points and coupon. Money that settled it stays, as a balance in the payer's favour.
 */
export function revokeDocument(db: Database, stored: DocumentRow, actor: Actor): void {
  if (stored.state === STATE.revoked) refuse('单据已撤销，不能重复撤销')
  if (stored.state === STATE.draft) refuse('草稿单不能撤销')
  for (const kind of kindsWhere(({ follows }) => follows?.includes(stored.kind))) {
    for (const made of documentsMadeFrom(db, stored.id, kind)) revokeDocument(db, made, actor)
  }
  withdrawDiscounts(db, stored, actor)
  changeHeader(db, stored, { state: STATE.revoked }, actor)
  recordOperation(db, stored.ordersSn, 'revoke', actor)
  updateCosts(db, stored.id)
  reopenSettledBy(db, stored, actor)
}

export function deleteDraft(db: Database, stored: DocumentRow, actor: Actor): void {
  if (stored.state !== STATE.draft) refuse('只有草稿单可以删除')
  checkMayChange(actor, stored)
  db.run('DELETE FROM documents WHERE id = ?', stored.id)
  recordOperation(db, stored.ordersSn, 'delete', actor)
}
