/*
 * Checks the books by their effects: documents are booked, replaced and revoked, then stock,
 * debts, account balances, points and costs are read back. Each test starts from a shop of its
 * own, so the seeded figures hold at its start. Signs carry meaning: a sale's needAmount is
 * positive, a purchase's negative, and money that leaves an account is negative too. A client's
 * balance is what the client owes, a supplier's what the shop owes. Documents are read again after
 * a step where the next one depends on their new state.
 */
import { expect, it } from 'vitest'
import { HOUR } from '@/foundation/core/time/clock'
import { GOODS } from './catalogue/seed/fixedGoods'
import { fixedOrderSn } from '../sales/seed/fixedSales'
import { ACCOUNTS } from '../session/accounts'
import { bookTransfer } from '../stock/transfers/book'
import { testShop } from '../testShop'
import { add } from './amounts'
import { readClient } from './clients'
import { costPriceOf, stockCostOf } from './cost'
import {
  askedFor,
  bookDocument,
  documentsMadeFrom,
  readDocument,
  replaceDocument,
  revokeDocument,
} from './documents'
import {
  accountBalance,
  checkSettlements,
  type ClientMoney,
  clientMoneyDocument,
  setOpeningDebt,
  setSupplierOpeningDebt,
  supplierMoneyDocument,
  transferDocument,
} from './money'
import { CLIENTS, SETTLEMENT_ACCOUNTS, STOREHOUSES } from './seed/fixed'
import {
  bookCount,
  bookOpeningStock,
  hasBusinessData,
  raisePending,
  readSerialNos,
  readStock,
  readStockByStorehouse,
  storeIn,
  storeOut,
} from './stock'
import { readSupplier } from './suppliers'
import { DIRECTION, type NewDocument, type NewLine } from './types'

const { owner } = ACCOUNTS
const storehouseId = STOREHOUSES.main.id
const accountId = SETTLEMENT_ACCOUNTS.southCash.id

it('lowers what is available at the sale, what is there at the store-out, and revokes both', () => {
  const { db } = testShop()
  // Of the 460 pieces there, 70 are sold but not yet out. The order is for 100, of which 40 left
  // earlier: the store-out takes the other 60 and leaves availableNumber alone, and the revocation
  // gives 100 back on both figures.
  const candles = () => readStock(db, [GOODS.candle.id], storehouseId)(GOODS.candle.id)
  const order = () => readDocument(db, fixedOrderSn(db, 'partlyOut'))
  expect(candles()).toEqual({ number: 460, availableNumber: 390 })
  storeOut(db, order(), owner)
  expect(candles()).toEqual({ number: 400, availableNumber: 390 })
  expect(() => storeOut(db, order(), owner)).toThrow('没有待出库')

  revokeDocument(db, order(), owner)
  expect(candles()).toEqual({ number: 500, availableNumber: 490 })
  expect(readClient(db, CLIENTS.regular.id).balance).toBe(0)
  expect(() => revokeDocument(db, order(), owner)).toThrow('不能重复撤销')
})

it('books a count as the difference, which is business data unlike opening stock', () => {
  const { db } = testShop()
  const goodsId = GOODS.unused.id
  expect(hasBusinessData(db, goodsId)).toBe(false)
  bookCount(db, [{ goodsId, storehouseId, number: 12.3 }], owner)
  expect(readStock(db, [goodsId])(goodsId).number).toBe(12.3)
  expect(hasBusinessData(db, goodsId)).toBe(true)
  expect(db.value('SELECT max(countedNumber) FROM documentLines WHERE goodsId = ?', goodsId)).toBe(
    12.3,
  )
})

