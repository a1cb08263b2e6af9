import dayjs from 'dayjs'
import type { Database } from '../frame/database'
import { refuse } from '../frame/replies'
import { multiply } from './amounts'
import { recordOperation } from './operations'
import {
  type Actor,
  type DocumentHeader,
  type DocumentKind,
  type DocumentRow,
  type NewDocument,
  type NewLine,
  NUMBER_PREFIX,
  STATE,
  type StoredDocument,
  type StoredLine,
} from './types'

const MAIN_STORE_ID = 1

function nextNumber(db: Database, kind: DocumentKind, time: number): string {
  const stem = NUMBER_PREFIX[kind] + dayjs(time).format('YYYYMMDD')
  db.run(
    'INSERT INTO documentNumbers VALUES (?, 1) ON CONFLICT DO UPDATE SET last = last + 1',
    stem,
  )
  const last = db.value<number>('SELECT last FROM documentNumbers WHERE stem = ?', stem)
  return stem + String(last).padStart(4, '0')
}

function headerOf(document: NewDocument, now: number) {
  return {
    kind: document.kind,
    state: document.state ?? STATE.booked,
    businessTime: document.businessTime ?? now,
    salerId: document.salerId ?? null,
    clientId: document.clientId || null,
    storehouseId: document.storehouseId ?? null,
    sourceId: document.sourceId ?? null,
    accountItemId: document.accountItemId ?? null,
    isDeferred: document.isDeferred ?? 0,
    totalAmount: document.totalAmount ?? 0,
    trueTotalAmount: document.trueTotalAmount ?? 0,
    otherCost: document.otherCost ?? 0,
    wipeZero: document.wipeZero ?? 0,
    discountAmount: document.discountAmount ?? 0,
    needAmount: document.needAmount ?? 0,
    promotionDiscount: document.promotionDiscount ?? null,
    promotionAmount: document.promotionAmount ?? 0,
    couponPromotionAmount: document.couponPromotionAmount ?? 0,
    promotionId: document.promotionId ?? null,
    pickUpTime: document.pickUpTime ?? null,
    scoreChange: document.scoreChange ?? 0,
    remark: document.remark ?? '',
  } satisfies DocumentHeader
}

function storeOf(db: Database, { storehouseId, clientId }: NewDocument): number {
  return (
    db.value<number>('SELECT storeId FROM storehouses WHERE id = ?', storehouseId) ??
    db.value<number>('SELECT storeId FROM clients WHERE id = ?', clientId) ??
    MAIN_STORE_ID
  )
}

const mainUnitOf = (db: Database, goodsId: number) =>
  db.value<number>('SELECT unitId FROM goodsUnits WHERE goodsId = ? AND main = 1', goodsId)

function insertLine(db: Database, documentId: number, line: NewLine, showOrder: number): void {
  const { id, goodsId, unitQuantity, direction, rate = 1, batchId, sourceLineId } = line
  const lineId = db.insert('documentLines', {
    id,
    documentId,
    showOrder,
    goodsId,
    unitId: line.unitId ?? mainUnitOf(db, goodsId),
    rate,
    unitQuantity,
    quantity: multiply(unitQuantity, rate),
    direction,
    price: line.price ?? 0,
    discount: line.discount ?? 100,
    truePrice: line.truePrice ?? 0,
    trueAmount: line.trueAmount ?? 0,
    isGift: line.isGift ?? 0,
    batchId,
    sourceLineId,
    remark: line.remark ?? '',
  })
  for (const serialNo of line.serialNos ?? []) db.insert('documentSerialNos', { lineId, serialNo })
}

function insertParts(db: Database, documentId: number, document: NewDocument): void {
  document.lines?.forEach((line, index) => insertLine(db, documentId, line, index))
  document.payments?.forEach(({ accountId, amount, payType = 'cash' }, position) => {
    db.insert('documentPayments', { documentId, position, accountId, amount, payType })
  })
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
      'SELECT accountId, amount, payType FROM documentPayments WHERE documentId = ? ORDER BY position',
      row.id,
    ),
    settlements: db.all(
      'SELECT orderId, amount FROM documentSettlements WHERE documentId = ? ORDER BY rowid',
      row.id,
    ),
  }
}

/** The documents of a kind that were made from this one and are not revoked. */
export function documentsMadeFrom(db: Database, sourceId: number, kind: DocumentKind) {
  const sql = 'SELECT * FROM documentAmounts WHERE sourceId = ? AND +kind = ? AND state != 9'
  return db.all<DocumentRow>(sql, sourceId, kind)
}

/** Stores a new document under a new number, and gives its id. */
export function bookDocument(db: Database, document: NewDocument, actor: Actor): number {
  const now = actor.time ?? Date.now()
  const header = headerOf(document, now)
  const ordersSn = nextNumber(db, document.kind, now)
  const id = db.insert('documents', {
    ...header,
    ordersSn,
    storeId: storeOf(db, document),
    handlerId: actor.id,
    createTime: now,
    updateTime: now,
  })
  insertParts(db, id, document)
  recordOperation(db, ordersSn, header.state === STATE.draft ? 'draft' : 'book', actor)
  return id
}

/** Changes fields of the header and raises the lock version. The keys never come from a request. */
export function changeHeader(
  db: Database,
  stored: DocumentRow,
  changes: Partial<DocumentHeader & Pick<DocumentRow, 'storeId'>>,
  actor: Actor,
): void {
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
  const header = headerOf(document, stored.businessTime)
  changeHeader(db, stored, { ...header, storeId: storeOf(db, document) }, actor)
  for (const table of ['documentLines', 'documentPayments', 'documentSettlements']) {
    db.run(`DELETE FROM ${table} WHERE documentId = ?`, stored.id)
  }
  insertParts(db, stored.id, document)
  const ofDraft = header.state === STATE.draft ? 'draft' : 'book'
  recordOperation(db, stored.ordersSn, stored.state === STATE.draft ? ofDraft : 'change', actor)
}

/**
 * Takes a document out of the books with its store-outs, and with that its stock, debt, money,
 * points and coupon. Receipts that settled it stay, as money that the client has in hand.
 */
export function revokeDocument(db: Database, stored: DocumentRow, actor: Actor): void {
  if (stored.state === STATE.revoked) refuse('单据已撤销，不能重复撤销')
  if (stored.state === STATE.draft) refuse('草稿单不能撤销')
  for (const kind of ['pendingOut', 'storeOut'] as const) {
    for (const made of documentsMadeFrom(db, stored.id, kind)) revokeDocument(db, made, actor)
  }
  changeHeader(db, stored, { state: STATE.revoked }, actor)
  recordOperation(db, stored.ordersSn, 'revoke', actor)
}

export function deleteDraft(db: Database, stored: DocumentRow, actor: Actor): void {
  if (stored.state !== STATE.draft) refuse('只有草稿单可以删除')
  db.run('DELETE FROM documents WHERE id = ?', stored.id)
  recordOperation(db, stored.ordersSn, 'delete', actor)
}
