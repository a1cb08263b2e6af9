/*
 * Books one seeded purchase, or a return, from a short description. The lines give the total,
 * `otherCost` and `wipeZero` turn it into what is due, and the sum paid defaults to that. The
 * document is booked before anything pending is raised, because that step needs the new id.
 */
import { add } from '../../books/amounts'
import { bookDocument } from '../../books/documents'
import { SETTLEMENT_ACCOUNTS, STOREHOUSES } from '../../books/seed/fixed'
import { raisePending } from '../../books/stock'
import { type Actor, DIRECTION, type NewDocument, type NewLine } from '../../books/types'
import type { Database } from '../../frame/database'
import { linesAmount } from '../../sales/seed/bookSale'
import { type PurchaseKind, signOf } from '../kinds'

export interface SeedPurchase extends Partial<NewDocument> {
  kind?: PurchaseKind
  lines: NewLine[]
  /** All of it, unless said. */
  paid?: number
}

/** Books a purchase, or a return of these lines, in the main warehouse and by bank. Gives its id. */
export function bookPurchase(db: Database, order: SeedPurchase, actor: Actor): number {
  const { kind = 'purchase', otherCost = 0, wipeZero = 0 } = order
  const direction = kind === 'purchase' ? DIRECTION.in : DIRECTION.out
  const total = linesAmount(order.lines)
  const due = add(total, otherCost, -wipeZero)
  // A `paid` of 0 survives `??` and leaves the document without a payment, whereas leaving it out
  // pays all of `due`. Lines of 220 with `otherCost` 6 and `wipeZero` 1 make 225.
  const amount = signOf(kind) * (order.paid ?? due)
  const document: NewDocument = {
    ...order,
    kind,
    storehouseId: STOREHOUSES.main.id,
    totalAmount: total,
    trueTotalAmount: total,
    needAmount: signOf(kind) * due,
    lines: order.lines.map((line) => ({ ...line, direction })),
    payments: amount ? [{ accountId: SETTLEMENT_ACCOUNTS.bank.id, amount }] : [],
  }
  const id = bookDocument(db, document, actor)
  raisePending(db, id, actor)
  return id
}