it('moves debt by money and discount, but the account by money alone', () => {
  const { db } = testShop()
  const clientId = CLIENTS.debtor.id
  const figures = () => [readClient(db, clientId).balance, accountBalance(db, accountId)]
  const money = (kind: ClientMoney['kind'], amount: number, discountAmount = 0) =>
    clientMoneyDocument({ kind, clientId, accountId, amount, discountAmount })

  // The debtor starts at 800. A receipt of 100.1 with a discount of 0.2 lowers the debt by 100.3,
  // while the account gains 100.1.
  const receipt = bookDocument(db, money('receipt', 100.1, 0.2), owner)
  expect(figures()).toEqual([699.7, 100.1])
  // The first receipt no longer counts once replaced: 800 - 300 = 500. The deposit takes off 660
  // and the refund puts 50 back, which gives -110; the account sees 300 + 600 - 50 = 850.
  replaceDocument(db, readDocument(db, receipt), money('receipt', 300), owner)
  bookDocument(db, money('deposit', 600, 60), owner)
  bookDocument(db, money('refund', 50), owner)
  expect(figures()).toEqual([-110, 850])
  // Sets the opening debt instead of adding to it: from 200 to -200 is a change of -400, so -110
  // becomes -510. No money moves.
  setOpeningDebt(db, { clientId, needAmount: -200 }, owner)
  expect(figures()).toEqual([-510, 850])
})

it("settles no more than is open either way, and only the client's own orders", () => {
  const { db } = testShop()
  const orderId = readDocument(db, fixedOrderSn(db, 'firstOnCredit')).id
  function settle(clientId: number, amount: number) {
    const settlements = [{ orderId, amount }]
    const receipt = clientMoneyDocument({
      kind: 'receipt',
      clientId,
      accountId,
      amount,
      settlements,
    })
    // The check follows the booking that it judges. Its throw inside the transaction undoes that
    // booking, so the refused attempts leave the open 40 as it was.
    db.transaction(() => {
      bookDocument(db, receipt, owner)
      checkSettlements(db, receipt)
    })
  }
  // The order comes to 240, so 40 stays open. A cent more is refused, and so is -1, as a
  // settlement has to point the same way as the open amount.
  settle(CLIENTS.debtor.id, 200)
  expect(() => settle(CLIENTS.debtor.id, 40.01)).toThrow('不能大于未核销金额')
  expect(() => settle(CLIENTS.debtor.id, -1)).toThrow('不能大于未核销金额')
  expect(() => settle(CLIENTS.plain.id, 1)).toThrow('不属于该客户')
  expect(readDocument(db, orderId).receiptRemain).toBe(40)

  const order = readDocument(db, orderId)
  // With 200 already settled, an order cut to 150 stands at -50. Now a negative settlement is
  // accepted, down to exactly -50.
  replaceDocument(db, order, { ...order, needAmount: 150 }, owner)
  expect(() => settle(CLIENTS.debtor.id, -50.01)).toThrow('不能大于未核销金额')
  settle(CLIENTS.debtor.id, -50)
  expect(readDocument(db, orderId).receiptRemain).toBe(0)
})

it("takes a revoked order's share of a receipt's discount back, and leaves the money", () => {
  const { db } = testShop()
  const clientId = CLIENTS.debtor.id
  const first = readDocument(db, fixedOrderSn(db, 'firstOnCredit'))
  const second = readDocument(db, fixedOrderSn(db, 'secondOnCredit'))
  const settlements = [first, second].map(({ id, needAmount }) => ({
    orderId: id,
    amount: needAmount,
  }))
  const money = { clientId, accountId, amount: 590, discountAmount: 10, settlements }
  bookDocument(db, clientMoneyDocument({ kind: 'receipt', ...money }), owner)

  // The orders come to 240 and 360, so the first one's share of the discount is 10 × 240 / 600 =
  // 4. Revoking it takes 240 off the balance of 200 and puts those 4 back, giving -36. The second
  // does the same with 360 and 6, and the 590 in money stays as credit.
  revokeDocument(db, first, owner)
  expect(readDocument(db, first.id).receiptFinished).toBe(0)
  expect(readClient(db, clientId).balance).toBe(200 - 236)
  revokeDocument(db, second, owner)
  expect(readClient(db, clientId).balance).toBe(200 - 590)
})

