import { expect, it } from 'vitest'
import { PAYMENT_TYPE } from '@/features/shopOrders/types'
import { findClient } from '../books/clients'
import { GOODS } from '../books/catalogue/seed/fixedGoods'
import { readDocument } from '../books/documents'
import { accountBalance } from '../books/money'
import { CLIENTS, SETTLEMENT_ACCOUNTS } from '../books/seed/fixed'
import { MEMBERS } from '../clients/members'
import { testShop } from '../testShop'
import { shopItself } from './actor'
import { toSaleOrder } from './convert'
import { placeOrder } from './place'

/** A packet of chips at 6.50 and two of tissues at 18.90, paid by WeChat. */
const ORDERED = [
  { goodsId: GOODS.chips.id, unitId: GOODS.chips.unitId, unitQuantity: 1, price: 6.5 },
  { goodsId: GOODS.tissue.id, unitId: GOODS.tissue.unitId, unitQuantity: 2, price: 18.9 },
]

function shopWithOrder() {
  const shop = testShop()
  const { db, asOwner } = shop
  const buyer = { memberId: MEMBERS.wang.id, paymentType: PAYMENT_TYPE.wxpay, isPaid: true }
  const ordersSn = placeOrder(db, { ...buyer, lines: ORDERED })
  const sell = () => {
    const conversion = { ordersSns: [ordersSn], clientId: CLIENTS.member.id }
    return toSaleOrder(db, conversion, shopItself(db), { sells: true }).sale
  }
  /** Her goods are back and her request is agreed to. Gives the number of what was booked for it. */
  async function takeBack() {
    const afterSalesSn = `SH-${ordersSn}`
    db.run(
      `INSERT INTO memberOrderAfterSales (afterSalesSn, orderId, afterSalesType, afterSalesState, createTime)
        SELECT ?, id, 'rejectAndRefund', 3, 0 FROM memberOrders WHERE ordersSn = ?`,
      afterSalesSn,
      ordersSn,
    )
    const reply = await asOwner('/memberOrdersAfterSales/approveRefund.ac', { afterSalesSn })
    const documentSql = 'SELECT documentId FROM memberOrderAfterSales WHERE afterSalesSn = ?'
    return {
      ...reply,
      booked: () => readDocument(db, db.value<number>(documentSql, afterSalesSn) ?? 0),
    }
  }
  /** What WeChat has brought in, and what she owes. */
  const money = () => [
    accountBalance(db, SETTLEMENT_ACCOUNTS.wechat.id),
    findClient(db, CLIENTS.member.id)?.balance ?? 0,
  ]
  return { ...shop, sell, takeBack, money }
}

it('a return that is revoked brings no refund back: its buyer owes for the goods until the sale is revoked', async () => {
  const { asOwner, sell, takeBack, money } = shopWithOrder()
  const [wechat = 0, owed = 0] = money()
  const { ordersSn } = sell()
  const { booked } = await takeBack()
  expect(money()).toEqual([wechat, owed])
  const revoke = (path: string, sn: string) =>
    asOwner(`/admin/inner/sale/${path}.ac`, { ordersSn: sn })
  await revoke('rejectWholesaleOrderDestroy', booked().ordersSn)
  expect(money()).toEqual([wechat, owed + 44.3])
  expect(booked()).toMatchObject({ kind: 'refund', realAmount: -44.3 })
  await revoke('wholesaleOrderDestroy', ordersSn)
  expect(money()).toEqual([wechat, owed])
})
