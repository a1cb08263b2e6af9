/*
 * Opens returns of sales whose money has gone different ways, and checks what the opening then
 * knows and proposes. Each case books its sale, receipts, refunds and earlier returns straight
 * into the books of a fresh shop, reads the sale back by its number and hands it to openReturn as
 * a copy. The tests then look at the source money in the header, at what returnMoney makes of it,
 * at the toasts or at the requests sent. Booking has to come first, since the opening reads the
 * books as they stand.
 */
import { expect, it, vi } from 'vitest'
import { CLIENT } from '@/features/clients/partyKind'
import { linesOfShopOrder } from '@/features/shopOrders/soldLines'
import { returnMoney } from '@/domain/documents/rules/returnMoney'
import { inAll } from '@/domain/documents/rules/sourceMoney'
import { companyRounding } from '@/domain/documents/settings'
import { diraServices } from '@/foundation/core/http'
import { toastShow } from '@/foundation/platform'
import { registerRooms } from '@/foundation/platform/rooms'
import { GOODS } from '../../../../backend/books/catalogue/seed/fixedGoods'
import { bookDocument, readDocument, replaceDocument } from '../../../../backend/books/documents'
import { clientMoneyDocument } from '../../../../backend/books/money'
import { add } from '../../../../backend/books/amounts'
import { storeOut } from '../../../../backend/books/stock'
import { STATE } from '../../../../backend/books/types'
import { CLIENTS, SETTLEMENT_ACCOUNTS } from '../../../../backend/books/seed/fixed'
import { connectShop } from '../../../../backend/connectShop'
import type { Database } from '../../../../backend/frame/database'
import { bookSale, seedLine } from '../../../../backend/sales/seed/bookSale'
import { ACCOUNTS } from '../../../../backend/session/accounts'
import { grantOnly } from '../../../../backend/session/rights'
import { shopItself } from '../../../../backend/shopOrders/actor'
import {
  type AfterSalesRow,
  completeAfterSales,
} from '../../../../backend/shopOrders/afterSales/index'
import { toSaleOrder } from '../../../../backend/shopOrders/convert'
import { giveBack } from '../../../../backend/shopOrders/money'
import { placeOrder } from '../../../../backend/shopOrders/place'
import { readShopOrder } from '../../../../backend/shopOrders/read'
import { shopOrderSn } from '../../../../backend/shopOrders/seed'
import { getOrder } from '../api'
import { SALE, SALE_RETURN } from '../orderKinds'
import { openReturn, type ReturnOpening } from './opening'
import { getNotReturned } from './returnsOfSale'

vi.mock('@/foundation/platform', async (load) => ({
  ...(await load<object>()),
  toastShow: vi.fn(),
}))

registerRooms([
  { documentKinds: [SALE, SALE_RETURN], shopOrderLines: [async () => ({ linesOfShopOrder })] },
])

const { id: clientId } = CLIENTS.plain
const { id: accountId } = SETTLEMENT_ACCOUNTS.cash

/**
 * Ten bags at 10 make 100 whatever their catalogue price. What is not paid stays on credit, so
 * paid = 60 leaves 40 open.
 */
function sellFor100(db: Database, paid: number): number {
  const lines = [seedLine({ ...GOODS.chips, price: 10 }, 10)]
  return bookSale(db, { clientId, lines, paid }, ACCOUNTS.owner)
}

/** A sale on credit of 100, of which a receipt has then let off 20. */
function collected(db: Database, isNamed = true): number {
  const orderId = sellFor100(db, 0)
  // The settlement covers 100, the 80 in money and the 20 let off. Without it nothing in the
  // receipt tells which sale it was for.
  const settlements = isNamed ? [{ orderId, amount: 100 }] : []
  const money = { clientId, accountId, amount: 80, discountAmount: 20, settlements }
  bookDocument(db, clientMoneyDocument({ kind: 'receipt', ...money }), ACCOUNTS.owner)
  return orderId
}