it.each([
  { revoked: 'return', open: 200, balance: 200 },
  { revoked: 'sale', open: -200, balance: -240 },
])('leaves $open open once a $revoked is revoked that had paid of the other', (row) => {
  const { db } = testShop()
  const clientId = CLIENTS.plain.id
  const [sale, back] = (
    [
      ['sale', 240],
      ['saleReturn', -200],
    ] as const
  ).map(([kind, needAmount]) => {
    const order: NewDocument = { kind, clientId, storehouseId, needAmount }
    return readDocument(db, bookDocument(db, order, owner))
  })
  if (!sale || !back) throw new Error('nothing was booked')
  const settlements = [sale, back].map(({ id, needAmount }) => ({
    orderId: id,
    amount: needAmount,
  }))
  const money = { clientId, accountId, amount: 40, settlements }
  bookDocument(db, clientMoneyDocument({ kind: 'receipt', ...money }), owner)

  const [revoked, other] = row.revoked === 'sale' ? [sale, back] : [back, sale]
  // Without the return, the sale has had 40 of its 240, so 200 is open and owed. Without the sale,
  // the return's 200 is open again and the 40 in money is credit too, hence -240.
  revokeDocument(db, revoked, owner)
  expect(readDocument(db, other.id).receiptRemain).toBe(row.open)
  expect(readClient(db, clientId).balance).toBe(row.balance)
})

/**
 * returnOf is the index, within the same row, of the order that the return belongs to. A positive
 * amount with a returnOf is an exchange for dearer goods, which is still booked as a saleReturn.
 */
type Booked = [amount: number, returnOf?: number]

// Orders from the oldest on, returns below 0. She has paid that much besides, without naming any of them.
it.each<[string, number, Booked[], number[]]>([
  [
    'a sale whose goods came back, beside others',
    0,
    [[60], [32], [-32, 1], [100]],
    [60, 0, 0, 100],
  ],
  [
    'a sale whose goods came back, some of them for dearer ones',
    0,
    [[28], [280], [-140, 1], [35, 1]],
    [28, 140, 0, 35],
  ],
  ['the newest ones, where money names none', 120, [[100], [50]], [0, 30]],
  ['a sale that money in hand has paid, and a next one', 50, [[45.5], [20]], [0, 15.5]],
  ['a sale that other goods have set off in part', 0, [[-50], [112]], [0, 62]],
  ['returns, while their credit is hers', 50, [[-6.5], [-13], [45.5]], [-6.5, -13, 0]],
  [
    'returns whose credit has paid for a next sale',
    50,
    [[-6.5], [-13], [45.5], [13]],
    [0, -11, 0, 0],
  ],
])('asks for what is left of %s', (_, paid, orders, asked) => {
  const { db } = testShop()
  const clientId = CLIENTS.plain.id
  const receipt = { kind: 'receipt', clientId, accountId, amount: paid } as const
  bookDocument(db, clientMoneyDocument(receipt), owner)
  const ids: number[] = []
  for (const [needAmount, returnOf] of orders) {
    const sourceId = returnOf === undefined ? undefined : ids[returnOf]
    const kind = sourceId || needAmount < 0 ? 'saleReturn' : 'sale'
    ids.push(bookDocument(db, { kind, clientId, storehouseId, needAmount, sourceId }, owner))
  }
  // In the last row, 50 pays the sale of 45.5 and leaves 4.5 for the sale of 13. The other 8.5
  // come from the returns, oldest first: 6.5 from the first and 2 from the second, which leaves
  // -11.
  expect(
    ids.map(
      askedFor(
        db,
        ids.map((id) => readDocument(db, id)),
      ),
    ),
  ).toEqual(asked)
})

