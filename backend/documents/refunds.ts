/*
 * Gives back the money of paid trades and takes it out of the books. A refund has two steps:
 * `openRefund` checks that it may be made and writes its record, then `closeRefund` stores the
 * result and, on success, changes the books. Trades that were not paid by card at a terminal take
 * both steps in one request. For a card, the record is opened first and the terminal's notice
 * closes it later.
 */
import type { PosRefundResult, RefundStatus } from '@/domain/documents/online/types'
import {
  bookDocument,
  findDocument,
  readDocument,
  returnsOf,
  revokeDocument,
} from '../books/documents'
import { checkMayChange } from '../books/scope'
import { STATE } from '../books/types'
import { type Call, endpoint, requireRight, rooms } from '../frame/area'
import type { Database } from '../frame/database'
import { ok, refuse } from '../frame/replies'
import { checkSerialNosSound } from './orderLines'
import { readTrade, type TradeRow } from './trades'

export const refundsSchema = `
  CREATE TABLE tradeRefunds (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    refundSn TEXT NOT NULL UNIQUE,
    tradeSn TEXT NOT NULL REFERENCES trades (tradeSn),
    refundStatus TEXT NOT NULL DEFAULT 'refund_pending',
    errorMessage TEXT NOT NULL DEFAULT '',
    thirdTradeSn TEXT NOT NULL DEFAULT '',
    handlerId INTEGER NOT NULL REFERENCES staff,
    createTime INTEGER NOT NULL
  );
`

/** A room above whose orders are no documents, but are paid by trades as well. */
export interface TradeKeeper {
  /**
   * The first room that answers true is asked for both calls below, so two rooms should not claim
   * the same trade.
   */
  keeps(db: Database, trade: TradeRow): boolean
  /** Refuses a user who may not give its money back. */
  checkRefund(call: Call, trade: TradeRow): void
  /**
   * Called only after a successful refund, when the trade is already marked and the books are
   * done.
   */
  onRefunded(call: Call, trade: TradeRow): void
}

declare module '../frame/area' {
  interface Area {
    tradeKeeper?: TradeKeeper
  }
}

const keeperOf = (db: Database, trade: TradeRow) =>
  rooms.find(({ tradeKeeper }) => tradeKeeper?.keeps(db, trade))?.tradeKeeper

/**
 * The check allows one day more than this: a trade that is 30 days and 12 hours old still passes,
 * one older than 31 days does not.
 */
const REFUND_DAYS = 30
const DAY = 24 * 60 * 60 * 1000

/** Writes the record of a refund that may be made, and gives its number. */
function openRefund(call: Call, trade: TradeRow): string {
  const { db, user } = call
  // All checks come before the insert, so a refused refund leaves no record. A failed refund
  // leaves the trade at `refund_error`, which passes here, so it can be tried again.
  if (trade.tradeStatus !== 'success') refuse('该交易未支付成功，无法退款')
  if (trade.refundStatus === 'refund_success') refuse('该交易已退款，请勿重复退款')
  if (Date.now() - trade.createTime > (REFUND_DAYS + 1) * DAY) refuse('已超过在线退款时间（30天）')
  keeperOf(db, trade)?.checkRefund(call, trade)
  const document = findDocument(db, trade.businessSn)
  if (document) checkMayChange(user, document)
  if (document?.state === STATE.draft) refuse('单据尚未完成，无法退款')
  if (document?.kind === 'quickReceipt') requireRight(user, 'clientFinanceManEdit')
  // A successful refund revokes the sale, so whatever stands against that must be found now,
  // before any money goes back: returns that still hang on it, and serial numbers that have moved
  // on.
  if (document?.kind === 'sale') {
    requireRight(user, 'wholesaleOrderDelete')
    const returns = returnsOf(db, document.id).map((one) => one.ordersSn)
    if (returns.length > 0) refuse(`请先撤销关联的退货单：${returns.join('、')}`)
    checkSerialNosSound(db, readDocument(db, document.id))
  }
  const { tradeSn } = trade
  // Counts every earlier attempt, failed ones too: the first refund of trade X is RX-1, the next
  // RX-2. `refundSn` must be unique.
  const count = db.value<number>('SELECT count(*) + 1 FROM tradeRefunds WHERE tradeSn = ?', tradeSn)
  const refundSn = `R${tradeSn}-${count}`
  db.insert('tradeRefunds', { refundSn, tradeSn, handlerId: user.id, createTime: Date.now() })
  return refundSn
}

