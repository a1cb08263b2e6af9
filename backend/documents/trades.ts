import { isPayCode } from '@/foundation/core/codes/barcodes'
import type { PosResult, Trade, TradeStatus } from '@/domain/documents/online/types'
import { updateCosts } from '../books/cost'
import { changeHeader, findDocument, readDocument } from '../books/documents'
import { lastOperator, recordOperation } from '../books/operations'
import { findShort, raisePending, storeOut, waitingLines } from '../books/stock'
import { type Payment, STATE, type StoredDocument } from '../books/types'
import { type Call, rooms } from '../frame/area'
import type { Database } from '../frame/database'
import { wallClock } from '../frame/days'
import { ok, refuse } from '../frame/replies'

/** A pay code has no column: it decides how the simulated client behaves, and is forgotten. */
export const tradesSchema = `
  CREATE TABLE trades (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    tradeSn TEXT NOT NULL UNIQUE,
    businessSn TEXT NOT NULL,
    payType TEXT NOT NULL,
    amount REAL NOT NULL,
    tradeStatus TEXT NOT NULL DEFAULT 'wait',
    errorMsg TEXT,
    thirdTradeSn TEXT,
    refundStatus TEXT,
    -- How often it is still asked for before the client pays. Null: she does not by herself.
    pollsLeft INTEGER,
    createTime INTEGER NOT NULL,
    updateTime INTEGER NOT NULL
  );
  CREATE INDEX tradesByDocument ON trades (businessSn);

  -- Drafts whose goods leave the warehouse as soon as they are paid.
  CREATE TABLE storeOutsOnPayment (
    documentId INTEGER PRIMARY KEY REFERENCES documents ON DELETE CASCADE
  );
`

export interface TradeRow extends Required<Trade> {
  id: number
  pollsLeft: number | null
  createTime: number
}

/** Any other code of a pay code's form is paid at once. */
export const PAY_CODES = {
  paid: '134500000000000001',
  paidAfterWaiting: '284500000000000002',
  closed: '134500000000000003',
  waitsForEver: '284500000000000004',
}

const POLLS_BEFORE_PAYING = 2
const TAKEN_ALREADY = 1500

/** Until a payment is collected its `payType` is the way itself, and afterwards the trade's. */
export function wayOf({ payType = 'cash' }: Pick<Payment, 'payType'>) {
  return payType === 'cash' || payType === 'pos' ? payType : 'barpay'
}

export const awaitsMoney = (payment: Payment) => wayOf(payment) !== 'cash' && !payment.tradeSn

export const readTrade = (db: Database, tradeSn: string): TradeRow =>
  db.get<TradeRow>('SELECT * FROM trades WHERE tradeSn = ?', tradeSn) ?? refuse('交易不存在')

/** Newest first. */
export const tradesOf = (db: Database, businessSn: string) =>
  db.all<TradeRow>('SELECT * FROM trades WHERE businessSn = ? ORDER BY id DESC', businessSn)

export function tradeReply({ id, pollsLeft, createTime, ...trade }: TradeRow): Trade {
  return trade
}

function setStatus(db: Database, { id }: TradeRow, tradeStatus: TradeStatus, errorMsg?: string) {
  db.update('trades', id, { tradeStatus, errorMsg: errorMsg ?? null, updateTime: Date.now() })
}

export const closeTrade = (db: Database, trade: TradeRow, reason: string) =>
  setStatus(db, trade, 'close', reason)

/** Before a document is changed, deleted or charged anew: no earlier trade can be paid after this. */
export function closeWaitingTrades(db: Database, businessSn: string): void {
  for (const trade of tradesOf(db, businessSn)) {
    if (trade.tradeStatus === 'wait') closeTrade(db, trade, '交易已关闭')
  }
}

declare module '../frame/area' {
  interface Area {
    /** When the goods of a draft leave because its last payment has come. */
    onPaidGoodsLeave?(db: Database, ordersSn: string): unknown
  }
}

function bookPaidDraft(db: Database, draft: StoredDocument): void {
  const actor = { id: lastOperator(db, draft.ordersSn) ?? draft.handlerId }
  changeHeader(db, draft, { state: STATE.booked }, actor)
  recordOperation(db, draft.ordersSn, 'book', actor)
  updateCosts(db, draft.id)
  raisePending(db, draft.id, actor)
  const booked = readDocument(db, draft.id)
  const waiting = waitingLines(booked)
  // The money has come: goods that were sold to others meanwhile wait, and refuse no payment.
  const storesOut =
    db.run('DELETE FROM storeOutsOnPayment WHERE documentId = ?', draft.id) > 0 &&
    !findShort(db, waiting)
  if (storesOut && waiting.length > 0) storeOut(db, booked, actor)
  if (storesOut || !booked.isDeferred) {
    rooms.forEach((room) => room.onPaidGoodsLeave?.(db, booked.ordersSn))
  }
}