it('asks for no more than a sale comes to once a mistyped payment is corrected', () => {
  const { db } = testShop()
  const clientId = CLIENTS.debtor.id
  const order: NewDocument = { kind: 'sale', clientId, storehouseId, needAmount: 63 }
  const orderId = bookDocument(db, { ...order, payments: [{ accountId, amount: 3845.5 }] }, owner)
  const settlements = [{ orderId, amount: -3782.5 }]
  const repaid = { kind: 'receipt', clientId, accountId, amount: -3782.5, settlements } as const
  bookDocument(db, clientMoneyDocument(repaid), owner)
  // The order was paid 3845.5 and 3782.5 went back, which nets to 63. Saved without its payment,
  // the order has only the repayment against it, which would leave 3845.5 open; the client is
  // still asked for no more than the sale's 63.
  replaceDocument(db, readDocument(db, orderId), order, owner)
  expect(askedFor(db, [readDocument(db, orderId)])(orderId)).toBe(63)
})

it("pays out of a client's stored balance without crediting an account", () => {
  const { db } = testShop()
  const clientId = CLIENTS.prepaid.id
  const stored =
    db.value<number>(`SELECT id FROM accounts WHERE name = '余额支付'`) ??
    db.insert('accounts', { name: '余额支付' })
  const payments = [{ accountId: stored, amount: 30 }]
  const sale = bookDocument(db, { kind: 'sale', clientId, needAmount: 30, payments }, owner)
  expect(readDocument(db, sale).receiptRemain).toBe(0)
  // The client had 50 stored. The sale uses up 30 of it, which leaves -20; the payment closes the
  // sale but brings in no money, so the account stays at 0.
  expect([readClient(db, clientId).balance, accountBalance(db, stored)]).toEqual([-20, 0])
})

it('takes back no points that are spent, so newly earned ones count at once', () => {
  const { db } = testShop()
  const clientId = CLIENTS.plain.id
  const score = () => readClient(db, clientId).score
  const book = (scoreChange: number, kind: 'sale' | 'saleReturn' = 'sale') =>
    readDocument(db, bookDocument(db, { kind, clientId, scoreChange }, owner))
  const earning = book(100)
  book(-70)
  // Of 100 points earned 70 are spent, so the return takes back 30 and stores -30 as its change.
  // Its revocation therefore restores 30, not 100.
  const back = book(-100, 'saleReturn')
  expect([back.scoreChange, score()]).toEqual([-30, 0])
  revokeDocument(db, back, owner)
  expect(score()).toBe(30)
  // Taking 100 from 30 stops at 0. The missing 70 are not carried on as a debt, so the next 25
  // count in full.
  revokeDocument(db, earning, owner)
  expect(score()).toBe(0)
  book(25)
  expect(score()).toBe(25)
})

function shopWithSupplier() {
  const { db } = testShop()
  const supplierId = db.insert('suppliers', { supplierName: '试验供货商', createTime: 0 })
  // header is spread last, so a test can override the defaults. raisePending needs the id, so it
  // follows the booking.
  const buy = (line: Omit<NewLine, 'direction'>, header: Partial<NewDocument> = {}) => {
    const lines = [{ ...line, direction: DIRECTION.in }]
    const id = bookDocument(
      db,
      { kind: 'purchase', supplierId, storehouseId, lines, ...header },
      owner,
    )
    raisePending(db, id, owner)
    return id
  }
  return { db, supplierId, buy }
}

