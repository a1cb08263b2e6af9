/*
 * Turns a money request about one client into a booked document, or puts a corrected one in the
 * place of a stored one. Both exported functions first build the document in full through
 * `documentOf`, which refuses bad input before anything is written. They then write it to the
 * books, check its settlements and attach its pictures, which need the document's id. The code
 * counts on `refuse` not to return: the checks after it read values that it would have let through
 * as missing.
 */
import { checkAmount } from '../../books/amounts'
import type { MoneyCorrection, MoneyRequest } from '@/domain/ledger/types'
import { ACCOUNT_ITEM_ID } from '@/domain/accounts/types'
import { readClient } from '../../books/clients'
import { bookDocument, findDocument, replaceDocument } from '../../books/documents'
import { checkSettlements, type ClientMoney, clientMoneyDocument } from '../../books/money'
import type { Actor, NewDocument, Settlement, StoredDocument } from '../../books/types'
import { findPicture } from '../../files/pictures'
import type { Database } from '../../frame/database'
import { checkLockVersion, refuse } from '../../frame/replies'
import { readMoneyDocument } from './readReceipt'

const MOST_ORDERS = 100
const { opening, discount, commission, transfer, deposit } = ACCOUNT_ITEM_ID

function settlementsOf(db: Database, { receiptOrders = [] }: MoneyRequest): Settlement[] {
  if (receiptOrders.length > MOST_ORDERS) refuse(`应收单据数量不能超过${MOST_ORDERS}`)
  const numbers = new Set(receiptOrders.map(({ ordersSn }) => ordersSn))
  if (numbers.size < receiptOrders.length) refuse('同一单据不能重复核销')
  // A zero amount is falsy, so `||` turns it into a refusal: settling an order with 0 is not
  // allowed.
  return receiptOrders.map(({ ordersSn, receiptAmount }) => ({
    orderId: findDocument(db, String(ordersSn))?.id ?? refuse('核销的单据不存在或已撤销'),
    amount: checkAmount(db, receiptAmount, Infinity) || refuse(`请输入单据${ordersSn}的核销金额`),
  }))
}

/** A correction may keep an account or an item that has been disabled since. */
function bookingOf(db: Database, sent: MoneyRequest, stored?: StoredDocument) {
  const accountId = db.value<number>(
    'SELECT id FROM accounts WHERE id = ? AND (status = 1 OR id = ?)',
    sent.accountId,
    stored?.payments[0]?.accountId,
  )
  // The deposit item stays allowed, because `kindOf` makes a deposit of it. The other four are
  // shut out even when the stored document has one, as that condition stands outside the OR.
  const accountItemId = db.value<number>(
    `SELECT id FROM accountItems WHERE id = ? AND (isEnable OR id = ?)
      AND id NOT IN (${[opening, discount, commission, transfer].join()})`,
    sent.businessItem,
    stored?.accountItemId,
  )
  if (!accountId || !accountItemId) refuse('结算账户或账目类型不可用，请重新选择')
  return { accountId, accountItemId }
}

/**
 * The order of the tests matters. With orders, only a receipt is possible. Without them, a
 * realAmount of -50 makes a refund even when payOrCharge is not 1, and `documentOf` then books it
 * as 50.
 */
function kindOf(sent: MoneyRequest, settlesOrders: boolean): ClientMoney['kind'] {
  if (settlesOrders) return sent.payOrCharge === 1 ? refuse('退款不能核销单据') : 'receipt'
  if (sent.payOrCharge === 1 || sent.realAmount < 0) return 'refund'
  return sent.businessItem === deposit ? 'deposit' : 'receipt'
}

function documentOf(db: Database, sent: MoneyRequest, stored?: StoredDocument): NewDocument {
  const settlements = settlementsOf(db, sent)
  const settlesOrders = settlements.length > 0
  const amount = checkAmount(db, sent.realAmount, settlesOrders ? Infinity : undefined)
  const discountAmount = checkAmount(db, sent.discountAmount)
  if (discountAmount < 0) refuse('优惠金额不能小于0')
  if (!amount && !discountAmount && !settlesOrders) refuse('金额和优惠金额不能同时为空或零')
  if (!Number.isSafeInteger(sent.createTime)) refuse('业务日期不正确')
  // The sign is dropped only without orders, where the kind already tells the way the money goes.
  // A receipt that settles orders keeps it.
  return clientMoneyDocument({
    ...bookingOf(db, sent, stored),
    kind: kindOf(sent, settlesOrders),
    clientId: readClient(db, sent.oppositeSideId).id,
    amount: settlesOrders ? amount : Math.abs(amount),
    discountAmount,
    settlements,
    businessTime: sent.createTime,
    remark: sent.remark,
  })
}

function attachPictures(db: Database, documentId: number, imgIds: number[] = []): void {
  // The sent list replaces the old one, so a correction without imgIds removes all pictures. The
  // Set keeps a repeated id from being attached twice.
  db.run('DELETE FROM documentImages WHERE documentId = ?', documentId)
  for (const imgId of new Set(imgIds)) {
    if (!findPicture(db, imgId)) refuse('图片不存在')
    db.insert('documentImages', { documentId, imgId })
  }
}

/** Gives the new document's id. */
export function bookReceipt(db: Database, sent: MoneyRequest, actor: Actor): number {
  const document = documentOf(db, sent)
  const id = bookDocument(db, document, actor)
  checkSettlements(db, document)
  attachPictures(db, id, sent.imgIds)
  return id
}

export function correctReceipt(db: Database, sent: MoneyCorrection, actor: Actor): number {
  const stored = readMoneyDocument(db, String(sent.businessSn))
  // The version is compared before anything is built or replaced, so a correction based on an
  // outdated reading changes nothing.
  checkLockVersion(stored.optimisticLockVersion, sent.optimisticLockVersion)
  const document = documentOf(db, sent, stored)
  replaceDocument(db, stored, document, actor)
  checkSettlements(db, document)
  attachPictures(db, stored.id, sent.imgIds)
  return stored.id
}