/**
 * The money has come. It fills the payment that waits for it, and the last one books the document.
 * Money that no payment waits for any more stays a paid trade, to be refunded.
 */
export function payTrade(db: Database, trade: TradeRow): void {
  setStatus(db, trade, 'success')
  if (findDocument(db, trade.businessSn)?.state !== STATE.draft) return
  const draft = readDocument(db, trade.businessSn)
  const position = draft.payments.findIndex(
    (payment) =>
      awaitsMoney(payment) && wayOf(payment) === wayOf(trade) && payment.amount === trade.amount,
  )
  if (position < 0) return
  const sql = `UPDATE documentPayments SET payType = ?, tradeSn = ? WHERE documentId = ? AND position = ?`
  db.run(sql, trade.payType, trade.tradeSn, draft.id, position)
  if (draft.payments.filter(awaitsMoney).length === 1) bookPaidDraft(db, draft)
}

/** Starts the trade for one payment of a draft. Without a code it waits for a terminal's result. */
export function startTrade(
  db: Database,
  document: StoredDocument,
  position: number,
  payCode: string,
): TradeRow {
  const payment = document.payments[position] ?? refuse('收款记录不存在')
  if (payment.tradeSn) refuse('该笔款项已支付，请勿重复收款')
  if (document.state !== STATE.draft || !awaitsMoney(payment)) refuse('该笔款项不需要在线收款')
  const isCard = wayOf(payment) === 'pos'
  const isByCode = !isCard && payCode !== ''
  if (isByCode && !isPayCode(payCode)) refuse('付款码无效，请扫描客户的付款码')
  closeWaitingTrades(db, document.ordersSn)

  const now = Date.now()
  const count = db.value<number>('SELECT count(*) + 1 FROM trades')
  const tradeSn = `T${wallClock(now).format('YYYYMMDD')}${String(count).padStart(6, '0')}`
  const scanType = /^[23]/.test(payCode) ? 'alipayBarPay' : 'wxpayScanPay'
  db.insert('trades', {
    tradeSn,
    businessSn: document.ordersSn,
    amount: payment.amount,
    createTime: now,
    updateTime: now,
    payType: isCard ? 'pos' : scanType,
    pollsLeft: payCode === PAY_CODES.paidAfterWaiting ? POLLS_BEFORE_PAYING : null,
  })

  const waits = [PAY_CODES.paidAfterWaiting, PAY_CODES.waitsForEver].includes(payCode)
  if (payCode === PAY_CODES.closed) closeTrade(db, readTrade(db, tradeSn), '余额不足')
  else if (isByCode && !waits) payTrade(db, readTrade(db, tradeSn))
  return readTrade(db, tradeSn)
}

/** The trade as it stands after the payment provider has been asked once more. */
export function pollTrade(db: Database, tradeSn: string): TradeRow {
  const trade = readTrade(db, tradeSn)
  if (trade.tradeStatus !== 'wait' || trade.pollsLeft === null) return trade
  if (trade.pollsLeft > 0) db.update('trades', trade.id, { pollsLeft: trade.pollsLeft - 1 })
  else payTrade(db, trade)
  return readTrade(db, tradeSn)
}

/** A card that the terminal has charged counts, even if its trade was closed here meanwhile. */
export function takePosResult({ db, input }: Call) {
  const { tradeSn, thridTradeSn, resultCode, resultMessage } = input.jsonWith<PosResult>(
    { tradeSn: 'text', thridTradeSn: 'text', resultCode: 'number', resultMessage: 'text' },
    'tradeSn',
    'resultCode',
  )
  const trade = readTrade(db, tradeSn)
  if (trade.tradeStatus === 'success') {
    refuse('该交易已处理', { statusCode: TAKEN_ALREADY, status: 409 })
  }
  db.update('trades', trade.id, { thirdTradeSn: thridTradeSn || null })
  if (resultCode === 0) payTrade(db, trade)
  else closeTrade(db, trade, resultMessage || '交易已关闭')
  return ok()
}

/**
 * Hands what has been collected on to the payments of a new save, which must still hold it. No
 * trade of the document waits after this, and a completed document takes no new one.
 */
export function withCollected(db: Database, sent: Payment[], stored?: StoredDocument): Payment[] {
  if (!stored) return sent
  closeWaitingTrades(db, stored.ordersSn)
  const collected = stored.payments.filter((payment) => payment.tradeSn)
  const payments = sent.map(
    (payment) =>
      collected.find(
        (paid) =>
          wayOf(paid) === wayOf(payment) &&
          paid.amount === payment.amount &&
          paid.accountId === payment.accountId,
      ) ?? payment,
  )
  if (collected.some((paid) => !payments.includes(paid))) refuse('已收款不能修改')
  if (stored.state !== STATE.draft && payments.some(awaitsMoney)) refuse('改单不支持在线收款')
  return payments
}