it("keeps a supplier's debt, the account and its flow in step", () => {
  const { db, supplierId, buy } = shopWithSupplier()
  const owed = () => readSupplier(db, supplierId).balance
  const book = (document: NewDocument) => bookDocument(db, document, owner)
  const flow = () =>
    db
      .all<{ amount: number }>(
        'SELECT amount FROM accountFlow WHERE accountId = ? ORDER BY id',
        accountId,
      )
      .map((row) => row.amount)

  setSupplierOpeningDebt(db, { supplierId, owed: 200 }, owner)
  // 123.5 + 6 - 0.5 = 129, of which 100 is paid at once, so the debt grows from 200 to 229.
  const orderId = buy(
    { goodsId: GOODS.chips.id, unitQuantity: 10, truePrice: 12.35, trueAmount: 123.5 },
    { otherCost: 6, wipeZero: 0.5, needAmount: -129, payments: [{ accountId, amount: -100 }] },
  )
  expect(owed()).toBe(229)
  const settlements = [{ orderId, amount: 29 }]
  const payment = supplierMoneyDocument({
    kind: 'payment',
    supplierId,
    accountId,
    amount: 150,
    discountAmount: 9,
    settlements,
  })
  // 150 and the discount of 9 lower the debt by 159 to 70, although only 29 of it is settled
  // against the order.
  book(payment)
  checkSettlements(db, payment)
  expect([owed(), readDocument(db, orderId).receiptRemain]).toEqual([70, 0])
  book(supplierMoneyDocument({ kind: 'supplierRefund', supplierId, accountId, amount: 20 }))
  expect([owed(), accountBalance(db, accountId), flow()]).toEqual([90, -230, [-100, -150, 20]])

  const bank = SETTLEMENT_ACCOUNTS.bank.id
  // Read before the transfer, so that the test checks the difference and not a seeded balance. The
  // cash goes from -230 to 70, then by the charge of 45.5 to 24.5.
  const inBank = accountBalance(db, bank)
  book(transferDocument(bank, accountId, 300))
  book({ kind: 'charge', payments: [{ accountId, amount: -45.5 }] })
  expect([accountBalance(db, accountId), accountBalance(db, bank)]).toEqual([
    24.5,
    add(inBank, -300),
  ])
})

it('averages the cost, keeps it on what was sold, and takes a revoked purchase out of it', () => {
  const { db, buy } = shopWithSupplier()
  const goodsId = GOODS.chips.id
  const cost = () => costPriceOf(db, goodsId, storehouseId)
  const lines = [{ goodsId, unitQuantity: 400, direction: DIRECTION.out }]
  const sale = readDocument(db, bookDocument(db, { kind: 'sale', storehouseId, lines }, owner))

  // After the sale 100 pieces at 4.2 are left. Ten units at rate 10 add 100 pieces for 500, so the
  // average is (420 + 500) / 200 = 4.6.
  const purchase = buy({ goodsId, unitQuantity: 10, rate: 10, trueAmount: 500 })
  expect(cost()).toBe(4.6)
  // The id ties the line to the one already sold, so it keeps its cost of 4.2 while the average
  // stands at 4.6.
  const kept = lines.map((line) => ({ ...line, id: sale.lines[0]?.id }))
  replaceDocument(db, sale, { kind: 'sale', storehouseId, lines: kept }, owner)
  expect(readDocument(db, sale.id).lines[0]?.costPrice).toBe(4.2)
  revokeDocument(db, readDocument(db, purchase), owner)
  expect(cost()).toBe(4.2)
})

/** Goods at a purchase price of their own, of which some are in stock, and 8 are sold when asked. */
function shopWithStock(number: number, purchasePrice: number) {
  const shop = shopWithSupplier()
  const { db } = shop
  const goodsId = GOODS.unused.id
  db.run('UPDATE goodsUnits SET factoryPrice = ? WHERE goodsId = ?', purchasePrice, goodsId)
  bookOpeningStock(db, [{ goodsId, storehouseId, number }], owner)
  let saleId = 0
  // Returns a reader and not a cost, because a later correction of a purchase may change what the
  // sold line cost. saleId lets changeSale save the latest sale again.
  const sell = () => {
    const lines = [{ goodsId, unitQuantity: 8, direction: DIRECTION.out }]
    const id = (saleId = bookDocument(db, { kind: 'sale', storehouseId, lines }, owner))
    return () => readDocument(db, id).lines[0]!.costPrice
  }
  const changeSale = () => {
    const sale = readDocument(db, saleId)
    replaceDocument(db, sale, { ...sale, otherCost: 5 }, owner)
  }
  return { ...shop, goodsId, sell, changeSale }
}