/** A refunded order is revoked. A quick receipt stays, with a document that takes its money out. */
function takeOutOfBooks({ db, user }: Call, { businessSn, tradeSn }: TradeRow): void {
  // A trade whose document is missing or not booked has nothing to take out; only the trade itself
  // is marked.
  if (findDocument(db, businessSn)?.state !== STATE.booked) return
  const document = readDocument(db, businessSn)
  const payment = document.payments.find((one) => one.tradeSn === tradeSn)
  // Money that came when no payment waited for it was never entered in the document, so the
  // document stays as it is.
  if (!payment) return
  if (document.kind !== 'quickReceipt') return revokeDocument(db, document, user)
  const { id: sourceId, accountItemId, clientId } = document
  // The new document mirrors the receipt: 100 received is booked as -100, with the same account
  // and way of paying.
  const payments = [{ ...payment, amount: -payment.amount }]
  const refund = { sourceId, accountItemId, clientId, payments, needAmount: -document.needAmount }
  bookDocument(db, { kind: 'quickRefund', ...refund }, user)
}

function closeRefund(call: Call, trade: TradeRow, refundSn: string, refundStatus: RefundStatus) {
  const sql = 'UPDATE tradeRefunds SET refundStatus = ? WHERE refundSn = ?'
  call.db.run(sql, refundStatus, refundSn)
  call.db.update('trades', trade.id, { refundStatus, updateTime: Date.now() })
  if (refundStatus !== 'refund_success') return
  takeOutOfBooks(call, trade)
  keeperOf(call.db, trade)?.onRefunded(call, trade)
}

/**
 * Both numbers must belong to the same record. If no row matches, the notice is refused before the
 * trade is touched.
 */
function noteTerminal(db: Database, result: PosRefundResult): void {
  const { errorMessage, thirdTradeSn, refundSn, tradeSn } = result
  const sql = `UPDATE tradeRefunds SET errorMessage = ?, thirdTradeSn = ? WHERE refundSn = ? AND tradeSn = ?`
  if (!db.run(sql, errorMessage ?? '', thirdTradeSn ?? '', refundSn, tradeSn)) {
    refuse('退款记录不存在')
  }
}

export const refundEndpoints = [
  endpoint('/admin/inner/pay/refundTrade.ac', (call) => {
    const trade = readTrade(call.db, call.input.text('tradeSn'))
    // Such a refund goes through the two endpoints below.
    if (trade.payType === 'pos') refuse('POS刷卡的款项需要在POS机上退款')
    closeRefund(call, trade, openRefund(call, trade), 'refund_success')
    return ok()
  }),

  endpoint('/admin/inner/pay/addRefundRecord.ac', (call) =>
    ok({ refundSn: openRefund(call, readTrade(call.db, call.input.text('tradeSn'))) }),
  ),

  endpoint('/admin/inner/pay/posRefundNotify.ac', (call) => {
    const result = call.input.jsonWith<PosRefundResult>(
      {
        tradeSn: 'text',
        refundSn: 'text',
        refundStatus: 'text',
        errorMessage: 'text',
        thirdTradeSn: 'text',
      },
      'tradeSn',
      'refundSn',
    )
    const trade = readTrade(call.db, result.tradeSn)
    // A terminal may report the same success twice. The second notice is answered ok and books
    // nothing again.
    if (trade.refundStatus === 'refund_success') return ok()
    noteTerminal(call.db, result)
    const isRefunded = result.refundStatus === 'refund_success'
    // Any status but success is stored as an error, which leaves the books alone.
    closeRefund(call, trade, result.refundSn, isRefunded ? 'refund_success' : 'refund_error')
    return ok()
  }),

  // Nobody follows the notice account here.
  endpoint('/push/wx/user/zel/getRefundResWechatUser.ac', () => ok([])),
]