/** A shop order of 53.50, refunded after it was sold or before, with 20.00 in cash for other goods beside. */
function givenBackOnline(
  db: Database,
  { isAnonymous = false, isSoldBefore = true, beside = 0 } = {},
): number {
  // Read anew at each call, because the conversion, and with isSoldBefore the booking too, comes
  // between the first reading and the refund.
  const order = () => readShopOrder(db, shopOrderSn(db, 'paid'))
  const { ordersSn } = order()
  const clientId = isAnonymous ? undefined : order().clientId
  const conversion = { ordersSns: [ordersSn], clientId }
  const { sale } = toSaleOrder(db, conversion, shopItself(db))
  // The offsets of 0, 1 and 2 milliseconds keep refund and booking in a strict order even if the
  // clock stands still between them.
  const at = (time: number) => ({ ...shopItself(db), time: Date.now() + time })
  if (!isSoldBefore) giveBack(db, order(), at(0))
  const added = beside ? [seedLine({ ...GOODS.tissue, price: beside }, 1)] : []
  const payments = [{ accountId, amount: add(sale.needAmount, beside) }]
  const sold = { ...readDocument(db, sale.id), state: STATE.booked, payments }
  replaceDocument(db, sale, { ...sold, lines: [...sale.lines, ...added] }, at(1))
  if (isSoldBefore) giveBack(db, order(), at(2))
  return sale.id
}

/** A sale of 100 with 40 on credit, of which a half has come back and was paid out with 10. */
function returnedInPart(db: Database): number {
  const sourceId = sellFor100(db, 60)
  const lines = [seedLine({ ...GOODS.chips, price: 10 }, 5)]
  // Five bags are worth 50. Paying out 10 leaves 40 to set off against the 40 still owed, so the
  // sale has kept 60 − 10 = 50 for the five bags that are left.
  bookSale(db, { kind: 'saleReturn', sourceId, clientId, lines, paid: 10 }, ACCOUNTS.owner)
  return sourceId
}

/** As much has been paid of that half, and was credited to another client. */
function returnedForAnother(db: Database): number {
  const sourceId = sellFor100(db, 60)
  const lines = [seedLine({ ...GOODS.chips, price: 10 }, 5)]
  // The return gives 50 − 20 = 30 to the other client, which getEarlierReturns counts as paid out.
  // Of the 60 that came in, 30 are left for goods worth 50, hence the neverPaid of 20 expected
  // below.
  const credited = { clientId: CLIENTS.member.id, wipeZero: 20, paid: 0 }
  bookSale(db, { kind: 'saleReturn', sourceId, lines, ...credited }, ACCOUNTS.owner)
  return sourceId
}

async function copyAsReturn(db: Database, saleId: number) {
  const { order, orderGood } = await getOrder(readDocument(db, saleId).ordersSn)
  return openReturn({ copyOrder: { order, goodsGroup: orderGood } })
}

/**
 * Applies the money rules to an opening without building the editor. The header holds no more than
 * an otherCost of 0, so the result rests on the lines and the source. A client without a text, as
 * in the anonymous sale, counts as another one.
 */
const moneyOf = ({ store, header, saleClient }: ReturnOpening) =>
  returnMoney({
    lines: store.lines,
    policy: store.policy,
    source: header.source,
    isForAnother: !saleClient.text,
    header: { otherCost: 0 },
    rounding: companyRounding('sale'),
  })

// Due is what the goods still out can bring back: 100 − 20 let off = 80, 53.50 + 20 beside =
// 73.50, or 100 − 50 returned = 50. A row that gives no refunded leaves that figure unchecked.
it.each<
  [string, (db: Database) => number, { refunded?: number[]; due: number; neverPaid: number }]