it.each([
  ['corrected', 0, 6],
  ['corrected', 30, 5.25],
  ['revoked and entered again', 0, 6],
  ['revoked and entered again', 30, 5.25],
] as const)('forgets a wrong purchase price that is %s, on a stock of %d', (way, number, cost) => {
  const { db, buy, supplierId, goodsId, sell } = shopWithStock(number, 5)
  const line = { goodsId, unitQuantity: 10, direction: DIRECTION.in, trueAmount: 60 }
  const wrong = readDocument(db, buy({ ...line, trueAmount: 6000 }))
  const soldAt = sell()
  if (way === 'corrected') {
    const right: NewDocument = { kind: 'purchase', supplierId, storehouseId, lines: [line] }
    replaceDocument(db, wrong, right, owner)
  } else {
    revokeDocument(db, wrong, owner)
    buy(line)
  }
  expect(soldAt()).toBe(cost)
  // No cost is lost or made up on the way. With 30 in stock, (150 + 60) / 40 = 5.25, and the 32
  // pieces left and 8 sold at that cost come to the 210 put in.
  const left = (number + 2) * costPriceOf(db, goodsId, storehouseId)
  expect(left + 8 * soldAt()).toBeCloseTo(number * 5 + 60, 3)
})

it.each([
  ['purchase price', 10],
  ['purchase', 10],
  ['purchase that is not revoked', 10],
  ['purchase that is not revoked', 0],
] as const)('the first %s tells what goods had cost before, with %d in stock', (first, number) => {
  const { db, buy, goodsId, sell, changeSale } = shopWithStock(number, 0)
  const soldAt = sell()
  expect(soldAt()).toBe(0)
  if (first === 'purchase that is not revoked') {
    const wrong = buy({ goodsId, unitQuantity: 5, trueAmount: 600 })
    // Saves the sale while the wrong price of 120 stands; that price must not stick to it.
    changeSale()
    revokeDocument(db, readDocument(db, wrong), owner)
  }
  if (first === 'purchase price') {
    db.run('UPDATE goodsUnits SET factoryPrice = 12 WHERE goodsId = ?', goodsId)
  } else buy({ goodsId, unitQuantity: 5, trueAmount: 60 })
  // Goods sold at an unknown cost of 0 take on the first cost that becomes known: 60 / 5 = 12, or
  // the purchase price of 12.
  expect([soldAt(), costPriceOf(db, goodsId, storehouseId)]).toEqual([12, 12])
})

it.each([
  [0, 8],
  [50, 5],
])('of %d counted pieces, a sale keeps the cost that was known then', (number, laterCost) => {
  const { db, buy, goodsId, sell } = shopWithStock(0, 5)
  bookCount(db, [{ goodsId, storehouseId, number }], owner)
  const soldAt = sell()
  // With 50 counted, the stock is already valued at 5, and the later sale leaves at that. With
  // none, the later sale goes by the new purchase price of 8. The purchase at 9, its correction
  // and its revocation change neither sale.
  db.run('UPDATE goodsUnits SET factoryPrice = 8 WHERE goodsId = ?', goodsId)
  const laterSoldAt = sell()
  const purchase = readDocument(db, buy({ goodsId, unitQuantity: 10, trueAmount: 90 }))
  expect([soldAt(), laterSoldAt()]).toEqual([5, laterCost])
  replaceDocument(db, purchase, { ...purchase, remark: 'Came late' }, owner)
  revokeDocument(db, readDocument(db, purchase.id), owner)
  expect([soldAt(), laterSoldAt()]).toEqual([5, laterCost])
})

