/*
 * Makes priced lines and books them as sales or returns, so that seeding code need only give what
 * matters to it. seedLine reckons a line, linesAmount adds lines up, and bookSale derives the
 * totals, the payment and the signs from them before it books the document.
 */
import { add, multiply } from '../../books/amounts'
import { bookDocument } from '../../books/documents'
import { SETTLEMENT_ACCOUNTS, STOREHOUSES } from '../../books/seed/fixed'
import { raisePending } from '../../books/stock'
import { type Actor, DIRECTION, type NewDocument, type NewLine } from '../../books/types'
import type { Database } from '../../frame/database'

export interface Priced {
  id: number
  unitId: number
  price: number
  rate?: number
}

export function seedLine(goods: Priced, unitQuantity: number, discount = 100): NewLine {
  const { id: goodsId, unitId, price, rate } = goods
  // The discounted price is rounded before it is multiplied, so the amount agrees with the price
  // shown: 9.99 at 80 is 7.99, and three make 23.97.
  const truePrice = multiply(price, discount / 100, 2)
  const trueAmount = multiply(truePrice, unitQuantity, 2)
  const figures = { unitQuantity, price, discount, truePrice, trueAmount }
  return { goodsId, unitId, rate, direction: DIRECTION.out, ...figures }
}

export const linesAmount = (lines: NewLine[]) => add(...lines.map((line) => line.trueAmount ?? 0))

interface SeedOrder extends Partial<NewDocument> {
  lines: NewLine[]
  accountId?: number
  /** All of it, unless said. */
  paid?: number
}

/** Books a sale, or a return of these lines, in the main warehouse unless said. Gives its id. */
export function bookSale(db: Database, order: SeedOrder, actor: Actor): number {
  const { kind = 'sale', accountId = SETTLEMENT_ACCOUNTS.cash.id } = order
  const { storehouseId = STOREHOUSES.main.id } = order
  // A return turns round both the money and the lines, though seedLine makes every line an
  // outgoing one.
  const sign = kind === 'sale' ? 1 : -1
  const direction = kind === 'sale' ? DIRECTION.out : DIRECTION.in
  const totalAmount = linesAmount(order.lines)
  const due = add(totalAmount, order.otherCost ?? 0, -(order.wipeZero ?? 0))
  const paid = order.paid ?? due
  // The caller's fields come first, so the reckoned ones win. A paid amount of 0 leaves no payment
  // at all.
  const document: NewDocument = {
    ...order,
    kind,
    storehouseId,
    salerId: actor.id,
    totalAmount,
    trueTotalAmount: totalAmount,
    needAmount: sign * due,
    lines: order.lines.map((line) => ({ ...line, direction })),
    payments: paid ? [{ accountId, amount: sign * paid }] : [],
  }
  const id = bookDocument(db, document, actor)
  if (order.isDeferred) raisePending(db, id, actor)
  return id
}