>([
  ['a receipt has let off', (db) => collected(db), { due: 80, neverPaid: 0 }],
  ['went back online', givenBackOnline, { refunded: [37.5, 16], due: 53.5, neverPaid: 0 }],
  [
    'went back online for a part of its goods',
    (db) => givenBackOnline(db, { beside: 20 }),
    { refunded: [37.5, 16, 0], due: 73.5, neverPaid: 0 },
  ],
  // Nobody but the user can tell whether it was then sold for cash.
  [
    'went back online before it was sold',
    (db) => givenBackOnline(db, { isSoldBefore: false }),
    { refunded: [37.5, 16], due: 53.5, neverPaid: 0 },
  ],
  ['an earlier return has left', returnedInPart, { due: 50, neverPaid: 0 }],
  ["another client's return has left", returnedForAnother, { due: 50, neverPaid: 20 }],
])('a return knows what %s of its sale', async (_, sell, known) => {
  const db = connectShop()
  const { due, refunded = {}, neverPaid } = (await copyAsReturn(db, sell(db))).header.source!
  // Due is kept by goods and summed here, while refunded is compared goods by goods: 37.50 and 16
  // make up the 53.50 of the shop order, and goods sold beside it stand at 0.
  const read = { due: inAll(due), neverPaid, refunded: Object.values(refunded) }
  expect(read).toMatchObject(known)
})

it('what comes back of a merged sale is paid out after another order was returned online', async () => {
  const db = connectShop()
  const actor = shopItself(db)
  const first = readShopOrder(db, shopOrderSn(db, 'paid'))
  const { memberId, paymentType, clientId } = first
  const { id: goodsId, unitId } = GOODS.chips
  const lines = [{ goodsId, unitId, unitQuantity: 4, price: 12.5 }]
  const second = placeOrder(db, { memberId, paymentType, lines, isPaid: true })
  const conversion = { ordersSns: [first.ordersSn, second], clientId }
  const { sale } = toSaleOrder(db, conversion, actor, { sells: true })
  // The request concerns the first order alone, so the second has to keep its 4 × 12.50 = 50.
  const asked = { afterSalesSn: 'SH1', afterSalesType: 'rejectAndRefund', createTime: 0 }
  const id = db.insert('memberOrderAfterSales', { ...asked, orderId: first.id })
  const request = db.get<AfterSalesRow>('SELECT * FROM memberOrderAfterSales WHERE id = ?', id)
  completeAfterSales(db, request!, readShopOrder(db, first.ordersSn), actor)

  const { order, orderGood } = await getOrder(sale.ordersSn)
  // Cuts the goods of the merged sale down to those of the second order, while the copy still
  // names the whole sale.
  const { lines: goodsGroup } = await linesOfShopOrder(second, orderGood)
  const opened = await openReturn({ copyOrder: { order, goodsGroup } })
  expect(moneyOf(opened)).toMatchObject({ due: 50, staysOpen: 0 })
})

it.each([
  ['on credit', (db: Database) => collected(db), 1],
  ['for cash', (db: Database) => sellFor100(db, 100), 0],
  // It may have been paid in cash after all.
  [
    'refunded before it was sold',
    (db: Database) => givenBackOnline(db, { isSoldBefore: false }),
    1,
  ],
])('who may not see receipts is told to check the return of a sale %s', async (_, sell, told) => {
  // The mock serves the whole file, so without this the calls of earlier tests would be counted
  // too.
  vi.mocked(toastShow).mockClear()
  const db = connectShop()
  // With this one right left, the receipts are out of reach. A sale on credit then calls for one
  // toast, one paid in cash for none.
  grantOnly(db, ACCOUNTS.owner.id, ['wholesaleOrderView'])
  await copyAsReturn(db, sell(db))
  expect(vi.mocked(toastShow).mock.calls).toHaveLength(told)
})

it('whoever returns what was paid without naming the order is told to check', async () => {
  vi.mocked(toastShow).mockClear()
  const db = connectShop()
  await copyAsReturn(db, collected(db, false))
  expect(toastShow).toHaveBeenCalledWith(expect.stringContaining('请核对退款金额'))
})