it.each<[string, ...('buy' | 'buyAsMuch' | 'correct' | 'revoke')[]]>([
  ['revoked and entered again', 'buy', 'revoke', 'correct'],
  ['revoked and entered again after as much was bought', 'buyAsMuch', 'revoke', 'correct'],
  ['revoked and entered again before as much is bought', 'revoke', 'correct', 'buyAsMuch'],
  ['revoked and entered again twice', 'buy', 'revoke', 'correct', 'revoke', 'correct'],
])('what was sold of a purchase that is %s has its new price', (_way, ...steps) => {
  const { db, supplierId, goodsId, sell } = shopWithStock(0, 5)
  let time = Date.now()
  // Puts a minute between bookings, so their order in time does not hang on how fast the test
  // runs.
  const by = () => ({ ...owner, time: (time += 60_000) })
  const buy = (unitQuantity: number, price: number) => {
    const gift = { goodsId, unitQuantity: 1, direction: DIRECTION.in }
    // The paid line carries the money for the whole quantity and the gift none: 19 pieces for 120
    // and one free make 20 at 6.
    const paid = { ...gift, unitQuantity: unitQuantity - 1, trueAmount: unitQuantity * price }
    const lines = [paid, gift]
    return bookDocument(db, { kind: 'purchase', supplierId, storehouseId, lines }, by())
  }
  const bought = [buy(20, 6)]
  const soldAt = sell()
  const take = {
    // The call inside is to the buy function above, as a shorthand method does not bind its own
    // name. Both later purchases cost 30 in all, 10 × 3 or 20 × 1.5, so one expected total fits
    // the four rows.
    buy() {
      time += HOUR
      buy(10, 3)
    },
    buyAsMuch() {
      time += HOUR
      buy(20, 1.5)
    },
    correct: () => bought.push(buy(20, 7)),
    revoke: () => revokeDocument(db, readDocument(db, bought.shift()!), by()),
  }
  for (const step of steps) take[step]()
  expect(soldAt()).toBe(7)
  expect(stockCostOf(db, readStockByStorehouse(db, [goodsId]))).toBe(12 * 7 + 10 * 3)
})

it.each([
  { sold: 100, out: 0, ordered: 10, came: 0, worth: 1000 },
  { sold: 0, out: 0, ordered: 100, came: 0, worth: 1000 },
  { sold: 60, out: 40, ordered: 100, came: 0, worth: 600 },
  { sold: 60, out: 40, ordered: 100, came: 50, worth: 1600 },
  { sold: 100, out: 100, ordered: 10, came: 10, worth: 200 },
  { sold: 90, out: 80, ordered: 900, came: 0, worth: 200, isSoldLast: true },
  { sold: 90, out: 90, ordered: 900, came: 0, worth: 1000, isSoldLast: true, comesBack: true },
  { sold: 90, out: 90, ordered: 900, came: 900, worth: 19000, isSoldLast: true, comesBack: true },
  { sold: 0, out: 0, ordered: 900, came: 0, worth: 1000, isMoved: true },
  { sold: 0, out: 0, ordered: 900, came: 400, worth: 9000, isMoved: true },
])('of 100 at ¥10, $out of $sold have left, and $came of $ordered at ¥20 come', (row) => {
  const { db, buy, goodsId } = shopWithStock(100, 10)
  const pass = (door: typeof storeOut, id: number, quantity: number) => {
    const order = readDocument(db, id)
    if (quantity > 0) door(db, order, owner, new Map([[order.lines[0]!.id, quantity]]))
  }
  const lines = [{ goodsId, unitQuantity: row.sold, direction: DIRECTION.out }]
  const sell = () => bookDocument(db, { kind: 'sale', isDeferred: 1, storehouseId, lines }, owner)
  const soldFirst = row.isSoldLast ? undefined : sell()
  const line = { goodsId, unitQuantity: row.ordered, trueAmount: 20 * row.ordered }
  const purchase = buy(line, { isDeferred: 1 })
  // One sale is booked, either before the purchase or after it. In both orders, goods that are
  // merely on order must not enter the value.
  const sale = soldFirst ?? sell()
  pass(storeOut, sale, row.out)
  if (row.comesBack) {
    const back = lines.map((sold) => ({ ...sold, direction: DIRECTION.in }))
    bookDocument(db, { kind: 'saleReturn', sourceId: sale, storehouseId, lines: back }, owner)
  }
  if (row.isMoved) {
    const way = { outStorehouseId: storehouseId, inStorehouseId: STOREHOUSES.south.id }
    bookTransfer(db, { ...way, lines: [{ goodsId, unitQuantity: 90 }] }, owner)
  }
  pass(storeIn, purchase, row.came)
  // Stock is valued by what is physically there. With 40 of 60 out and 50 come in, 60 × 10 + 50 ×
  // 20 = 1600. Pieces moved to the other storehouse still count: 100 × 10 + 400 × 20 = 9000.
  expect(stockCostOf(db, readStockByStorehouse(db, [goodsId]))).toBeCloseTo(row.worth, 1)
})

