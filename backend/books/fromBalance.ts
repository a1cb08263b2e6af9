import type { Database } from '../frame/database'
import { add } from './amounts'
import { readClient } from './clients'
import { balanceAccountId, bookDocument, insertPayment, readDocument } from './documents'
import { kindIs } from './kinds'
import { clientMoneyDocument } from './money'
import type { Actor, Settlement } from './types'

/** Pays what is left, where her money in hand covers all of it. An order has room for two payments. */
function payRest(db: Database, saleId: number, accountId: number): void {
  const { payments, receiptRemain: amount, ...sale } = readDocument(db, saleId, 'sale')
  // The sale counts in her balance already.
  if (!sale.clientId || amount <= 0 || readClient(db, sale.clientId).balance > 0) return
  const position = payments.findIndex((payment) => payment.accountId === accountId)
  if (position >= 0) {
    const sql = 'UPDATE documentPayments SET amount = ? WHERE documentId = ? AND position = ?'
    db.run(sql, add(amount, payments[position]?.amount ?? 0), saleId, position)
  } else if (payments.length < 2) {
    insertPayment(db, saleId, sale, { accountId, amount }, payments.length)
  }
}

const IS_ORDER = kindIs((kind) => kind.isOrder)

/**
 * Returns and sales that became smaller are no longer open to her credit once it has paid for a sale. Money that
 * names no document pays first, and then they do, the oldest first: a receipt of 0 closes them.
 */
function closeUsedCredits(db: Database, saleId: number, accountId: number, actor: Actor): void {
  const { clientId, payments } = readDocument(db, saleId, 'sale')
  const fromBalance = payments.filter((payment) => payment.accountId === accountId)
  const ofClient = 'FROM documentAmounts WHERE clientId = ? AND state = 2'
  const besidesSql = `SELECT round(total(debtChange - iif(${IS_ORDER}, receiptRemain, 0)), 6) ${ofClient}`
  const besidesOrders = db.value<number>(besidesSql, clientId) ?? 0
  let used = Math.min(add(...fromBalance.map(({ amount }) => amount)), besidesOrders)
  if (used <= 0) return
  const creditsSql = `
    SELECT id AS orderId, receiptRemain AS amount ${ofClient} AND ${IS_ORDER} AND receiptRemain < 0
    ORDER BY businessTime, id`
  const settlements = db.all<Settlement>(creditsSql, clientId).flatMap(({ orderId, amount }) => {
    const share = Math.min(-amount, used)
    used = add(used, -share)
    return share > 0 ? { orderId, amount: -share } : []
  })
  if (!clientId || settlements.length === 0) return
  const receipt = { kind: 'receipt', clientId, accountId, amount: 0, settlements } as const
  bookDocument(db, clientMoneyDocument(receipt), actor)
}

/** A sale that has just been booked or changed is settled by what its client has in hand. */
export function settleFromBalance(db: Database, saleId: number, actor: Actor): void {
  const accountId = balanceAccountId(db)
  if (!accountId) return
  payRest(db, saleId, accountId)
  closeUsedCredits(db, saleId, accountId, actor)
}
