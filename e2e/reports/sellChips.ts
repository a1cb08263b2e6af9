/*
 * Books a sale or a return of chips straight into the web shop's database, so that a report can be
 * checked against known figures.
 */
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { CLIENTS } from '../../backend/books/seed/fixed'
import { bookSale, seedLine } from '../../backend/sales/seed/bookSale'
import { ACCOUNTS } from '../../backend/session/accounts'
import type { App } from '../support/app'

/** At 12.00 with a cost of 7.50, to a client who has bought nothing else. */
export function sellChips({ shops: { web } }: App, kind: 'sale' | 'saleReturn', quantity: number) {
  const lines = [seedLine({ ...GOODS.chips, price: 12 }, quantity)]
  const order = { kind, lines, clientId: CLIENTS.plain.id, businessTime: Date.now() }
  // Rewrites the cost on chips lines that are already stored, before the booking adds its own.
  web.run('UPDATE documentLines SET guessedCost = 7.5 WHERE goodsId = ?', GOODS.chips.id)
  bookSale(web, order, ACCOUNTS.owner)
}
