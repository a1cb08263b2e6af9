/*
 * Books sales through the backend's own functions, opens a return for each through openReturn, and
 * checks what that return knows of the sale's money. Each test connects a shop of its own and
 * books its sale before the return is opened, since the sale's payments, receipts and refunds are
 * looked up while it opens. The toast is replaced by a mock that the tests share, so that warnings
 * to the user can be counted.
 */
import { expect, it, vi } from 'vitest'
import { orderTotals } from '@/domain/documents/rules/totals'
import { toastShow } from '@/foundation/platform'
import { GOODS } from '../../../../backend/books/catalogue/seed/fixedGoods'
import { bookDocument, readDocument } from '../../../../backend/books/documents'
import { clientMoneyDocument } from '../../../../backend/books/money'
import { CLIENTS, SETTLEMENT_ACCOUNTS } from '../../../../backend/books/seed/fixed'
import { connectShop } from '../../../../backend/connectShop'
import type { Database } from '../../../../backend/frame/database'
import { bookSale, seedLine } from '../../../../backend/sales/seed/bookSale'
import { ACCOUNTS } from '../../../../backend/session/accounts'
import { grantOnly } from '../../../../backend/session/rights'
import { shopItself } from '../../../../backend/shopOrders/actor'
import { toSaleOrder } from '../../../../backend/shopOrders/convert'
import { giveBack } from '../../../../backend/shopOrders/money'
import { readShopOrder } from '../../../../backend/shopOrders/read'
import { shopOrderSn } from '../../../../backend/shopOrders/seed'
import { getOrder } from '../api'
import { openReturn } from './opening'
import { moneyOfSale } from './saleMoney'

// Vitest lifts this above the imports, so the modules under test get the mocked toast too. The
// rest of the platform stays real.
vi.mock('@/foundation/platform', async (load) => ({
  ...(await load<object>()),
  toastShow: vi.fn(),
}))

const { id: clientId } = CLIENTS.plain
const { id: accountId } = SETTLEMENT_ACCOUNTS.cash

/**
 * Ten pieces at 10 make 100. With 0 paid the whole sale is on credit, with 100 nothing is left
 * open.
 */
function sellFor100(db: Database, paid: number): number {
  const lines = [seedLine({ ...GOODS.chips, price: 10 }, 10)]
  return bookSale(db, { clientId, lines, paid }, ACCOUNTS.owner)
}

/** A sale on credit of 100, of which a receipt has then let off 20. */
function collected(db: Database): number {
  // The 80 received and the 20 let off together make up the 100 set against the sale, so these
  // three amounts have to change together.
  const orderId = sellFor100(db, 0)
  const settlements = [{ orderId, amount: 100 }]
  const money = { clientId, accountId, amount: 80, discountAmount: 20, settlements }
  bookDocument(db, clientMoneyDocument({ kind: 'receipt', ...money }), ACCOUNTS.owner)
  return orderId
}

function givenBackOnline(db: Database, isAnonymous = false): number {
  // A function and not a value, because the shop order is read again after its conversion:
  // giveBack gets it as it stands once the sale exists.
  const order = () => readShopOrder(db, shopOrderSn(db, 'paid'))
  const { ordersSn } = order()
  const clientId = isAnonymous ? undefined : order().clientId
  const conversion = { ordersSns: [ordersSn], clientId }
  const { sale } = toSaleOrder(db, conversion, shopItself(db), { sells: true })
  giveBack(db, order(), shopItself(db))
  return sale.id
}

async function copyAsReturn(db: Database, saleId: number) {
  const { order, orderGood } = await getOrder(readDocument(db, saleId).ordersSn)
  return openReturn({ copyOrder: { order, goodsGroup: orderGood } })
}

it.each([
  ['a receipt has let off', collected, { letOff: 20, notInTill: 0, open: 0 }],
  [
    'went back online',
    (db: Database) => givenBackOnline(db),
    { letOff: 0, notInTill: 53.5, open: 0 },
  ],
])('a return knows what %s of its sale', async (_, sell, known) => {
  const db = connectShop()
  const { settled } = await copyAsReturn(db, sell(db))
  expect(settled).toMatchObject(known)
})

// On credit, 100 - 0 is left open, so settle asks what was let off, gets no answer and warns once.
// For cash, 100 - 100 = 0 is left, so that question is never asked.
it.each([
  ['on credit', collected, 1],
  ['for cash', (db: Database) => sellFor100(db, 100), 0],
])('who may not see receipts is told to check the return of a sale %s', async (_, sell, told) => {
  // Toasts from earlier tests would otherwise be counted here.
  vi.mocked(toastShow).mockClear()
  const db = connectShop()
  grantOnly(db, ACCOUNTS.owner.id, ['wholesaleOrderView'])
  await copyAsReturn(db, sell(db))
  expect(vi.mocked(toastShow).mock.calls).toHaveLength(told)
})

it('what went back to who is no client comes off the amount due', async () => {
  const db = connectShop()
  const opened = await copyAsReturn(db, givenBackOnline(db, true))
  const isAnonymous = () => !opened.saleClient.text
  const money = moneyOfSale(opened, { isDueToShop: () => false, isAnonymous })
  expect([money.autoWipeZero?.(orderTotals(53.5, {})), money.notPaidOut()]).toEqual([53.5, 0])
})
