import { expect, it } from 'vitest'
import { GOODS } from './catalogue/seed/fixedGoods'
import { fixedOrderSn } from '../sales/seed/fixedSales'
import { ACCOUNTS } from '../session/accounts'
import { testShop } from '../testShop'
import { readClient } from './clients'
import { bookDocument, readDocument, replaceDocument, revokeDocument } from './documents'
import {
  accountBalance,
  checkSettlements,
  type ClientMoney,
  clientMoneyDocument,
  setOpeningDebt,
} from './money'
import { CLIENTS, SETTLEMENT_ACCOUNTS, STOREHOUSES } from './seed/fixed'
import { bookCount, hasBusinessData, readStock, storeOut } from './stock'

const { owner } = ACCOUNTS
const storehouseId = STOREHOUSES.main.id
const accountId = SETTLEMENT_ACCOUNTS.southCash.id

it('lowers what is available at the sale, what is there at the store-out, and revokes both', () => {
  const { db } = testShop()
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
  const goodsId = GOODS.apples.id
  expect(hasBusinessData(db, goodsId)).toBe(false)
  bookCount(db, [{ goodsId, storehouseId, number: 12.3 }], owner)
  expect(readStock(db, [goodsId])(goodsId).number).toBe(12.3)
  expect(hasBusinessData(db, goodsId)).toBe(true)
})

it('moves debt by money and discount, but the account by money alone', () => {
  const { db } = testShop()
  const clientId = CLIENTS.debtor.id
  const figures = () => [readClient(db, clientId).balance, accountBalance(db, accountId)]
  const money = (kind: ClientMoney['kind'], amount: number, discountAmount = 0) =>
    clientMoneyDocument({ kind, clientId, accountId, amount, discountAmount })

  const receipt = bookDocument(db, money('receipt', 100.1, 0.2), owner)
  expect(figures()).toEqual([699.7, 100.1])
  replaceDocument(db, readDocument(db, receipt), money('receipt', 300), owner)
  bookDocument(db, money('deposit', 600, 60), owner)
  bookDocument(db, money('refund', 50), owner)
  expect(figures()).toEqual([-110, 850])
  setOpeningDebt(db, { clientId, needAmount: -200 }, owner)
  expect(figures()).toEqual([-510, 850])
})

it("settles no more than is open, and only the client's own orders", () => {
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
    db.transaction(() => {
      bookDocument(db, receipt, owner)
      checkSettlements(db, receipt)
    })
  }
  settle(CLIENTS.debtor.id, 200)
  expect(() => settle(CLIENTS.debtor.id, 40.01)).toThrow('不能大于未核销金额')
  expect(() => settle(CLIENTS.debtor.id, -1)).toThrow('不能大于未核销金额')
  expect(() => settle(CLIENTS.plain.id, 1)).toThrow('不属于该客户')
  expect(readDocument(db, orderId).receiptRemain).toBe(40)
})
