/*
 * Checks in which unit and at which price goods come back when a return is opened from a store-out
 * document instead of from the sale. Each case sells one box with its delivery deferred, lets some
 * of its bottles leave the warehouse, and compares the only line of the return.
 */
import { expect, it } from 'vitest'
import { documentsMadeFrom, readDocument } from '../../../../backend/books/documents'
import { CLIENTS } from '../../../../backend/books/seed/fixed'
import { GOODS } from '../../../../backend/books/catalogue/seed/fixedGoods'
import { storeOut } from '../../../../backend/books/stock'
import { connectShop } from '../../../../backend/connectShop'
import { bookSale, seedLine } from '../../../../backend/sales/seed/bookSale'
import { ACCOUNTS } from '../../../../backend/session/accounts'
import { openReturn } from './opening'

const { water } = GOODS
const clientId = CLIENTS.plain.id
/**
 * The box is spread last, so its fields win over those of the single bottle.
 */
const inBoxes = { ...water, ...water.box }

// A box holds 24 bottles: 12 / 24 gives 0.5 box, while 17 / 24 has no short decimal and is counted
// in bottles. A bottle's share of the price is 45 / 24 = 1.875, which the line carries as 1.87.
it.each([
  ['a whole box', 24, { unitName: '箱', quantity: 1, truePrice: 45 }],
  ['half a box', 12, { unitName: '箱', quantity: 0.5, truePrice: 45 }],
  ['17 of its bottles', 17, { unitName: '瓶', quantity: 17, truePrice: 1.87 }],
  ['one bottle', 1, { unitName: '瓶', quantity: 1, truePrice: 1.87 }],
])('of a box, %s left the warehouse, and that can come back', async (_, mainUnits, line) => {
  const db = connectShop()
  const lines = [seedLine(inBoxes, 1)]
  const saleId = bookSale(db, { clientId, lines, isDeferred: 1 }, ACCOUNTS.owner)
  const sale = readDocument(db, saleId)
  storeOut(db, sale, ACCOUNTS.owner, new Map([[sale.lines[0]!.id, mainUnits]]))
  const [left] = documentsMadeFrom(db, saleId, 'storeOut')
  const { store } = await openReturn({ outOrderSn: left!.ordersSn })
  expect(store.lines).toMatchObject([line])
})
