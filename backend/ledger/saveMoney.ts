/*
 * Books money that a party pays or gets back, and corrects such documents later. Both ways turn
 * the request into a checked document first, then write it, and then share the same ending. That
 * ending checks the settlements and attaches the pictures after the document is in the books, and
 * answers with the party's balance as it then stands. A correction also passes the stored document
 * along, which fills gaps in the request and keeps disabled accounts and items usable.
 */
import { ACCOUNT_ITEM_ID } from '@/domain/accounts/types'
import type { MoneyCorrection, MoneyRequest } from '@/domain/ledger/types'
import { checkAmount } from '../books/amounts'
import { bookDocument, findDocument, readDocument, replaceDocument } from '../books/documents'
import { checkSettlements } from '../books/money'
import type { NewDocument, Settlement, StoredDocument } from '../books/types'
import { findPicture } from '../files/pictures'
import type { Call } from '../frame/area'
import type { Database } from '../frame/database'
import { checkLockVersion, ok, refuse } from '../frame/replies'
import type { Shape } from '../frame/shapes'
import type { LedgerParty } from './party'

const MOST_ORDERS = 100
const { opening, discount, commission, transfer } = ACCOUNT_ITEM_ID

function settlementsOf(db: Database, sent: MoneyRequest): Settlement[] {
  const receiptOrders = sent.receiptOrders ?? []
  if (receiptOrders.length > MOST_ORDERS) refuse(`应收单据数量不能超过${MOST_ORDERS}`)
  // The numbers are compared as sent: two lines for one order leave the set smaller than the list.
  const numbers = new Set(receiptOrders.map(({ ordersSn }) => ordersSn))
  if (numbers.size < receiptOrders.length) refuse('同一单据不能重复核销')
  // The amount is tested with ||, so a 0 is refused as well as a missing one. An order that cannot
  // be found refuses the whole request.
  return receiptOrders.map(({ ordersSn, receiptAmount }) => ({
    orderId: findDocument(db, String(ordersSn))?.id ?? refuse('核销的单据不存在或已撤销'),
    amount: checkAmount(db, receiptAmount, Infinity) || refuse(`请输入单据${ordersSn}的核销金额`),
  }))
}

/** The item, if a user may book to it or the corrected document has it already. */
export const usableItemId = (db: Database, id?: number | null, stored?: StoredDocument) =>
  db.value<number>(
    `SELECT id FROM accountItems WHERE id = ? AND (isEnable OR id = ?)
      AND id NOT IN (${[opening, discount, commission, transfer].join()})`,
    id,
    stored?.accountItemId,
  )

/** A correction may keep an account or an item that has been disabled since. */
function bookingOf(db: Database, sent: MoneyRequest, stored?: StoredDocument) {
  // A discount alone moves no money, and needs no account to be named.
  const kept = sent.realAmount ? undefined : stored
  // The second id admits the stored account whatever its status. When money moves, the request
  // must name an account itself; for a discount alone the stored one steps in.
  const accountId = db.value<number>(
    'SELECT id FROM accounts WHERE id = ? AND (status = 1 OR id = ?)',
    sent.accountId ?? kept?.payments[0]?.accountId,
    stored?.payments[0]?.accountId,
  )
  // Follows the same rule as the account: the stored item steps in only when no money moves, but
  // it stays usable if the request names it.
  const accountItemId = usableItemId(db, sent.businessItem ?? kept?.accountItemId, stored)
  if (!accountId || !accountItemId) refuse('结算账户或账目类型不可用，请重新选择')
  return { accountId, accountItemId }
}