it('what comes in on a stock below zero costs what was paid for it', () => {
  const { db, buy } = shopWithSupplier()
  const goodsId = GOODS.unused.id
  const lines = [{ goodsId, unitQuantity: 5, direction: DIRECTION.out }]
  const sale = bookDocument(db, { kind: 'sale', storehouseId, lines }, owner)
  // The stock stands at -5, and six pieces for 72 bring it to 1. The shortfall has no part in the
  // price of 72 / 6 = 12, and revoking the sale leaves six pieces at the same cost.
  buy({ goodsId, unitQuantity: 6, trueAmount: 72 })
  expect(costPriceOf(db, goodsId, storehouseId)).toBe(12)
  revokeDocument(db, readDocument(db, sale), owner)
  expect(costPriceOf(db, goodsId, storehouseId)).toBe(12)
})

it('sells goods without a purchase price, of which none are left, at what they cost last', () => {
  const { db, buy } = shopWithSupplier()
  const goodsId = GOODS.unused.id
  db.run('UPDATE goodsUnits SET factoryPrice = 0 WHERE goodsId = ?', goodsId)
  const costs = () =>
    [storehouseId, STOREHOUSES.south.id].map((place) => costPriceOf(db, goodsId, place))
  expect(costs()).toEqual([0, 0])
  buy({ goodsId, unitQuantity: 3, trueAmount: 36 })
  const lines = [{ goodsId, unitQuantity: 3, direction: DIRECTION.out }]
  bookDocument(db, { kind: 'sale', storehouseId, lines }, owner)
  // The cost of 36 / 3 = 12 outlasts the stock, and it holds for the south storehouse too, where
  // none of this purchase went.
  expect(costs()).toEqual([12, 12])
})

it("lets a deferred purchase's goods and serial numbers wait for the store-in, in the line's warehouse", () => {
  const { db, buy } = shopWithSupplier()
  const [goodsId, south] = [GOODS.speaker.id, STOREHOUSES.south.id]
  const sql =
    'SELECT number, availableNumber, winNumber FROM stock WHERE goodsId = ? AND storehouseId = ?'
  // The values come in the order of the SELECT, followed by the serial numbers. Without a stock
  // row the spread adds nothing, so a revoked purchase ends as a lone empty list.
  const held = () => [
    ...Object.values(db.get<object>(sql, goodsId, south) ?? {}),
    readSerialNos(db, goodsId, south),
  ]
  // The line's own storehouse goes before the header's: the two pieces wait in the south, counted
  // in winNumber until they are stored in.
  const id = buy(
    { goodsId, unitQuantity: 2, serialNos: ['A', 'B'], lineStorehouseId: south },
    { isDeferred: 1 },
  )
  const order = () => readDocument(db, id)

  expect(held()).toEqual([0, 0, 2, []])
  // Lets in one piece of the line, which brings the serial number entered first, A.
  storeIn(db, order(), owner, new Map(order().lines.map((line) => [line.id, 1])))
  expect(held()).toEqual([1, 1, 1, ['A']])
  storeIn(db, order(), owner)
  expect(held()).toEqual([2, 2, 0, ['A', 'B']])
  expect(documentsMadeFrom(db, id, 'pendingIn')).toHaveLength(1)
  revokeDocument(db, order(), owner)
  expect([held(), documentsMadeFrom(db, id, 'pendingIn')]).toEqual([[[]], []])
})