/** Of ten, seven have left the warehouse, and five of those have come back. */
function storedOutInPart(db: Database): number {
  const sold = [seedLine(GOODS.chips, 10)]
  // A deferred sale does not count its bags as gone when it is booked. storeOut then lets 7 of
  // them go, named by the id of the sale's line.
  const sourceId = bookSale(db, { clientId, lines: sold, isDeferred: 1 }, ACCOUNTS.owner)
  const sale = readDocument(db, sourceId)
  storeOut(db, sale, ACCOUNTS.owner, new Map([[sale.lines[0]!.id, 7]]))
  const lines = [seedLine(GOODS.chips, 5)]
  bookSale(db, { kind: 'saleReturn', sourceId, clientId, lines }, ACCOUNTS.owner)
  return sourceId
}

// What can come back is what went out less what has come back: 10 − 5 = 5 for the plain sale, 7 −
// 5 = 2 where three bags still wait.
it.each([
  ['a sale', returnedInPart, 5],
  ['a sale that still waits', storedOutInPart, 2],
])('knows what of %s can come back', async (_, sell, left) => {
  const db = connectShop()
  const { ordersSn } = readDocument(db, sell(db))
  expect([...(await getNotReturned(ordersSn, []))]).toEqual([[GOODS.chips.goodsSn, left]])
})

it('what went back to who is no client comes off the amount due', async () => {
  const db = connectShop()
  const opened = await copyAsReturn(db, givenBackOnline(db, { isAnonymous: true }))
  // The whole 53.50 was refunded online, so it is wiped off and nothing is left to pay out or to
  // keep open.
  expect(moneyOf(opened)).toMatchObject({ wipeZero: 53.5, staysOpen: 0 })
})

it('a receipt that has let something off a sale leaves what came in for its rest as it is', async () => {
  const db = connectShop()
  const orderId = sellFor100(db, 0)
  // The first receipt settles 50 of the sale with 40 in money and 10 off, the second brings 50 and
  // names no sale. So 40 + 50 = 90 came in, which is just the 100 − 10 that is due.
  for (const money of [
    { amount: 40, discountAmount: 10, settlements: [{ orderId, amount: 50 }] },
    { amount: 50 },
  ]) {
    const receipt = clientMoneyDocument({ kind: 'receipt', clientId, accountId, ...money })
    bookDocument(db, receipt, ACCOUNTS.owner)
  }
  expect(moneyOf(await copyAsReturn(db, orderId))).toMatchObject({ due: 90, staysOpen: 0 })
})

it('the same money pays for no two sales', async () => {
  const db = connectShop()
  const receive = (
    money: Pick<Parameters<typeof clientMoneyDocument>[0], 'kind' | 'discountAmount'>,
  ) =>
    bookDocument(
      db,
      clientMoneyDocument({ clientId, accountId, amount: 60, ...money }),
      ACCOUNTS.owner,
    )
  const first = sellFor100(db, 0)
  receive({ kind: 'deposit', discountAmount: 40 })
  const second = sellFor100(db, 0)
  receive({ kind: 'receipt' })
  // The deposit brought 60 in money and a bonus of 40, the later receipt another 60. Each sale
  // pays out 60 and leaves 40 open, so 120 can go out for the 120 that came in. Money counted
  // twice would raise one of the two.
  for (const sale of [first, second]) {
    expect(moneyOf(await copyAsReturn(db, sale))).toMatchObject({ paidOut: 60, staysOpen: 40 })
  }
})

// In the first row no money has come in since the sale, and a balance that still holds its full
// 100 proves that without the ledger. A receipt of 60 may have paid for a part, which the balance
// alone cannot tell.
it.each([
  ['only her balance where she owes all of it', 0, false],
  ['her ledger where other money may have paid it', 60, true],
])('of a sale on credit, a return reads %s', async (_, amount, readsLedger) => {
  const db = connectShop()
  const sale = sellFor100(db, 0)
  const receipt = clientMoneyDocument({ kind: 'receipt', clientId, accountId, amount })
  if (amount) bookDocument(db, receipt, ACCOUNTS.owner)
  // The spy starts after the booking and lets the requests through, so what the opening asks for
  // is seen and still answered.
  const post = vi.spyOn(diraServices, 'post')
  await copyAsReturn(db, sale)
  const paths = post.mock.calls.map(([path]) => path)
  expect(paths.includes(CLIENT.paths.ledger)).toBe(readsLedger)
})