function documentOf(
  db: Database,
  side: LedgerParty,
  sent: MoneyRequest,
  stored?: StoredDocument,
): NewDocument {
  // Comes first because settled orders change two checks below: the limit given for the amount,
  // and whether the amount and discount may both be zero.
  const settlements = settlementsOf(db, sent)
  const settlesOrders = settlements.length > 0
  const amount = checkAmount(db, sent.realAmount, settlesOrders ? Infinity : undefined)
  const discountAmount = checkAmount(db, sent.discountAmount)
  if (discountAmount < 0) refuse('优惠金额不能小于0')
  if (!amount && !discountAmount && !settlesOrders) refuse('金额和优惠金额不能同时为空或零')
  // A correction without a date keeps the stored one. A new document without a date ends at NaN,
  // which is no safe integer and so is refused.
  const businessTime = sent.createTime ?? stored?.businessTime ?? NaN
  if (!Number.isSafeInteger(businessTime)) refuse('业务日期不正确')
  // The sign of the amount becomes a flag: -50 turns into a refund of 50. Reading the party here
  // also refuses one that does not exist.
  const document = side.moneyDocument({
    ...bookingOf(db, sent, stored),
    isRefund: amount < 0,
    partyId: side.read(db, sent.oppositeSideId).id,
    amount: Math.abs(amount),
    discountAmount,
    settlements,
    businessTime,
    remark: sent.remark,
  })
  // A correction says nothing of how the money was paid, or by which trade.
  const payments = document.payments?.map((payment, at) => ({
    ...stored?.payments[at],
    ...payment,
  }))
  return { ...document, payments }
}

function attachPictures(db: Database, documentId: number, imgIds?: number[]): void {
  // No list leaves the pictures as they are, while an empty list removes them all.
  if (!imgIds) return
  db.run('DELETE FROM documentImages WHERE documentId = ?', documentId)
  // The set drops repeated ids, so a picture is linked once per document.
  for (const imgId of new Set(imgIds)) {
    if (!findPicture(db, imgId)) refuse('图片不存在')
    db.insert('documentImages', { documentId, imgId })
  }
}

function finish(
  db: Database,
  side: LedgerParty,
  id: number,
  document: NewDocument,
  sent: MoneyRequest,
  stored?: StoredDocument,
) {
  // The settlements from before a correction go along with the new document; for a new booking
  // there are none.
  checkSettlements(db, document, stored?.settlements)
  attachPictures(db, id, sent.imgIds)
  // Read last, so that the answer follows the booking.
  return ok({ banlance: side.read(db, sent.oppositeSideId).balance })
}

const MONEY_REQUEST_SHAPE: Shape<MoneyRequest> = {
  oppositeSideId: 'number',
  accountId: 'number',
  businessItem: 'number',
  realAmount: 'number',
  discountAmount: 'number',
  createTime: 'number',
  remark: 'text',
  receiptOrders: [{ ordersSn: 'text', receiptAmount: 'number' }],
  imgIds: ['number'],
}

export function bookMoney({ db, input, user }: Call, side: LedgerParty) {
  const sent = input.json<MoneyRequest>(MONEY_REQUEST_SHAPE)
  const document = documentOf(db, side, sent)
  // The booking is an argument of finish, so it is done before the checks in there begin.
  return finish(db, side, bookDocument(db, document, user), document, sent)
}

const MONEY_CORRECTION_SHAPE: Shape<MoneyCorrection> = {
  ...MONEY_REQUEST_SHAPE,
  businessSn: 'text',
  optimisticLockVersion: 'number',
}

export function correctMoney({ db, input, user }: Call, side: LedgerParty) {
  // The version is split off because it serves only the comparison below, not the document.
  const { optimisticLockVersion: version, ...sent } =
    input.json<MoneyCorrection>(MONEY_CORRECTION_SHAPE)
  // Limited to the party's money kinds, so an order cannot be corrected this way.
  const stored = readDocument(db, String(sent.businessSn), ...side.moneyKinds)
  // Must precede the replacement, which would overwrite what someone else has changed meanwhile. A
  // request without a version skips the comparison.
  if (version !== undefined) checkLockVersion(stored.optimisticLockVersion, version)
  const document = documentOf(db, side, sent, stored)
  replaceDocument(db, stored, document, user)
  return finish(db, side, stored.id, document, sent, stored)
}
