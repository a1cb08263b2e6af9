/*
 * Takes seeded shop orders through what can happen to them: confirming, repricing, turning into a
 * sale, refund, return, cancelling and shipping. shopWith makes a new shop for each call and binds
 * its helpers to one named order, which they read anew each time. The tests watch the order of
 * steps above all: many send the same request twice, or too early, and expect status 0 for it.
 */
import { expect, it } from 'vitest'
import { MEMBER_ORDER_STATE } from '@/features/shopOrders/types'
import { findDocument } from '../books/documents'
import { accountBalance } from '../books/money'
import { readStock } from '../books/stock'
import { readAccount } from '../finance/proxyAccount'
import { GOODS } from '../books/catalogue/seed/fixedGoods'
import { storeBaseConfig } from '../shop/baseConfig'
import { testShop } from '../testShop'
import { shopItself } from './actor'
import { toSaleOrder } from './convert'
import { readOrderLines, readShopOrder } from './read'
import type { SHOP_ORDERS } from './seed'
import { shopOrderSn } from './seed'

const PATH = '/admin/shop/wechat/memberOrders'

/**
 * The helpers belong to the shop made here, so an order from a second call shares nothing with the
 * first.
 */
function shopWith(name: keyof typeof SHOP_ORDERS) {
  const shop = testShop()
  const { db, asOwner } = shop
  const ordersSn = shopOrderSn(db, name)
  const act = (action: string, body?: object) =>
    asOwner(`${PATH}/${action}.ac?ordersSn=${ordersSn}`, body)
  const order = () => readShopOrder(db, ordersSn)
  // Converts in the name of the shop itself, without the endpoint, and returns the sale.
  const sell = () =>
    toSaleOrder(db, { ordersSns: [ordersSn], clientId: order().clientId }, shopItself(db), {
      sells: true,
    }).sale
  return { ...shop, ordersSn, act, order, sell }
}

it('a price changed before payment reaches the sale order', async () => {
  const { db, act, order, ordersSn, sell } = shopWith('onDelivery')
  const [chips, apples] = readOrderLines(db, [order().id])
  // The discount agrees with the prices: 88 percent of 12.5 is 11. The sale has to go by
  // truePrice.
  const repriced = [
    { id: chips?.id, price: 12.5, truePrice: 11, discount: 88 },
    { id: apples?.id, price: 8, truePrice: 8, discount: 100 },
  ]
  const change = { ordersSn, deliveryAmount: 6, memberOrdersDtList: repriced }
  expect(await act('confirmPaymentOffline')).toMatchObject({ statusCode: 1, object: {} })
  expect(await act('updateWithDeliveryPrice', change)).toMatchObject({ statusCode: 1 })
  // Of the 55, 6 are for delivery. The other 49 fit 3 × 11 + 2 × 8, the new true prices. Nothing
  // has been paid yet.
  expect(findDocument(db, sell().id)).toMatchObject({ needAmount: 55, realAmount: 0 })
  // After the sale the same change comes too late.
  expect((await act('updateWithDeliveryPrice', change)).statusCode).toBe(0)
})

it('where the shop converts by itself, accepting makes the sale order', async () => {
  const { db, act, order } = shopWith('onDelivery')
  // With this switch, confirming alone has to bring the order to delivery; sell is not called
  // here.
  storeBaseConfig(db, { autoTransferOrderStatus: 1 })
  expect(await act('confirmPaymentOffline')).toMatchObject({ object: { transferWay: 2 } })
  expect(order().state).toBe(MEMBER_ORDER_STATE.toDeliver)
})

it('a payment goes back once, also after the sale, and cancelling gives nothing back', async () => {
  const { db, asOwner, asSalesperson, order, sell } = shopWith('paid')
  // The sale comes first, to show that it does not stand in the way of a refund.
  sell()
  const { tradeSn, accountId } = order()
  const balance = () => accountBalance(db, accountId ?? 0)
  const collected = () => readAccount(db).balance
  // Both balances are taken before any attempt. The 59.5 must leave each of them just once,
  // although the refund is asked for three times: once without the right to it, once with success
  // and once too often.
  const [before, collectedBefore] = [balance(), collected()]
  const refund = `/admin/inner/pay/refundTrade.ac?tradeSn=${tradeSn}`
  expect((await asSalesperson(refund)).content).toContain('权限不足')
  expect((await asOwner(refund)).statusCode).toBe(1)
  expect((await asOwner(refund)).statusCode).toBe(0)
  expect(balance()).toBe(before - 59.5)
  expect(collected()).toBeCloseTo(collectedBefore - 59.5)

  // Needs an order that has not been refunded, hence another shop. Cancelling it changes the state
  // and leaves refundedAmount at 0.
  const other = shopWith('paid')
  expect((await other.act('destroyOrder')).statusCode).toBe(1)
  expect(other.order()).toMatchObject({ state: MEMBER_ORDER_STATE.cancelled, refundedAmount: 0 })
  expect((await other.act('destroyOrder')).statusCode).toBe(0)
})

it('a return gives goods and money back once', async () => {
  const { db, act, order, ordersSn, sell } = shopWith('paid')
  sell()
  const stock = () => readStock(db, [GOODS.chips.id])(GOODS.chips.id).number
  const before = stock()
  // The buyer's request is written straight into the table, as the shop's side only answers it.
  db.insert('memberOrderAfterSales', {
    afterSalesSn: 'SH1',
    orderId: order().id,
    createTime: Date.now(),
    afterSalesType: 'rejectAndRefund',
    reason: '包装破损',
  })
  expect(await act('orderRefundGet')).toMatchObject({
    object: { memberOrdersRefundVO: { reason: '包装破损' } },
  })
  const answer = { ordersSn, isRefuse: 0 }
  // The goods can't be taken back before the request itself is accepted, so the same answer fails
  // here and passes two steps later.
  expect((await act('confirmReciveBuyerReject', answer)).statusCode).toBe(0)
  expect((await act('confirmDealRefundOrder', answer)).statusCode).toBe(1)
  expect((await act('confirmReciveBuyerReject', answer)).statusCode).toBe(1)
  expect((await act('confirmReciveBuyerReject', answer)).statusCode).toBe(0)
  // The last, repeated receipt must add nothing: 3 packs and 59.5 in all, not twice that.
  expect([stock() - before, order().refundedAmount]).toEqual([3, 59.5])
})

it('an order is shipped once, and only after it became a sale', async () => {
  const { act, sell } = shopWith('unlinked')
  const shipping = { logisticsType: 4, shippingList: [{ itemDesc: '薯片' }] }
  // The order has no sale yet, so shipping is refused; after sell() the same body goes through
  // once.
  expect((await act('shipping', shipping)).statusCode).toBe(0)
  sell()
  expect((await act('shipping', shipping)).statusCode).toBe(1)
  expect((await act('shipping', shipping)).statusCode).toBe(0)
})

it('home counts as many orders to confirm as their list has', async () => {
  const { asOwner } = testShop()
  const overview = '/admin/inner/report/overview/microMallOverview.ac'
  const { records } = await asOwner<{ records: number }>(`${PATH}/memberOrdersListJSON.ac`, {
    state: MEMBER_ORDER_STATE.toConfirm,
  })
  // Beginning at 0 lets the overview count orders of any age, as the list does, which is asked for
  // by state alone.
  expect((await asOwner(overview, { beginTime: 0 })).object).toMatchObject({
    unConfirmedOrderNumber: records,
  })
})
