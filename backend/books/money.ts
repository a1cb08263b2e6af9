import type { Database } from '../frame/database'
import { refuse } from '../frame/replies'
import { add } from './amounts'
import { bookDocument, findDocument, replaceDocument } from './documents'
import { KINDS, PARTIES } from './kinds'
import { type Actor, type DocumentRow, type NewDocument, type Settlement, STATE } from './types'

/** The account items that the books themselves use. */
export const ACCOUNT_ITEM = {
  opening: 1,
  sales: 2,
  purchases: 3,
  discount: 5,
  deposit: 6,
  transfer: 10,
} as const

/** Money that a client hands over or gets back apart from an order. */
export interface ClientMoney {
  kind: 'receipt' | 'refund' | 'deposit'
  clientId: number
  accountId: number
  accountItemId?: number
  /** As typed: a refund of 50 is 50. A receipt that settles returns may be below 0. */
  amount: number
  /** A receipt's discount or a deposit's gift. It moves no money. */
  discountAmount?: number
  settlements?: Settlement[]
  businessTime?: number
  remark?: string
}

/** Below 0 where money goes back. When all of it was let off, the settled orders tell. */
const wayOf = (amount: number, settlements: Settlement[] = []) =>
  amount || add(...settlements.map((settled) => settled.amount))

/** The document to hand to `bookDocument`, or to `replaceDocument` for a correction. */
export function clientMoneyDocument(money: ClientMoney): NewDocument {
  const { kind, accountId, accountItemId, amount, discountAmount = 0, ...header } = money
  const received = kind === 'refund' ? -amount : amount
  return {
    ...header,
    kind,
    accountItemId:
      kind === 'deposit' ? ACCOUNT_ITEM.deposit : (accountItemId ?? ACCOUNT_ITEM.sales),
    discountAmount,
    // A discount lessens what changes hands, also where the client gets money back.
    needAmount: wayOf(received, header.settlements) < 0 ? discountAmount : -discountAmount,
    payments: [{ accountId, amount: received }],
  }
}

/** Money that a supplier is paid or pays back apart from an order. */
interface SupplierMoney extends Omit<ClientMoney, 'kind' | 'clientId'> {
  kind: 'payment' | 'supplierRefund'
  supplierId: number
}

/** The mirror of a client's money. All is as typed: paying 50 of a purchase settles 50. */
export function supplierMoneyDocument(money: SupplierMoney): NewDocument {
  const { kind, accountId, amount, discountAmount = 0, settlements = [], ...header } = money
  const paid = kind === 'supplierRefund' ? -amount : amount
  return {
    ...header,
    kind,
    accountItemId: header.accountItemId ?? ACCOUNT_ITEM.purchases,
    discountAmount,
    needAmount: wayOf(paid, settlements) < 0 ? -discountAmount : discountAmount,
    payments: [{ accountId, amount: -paid }],
    settlements: settlements.map(({ orderId, amount }) => ({ orderId, amount: -amount })),
  }
}

export function transferDocument(fromId: number, toId: number, amount: number): NewDocument {
  const payments = [
    { accountId: fromId, amount: -amount },
    { accountId: toId, amount },
  ]
  return { kind: 'accountTransfer', accountItemId: ACCOUNT_ITEM.transfer, payments }
}

/**
 * Called once a receipt or payment is stored: refuses another party's order, or more than was open. An
 * order that became smaller after it was settled is open the other way. A correction may keep the share
 * that it settled of one.
 */
export function checkSettlements(
  db: Database,
  money: NewDocument,
  before: readonly Settlement[] = [],
): void {
  const { column, noun } = PARTIES[KINDS[money.kind].party ?? 'client']
  for (const { orderId, amount } of money.settlements ?? []) {
    const order = findDocument(db, orderId)
    if (order?.state !== STATE.booked || !KINDS[order.kind].isOrder)
      refuse('核销的单据不存在或已撤销')
    if (order[column] !== money[column]) refuse(`单据${order.ordersSn}不属于该${noun}`)
    const way = Math.sign(amount)
    const share = before.find((settled) => settled.orderId === orderId)?.amount ?? 0
    if (order.receiptRemain * way < 0 && share * way < amount * way) {
      refuse(`单据${order.ordersSn}的核销金额不能大于未核销金额`)
    }
  }
}

export const findOpeningDebt = (db: Database, clientId: number) =>
  db.get<DocumentRow>(
    `SELECT * FROM documentAmounts WHERE clientId = ? AND +kind = 'openingDebt'`,
    clientId,
  )

function bookOrReplace(db: Database, old: DocumentRow | undefined, next: NewDocument, by: Actor) {
  const document = { ...next, accountItemId: ACCOUNT_ITEM.opening }
  if (old) replaceDocument(db, old, document, by)
  else bookDocument(db, document, by)
}

/** A client has one opening debt; setting it again replaces it. */
export function setOpeningDebt(
  db: Database,
  debt: { clientId: number; needAmount: number; businessTime?: number; remark?: string },
  actor: Actor,
): void {
  bookOrReplace(db, findOpeningDebt(db, debt.clientId), { ...debt, kind: 'openingDebt' }, actor)
}

export const findSupplierOpeningDebt = (db: Database, supplierId: number) =>
  db.get<DocumentRow>(
    `SELECT * FROM documentAmounts WHERE supplierId = ? AND +kind = 'supplierOpeningDebt'`,
    supplierId,
  )

/** As a client's. What is `owed` comes back as the document's `debtChange`. */
export function setSupplierOpeningDebt(
  db: Database,
  { owed, ...debt }: { supplierId: number; owed: number; businessTime?: number; remark?: string },
  actor: Actor,
): void {
  const document: NewDocument = { ...debt, kind: 'supplierOpeningDebt', needAmount: -owed }
  bookOrReplace(db, findSupplierOpeningDebt(db, debt.supplierId), document, actor)
}

export function findOpeningBalance(db: Database, accountId: number) {
  const sql = `
    SELECT documentAmounts.* FROM documentAmounts JOIN documentPayments ON documentId = id
    WHERE kind = 'openingBalance' AND accountId = ?`
  return db.get<DocumentRow>(sql, accountId)
}

/** An account has one opening balance; setting it again replaces it. */
export function setOpeningBalance(
  db: Database,
  accountId: number,
  amount: number,
  actor: Actor,
  details: Pick<NewDocument, 'businessTime' | 'remark'> = {},
) {
  const payments = [{ accountId, amount }]
  const document: NewDocument = { ...details, kind: 'openingBalance', payments }
  bookOrReplace(db, findOpeningBalance(db, accountId), document, actor)
}

export const accountBalance = (db: Database, accountId: number): number =>
  db.value<number>('SELECT balance FROM accountBalances WHERE accountId = ?', accountId) ?? 0
