/*
 * Checks the conversion of shop orders into sale orders, and what happens to the money afterwards.
 * Most cases take a seeded order from shopWith, convert it, and then refund, revoke or edit the
 * sale. They compare the sale, the state of the shop order and the account balances, which have to
 * agree after each of these steps. The seeded orders differ in how they were paid and whether
 * stock suffices: 'paid' came in through WeChat, 'elsewhere' from the buyer's balance, and 'short'
 * is paid on delivery and lacks stock.
 */
import { expect, it } from 'vitest'
import { MEMBER_ORDER_STATE } from '@/features/shopOrders/types'
import {
  balanceAccountId,
  findDocument,
  readDocument,
  replaceDocument,
  revokeDocument,
} from '../books/documents'
import { accountBalance } from '../books/money'
import { CLIENTS, SETTLEMENT_ACCOUNTS, STOREHOUSES, STORES } from '../books/seed/fixed'
import { STATE } from '../books/types'
import { DELIVERY_COMPANIES } from '../delivery/shipping/seed'
import { storeShopDocument } from '../shop/documents'
import { payConfigOf } from '../shop/payments'
import { testShop } from '../testShop'
import { shopItself } from './actor'
import { toSaleOrder } from './convert'
import { giveBack } from './money'
import { readShopOrder } from './read'
import type { SHOP_ORDERS } from './seed'
import { shopOrderSn } from './seed'

/**
 * A fresh shop for each test. `order` is a function because it must read the row anew after each
 * change, while the client is taken once, as the order stood at the start.
 */
function shopWith(name: keyof typeof SHOP_ORDERS) {
  const { db, asOwner } = testShop()
  const ordersSn = shopOrderSn(db, name)
  const order = () => readShopOrder(db, ordersSn)
  const { clientId } = order()
  const convert = (options?: { sells: boolean }) =>
    toSaleOrder(db, { ordersSns: [ordersSn], clientId }, shopItself(db), options)
  return { db, asOwner, ordersSn, order, convert }
}

// The goods come to 53.5 and the freight of 6 becomes other cost, so 59.5 is due, and the buyer
// has paid just that.
it('a shop order becomes one sale order with its prices, freight, payment and parcel', async () => {
  const { db, asOwner, ordersSn, order, convert } = shopWith('paid')
  const { sale } = convert()
  expect(findDocument(db, sale.id)).toMatchObject({
    state: 1,
    clientId: order().clientId,
    totalAmount: 53.5,
    otherCost: 6,
    needAmount: 59.5,
    realAmount: 59.5,
  })
  expect(order()).toMatchObject({
    state: MEMBER_ORDER_STATE.toDeliver,
    wholesaleOrdersSn: sale.ordersSn,
  })
  const parcels = `/admin/inner/express/getExpressOrderListJSON.ac?businessStatus=1&memberOrdersSn=${ordersSn}`
  expect(await asOwner(parcels)).toMatchObject({
    rows: [{ deliverySn: '', deliveryCompanyId: DELIVERY_COMPANIES.freight.id }],
  })
  // The first conversion moved the order on from waiting, and toSaleOrder takes no order in
  // another state.
  expect(() => convert()).toThrow('不能转为销售单')

  // Deleting the draft also has to undo the link, or the shop order would point to a sale that is
  // gone.
  await asOwner(`/admin/inner/sale/orderDelete.ac?ordersSn=${sale.ordersSn}`)
  expect(order()).toMatchObject({ state: MEMBER_ORDER_STATE.cancelled, wholesaleOrdersSn: '' })
})

// Each row changes the first line of the order, then names the price, discount and, where it
// matters, true price expected on the sale. The agreed true price leads: 12.5 at 95% gives a price
// of 13.16, whatever list price the order had. The flash sale needs its 99 kept as such, since 129
// at 76.74% would come to 98.99.
it.each([
  // Wang always has 95%, so 13.16 comes to the 12.50 that she has agreed on.
  ['in her own discount', CLIENTS.member.id, { price: 20 }, [13.16, 95, 12.5]],
  ['at her usual price, where that comes to it', CLIENTS.member.id, { truePrice: 6.18 }, [6.5, 95]],
  ['as it is for a client without discount', CLIENTS.plain.id, { price: 20 }, [12.5, 100]],
  ['as it is for nobody', 0, { price: 20 }, [12.5, 100]],
  ['in its promotion', CLIENTS.member.id, { price: 25, promotionDiscount: 50 }, [25, 50, 12.5]],
  [
    'in a flash sale, whose price is no whole percentage',
    CLIENTS.member.id,
    { price: 129, truePrice: 99, promotionDiscount: 76.74 },
    [129, 76.74, 99],
  ],
  ['without a promotion that it left', CLIENTS.member.id, { promotionDiscount: 50 }, [13.16, 95]],
])('keeps an agreed price %s', (_, clientId, ordered, [price, discount, truePrice]) => {
  // The rows were seeded in order, so the lowest id is the first line, the same one that is looked
  // at in the sale.
  const { db, ordersSn, order } = shopWith('paid')
  const sql = 'SELECT id FROM memberOrderLines WHERE orderId = ? ORDER BY id'
  db.update('memberOrderLines', db.value<number>(sql, order().id) ?? 0, ordered)
  const { sale } = toSaleOrder(db, { ordersSns: [ordersSn], clientId }, shopItself(db))
  expect(sale.lines[0]).toMatchObject({ price, discount, ...(truePrice && { truePrice }) })
})

// Money in hand belongs to one client. When the sale is for somebody else, paymentsOf books 0 in
// the usual cash account instead of the 40. Payment on delivery has brought in nothing yet, but
// its account is still named, with 0.
it.each([
  ['has come in', 'paid', CLIENTS.member.id, ['微信收款', 59.5]],
  ["is in the buyer's hand", 'elsewhere', CLIENTS.member.id, ['余额支付', 40]],
  ["is in the hand of a buyer who is not the sale's client", 'elsewhere', 0, ['现金', 0]],
  ['comes on delivery', 'short', CLIENTS.vip.id, ['支付宝', 0]],
] as const)('books the money that %s', (_, name, clientId, paid) => {
  const { db, ordersSn } = shopWith(name)
  // Alipay is set as the account for payment on delivery, so that the last row can tell the shop's
  // setting from the usual cash account.
  const codDefaultAccountId = SETTLEMENT_ACCOUNTS.alipay.id
  storeShopDocument(db, 'payConfig', { ...payConfigOf(db), codDefaultAccountId })
  const { sale } = toSaleOrder(db, { ordersSns: [ordersSn], clientId }, shopItself(db))
  const nameOf = (id: number) => db.value('SELECT name FROM accounts WHERE id = ?', id)
  expect(sale.payments.map((pay) => [nameOf(pay.accountId), pay.amount])).toEqual([paid])
})

// The scope narrows the choice to the southern store. Without it, usualStorehouse would take the
// first warehouse in use of the whole shop.
it('sells from a warehouse of whoever converts where the shop has set none', () => {
  const { db, ordersSn } = shopWith('paid')
  const manager = { ...shopItself(db), scope: { edit: STORES.south.id } }
  const { sale } = toSaleOrder(db, { ordersSns: [ordersSn] }, manager)
  expect(sale.storehouseId).toBe(STOREHOUSES.south.id)
})

// The added account has type 4 as well, so the type alone does not decide. usualAccount takes
// accounts of the warehouse's store or of no store, and puts those of no store first.
it("takes a buyer's WeChat payment into that account where the shop has set none", async () => {
  const { db, asOwner, convert } = shopWith('paid')
  db.run('UPDATE shopPaymentDefaults SET accountId = NULL')
  const added = { name: '城南微信', accountType: 4, showOrder: 100, status: 1, storeId: 2 }
  await asOwner('/admin/inner/finance/account/accountSaveOrUpdate.ac', added)
  const { payments } = readDocument(db, convert().sale.id)
  expect(payments).toMatchObject([{ accountId: SETTLEMENT_ACCOUNTS.wechat.id }])
})

// Balance payments go to the balance account without a look at whether it is in use, so the first
// sale is booked. A WeChat payment does need its account open, and is refused rather than moved to
// cash.
it('never takes for cash what came into an account that was closed', () => {
  const { db, convert } = shopWith('elsewhere')
  db.run("UPDATE accounts SET status = 0 WHERE name IN ('余额支付', '微信收款')")
  const { sale } = convert({ sells: true })
  const accountId = balanceAccountId(db)
  expect(sale).toMatchObject({ state: 2, payments: [{ accountId, amount: 40 }] })

  const ordersSns = [shopOrderSn(db, 'paid')]
  // A string given to toThrow need only be part of the message, so this holds for either refusal
  // about a closed account in defaultsOf.
  expect(() => toSaleOrder(db, { ordersSns }, shopItself(db))).toThrow('结算账户已停用')
})

// Selling at once books the sale as state 2, and the shop order's state follows its sale: first to
// receipt, then to cancelled.
it('one that is sold at once waits for its buyer, until its sale is revoked', () => {
  const { db, order, convert } = shopWith('paid')
  const { sale, problem } = convert({ sells: true })
  expect([sale.state, problem, order().state]).toEqual([2, undefined, MEMBER_ORDER_STATE.toReceive])
  revokeDocument(db, readDocument(db, sale.id), shopItself(db))
  expect(order().state).toBe(MEMBER_ORDER_STATE.cancelled)
})

// One sale holds 59.5 from the first order and 40 from the second. Each return must bring back its
// own order's share, though both name the same sale as their source.
it('gives back what an order brought into a merged sale, and nothing that came back before', () => {
  const { db, order } = shopWith('paid')
  const other = () => readShopOrder(db, shopOrderSn(db, 'elsewhere'))
  const ordersSns = [order().ordersSn, other().ordersSn]
  const actor = shopItself(db)
  const { sale } = toSaleOrder(db, { ordersSns, clientId: order().clientId }, actor, {
    sells: true,
  })
  const comesBack = (id?: number) => readDocument(db, id ?? 0)
  // The after-sales record ties a return document to its shop order. With it, the first return no
  // longer counts as one made by hand, and the second order can be refunded.
  const requestOf = (documentId: number) => ({
    afterSalesSn: `SH-${documentId}`,
    orderId: order().id,
    documentId,
    afterSalesType: 'rejectAndRefund',
    createTime: 0,
  })
  const first = giveBack(db, order(), actor, { withGoods: true }) ?? 0
  expect(comesBack(first)).toMatchObject({
    needAmount: -59.5,
    realAmount: -59.5,
    scoreChange: -53,
  })
  expect(comesBack(first).lines).toHaveLength(2)
  // Until a request stands behind it, it is a return made by hand.
  expect(() => giveBack(db, other(), actor)).toThrow('请先撤销关联的退货单')
  db.insert('memberOrderAfterSales', requestOf(first))
  const second = giveBack(db, other(), actor, { withGoods: true })
  expect(comesBack(second)).toMatchObject({
    needAmount: -40,
    scoreChange: -40,
    sourceId: sale.id,
  })
  expect(() => giveBack(db, order(), actor)).toThrow('已退款')
})

// The order is turned into an unpaid one, so the sale is booked with a payment of 0. Whether it
// then counts as paid depends on what the client already has with the shop.
it.each([
  ['is paid once her money in hand has paid the sale', CLIENTS.prepaid.id, 1],
  ['is not paid while the sale is owed', CLIENTS.debtor.id, 0],
])('an order on delivery %s', async (_, clientId, paymentStatus) => {
  const { db, asOwner, ordersSn, order } = shopWith('elsewhere')
  db.update('memberOrders', order().id, { paymentType: 'cod', paymentStatus: 0, tradeSn: '' })
  toSaleOrder(db, { ordersSns: [ordersSn], clientId }, shopItself(db), { sells: true })
  const path = '/admin/shop/wechat/memberOrders/memberOrdersGet.ac'
  expect(await asOwner(`${path}?ordersSn=${ordersSn}`)).toMatchObject({ object: { paymentStatus } })
})

// The notes are joined in the order of the numbers given. requestOf leaves out blank notes and
// repeats equal ones once.
it('a merged sale has what was noted on each of its orders', () => {
  const { db } = testShop()
  const ordersSns = [shopOrderSn(db, 'paid'), shopOrderSn(db, 'elsewhere')]
  const { sale } = toSaleOrder(db, { ordersSns }, shopItself(db))
  expect(sale.remark).toBe('老客户，多送一包试吃；寄到公司')
})

// The sale brings in 59.5 and the refund takes it out. Revoking the sale must not take it out a
// second time, which would leave the total 59.5 too low.
it('a revoked sale takes no money that its buyer has back already', () => {
  const { db, order, convert } = shopWith('paid')
  const actor = shopItself(db)
  // This is the sum over all accounts, so money in the wrong account would not show here. It is
  // compared loosely because sums of fractions need not be exact.
  const balance = () => db.value<number>('SELECT total(balance) FROM accountBalances') ?? 0
  const before = balance()
  const { sale } = convert({ sells: true })
  giveBack(db, order(), actor)
  expect(balance()).toBeCloseTo(before)
  revokeDocument(db, readDocument(db, sale.id), actor)
  expect(balance()).toBeCloseTo(before)
})

// The 59.5 came in through WeChat, but an edit of the sale moves it to the bank. The refund has to
// leave from the bank: taken from WeChat, it would put one account 59.5 too low and the other as
// much too high.
it.each([
  ['a draft', false, false],
  ['a sale', true, false],
  ['a sale, with its goods', true, true],
])('a refund of %s leaves the account that the money was moved to', (_, sells, withGoods) => {
  const { db, order } = shopWith('paid')
  const actor = shopItself(db)
  const { wechat, bank } = SETTLEMENT_ACCOUNTS
  const balances = () => [wechat, bank].map(({ id }) => accountBalance(db, id))
  const before = balances()
  const ordersSns = [order().ordersSn, shopOrderSn(db, 'elsewhere')]
  const conversion = { ordersSns, clientId: order().clientId }
  const { sale } = toSaleOrder(db, conversion, actor, { sells })
  const payments = [
    { accountId: balanceAccountId(db) ?? 0, amount: 40 },
    { accountId: bank.id, amount: 59.5 },
  ]
  replaceDocument(db, sale, { ...sale, payments }, actor)
  giveBack(db, order(), actor, { withGoods })
  // The sale is read again because the refund may have changed it, and saving the older copy would
  // undo that. Booking it now lets the draft case move its money too, so all three rows can be
  // held to the same balances.
  const refunded = readDocument(db, sale.id)
  replaceDocument(db, refunded, { ...refunded, state: STATE.booked }, actor)
  expect(balances()).toEqual(before)
})

// The flow is counted after the conversion, so that only entries made by the refund could change
// it. The 40 is still noted on the order as refunded.
it("gives back what came from the buyer's balance, and no money", () => {
  const { db, order, convert } = shopWith('elsewhere')
  const flow = () => db.value('SELECT count(*) FROM accountFlow')
  convert({ sells: true })
  const before = flow()
  giveBack(db, order(), shopItself(db))
  expect([order().refundedAmount, flow()]).toEqual([40, before])
})

// Without a trade number the refund is bounded by what the booked sale holds. The order comes to
// 59.5 but the sale was cut to 22, so the smaller, 22, goes back. A refunded amount on the order
// then bars another refund, even once the sale is revoked.
it('gives back by hand no more than the sale still holds of it', () => {
  const { db, order, convert } = shopWith('paid')
  db.update('memberOrders', order().id, { tradeSn: '' })
  const { sale } = convert({ sells: true })
  const [payment] = sale.payments
  const payments = [{ ...payment!, amount: 22 }]
  replaceDocument(db, sale, { ...sale, needAmount: 22, payments }, shopItself(db))
  giveBack(db, order(), shopItself(db))
  expect(order().refundedAmount).toBe(22)
  expect(() => giveBack(db, order(), shopItself(db))).toThrow('已退款')
  revokeDocument(db, readDocument(db, sale.id), shopItself(db))
  expect(() => giveBack(db, order(), shopItself(db))).toThrow('已退款')
})

// The refund has already given back the whole 59.5, so a return by hand may take in goods but pay
// out nothing: 53.5 is refused and 0 goes through.
it('what was refunded is not paid out again by a return made by hand', async () => {
  const { db, asOwner, order, convert } = shopWith('paid')
  const { sale } = convert({ sells: true })
  giveBack(db, order(), shopItself(db))
  const { clientId, storehouseId: depotId, ordersSn: sourceSn, lines, payments } = sale
  const saleGoods = lines.map(({ goodsId: goodId, unitId, unitQuantity, price }) => ({
    goodId,
    unitId,
    unitQuantity,
    price,
    truePrice: price,
    discount: 100,
    type: 2,
    isGift: 0,
    remark: '',
    serialNos: [],
  }))
  const header = { remark: '', otherCost: 0, wipeZero: 0, promotionAmount: 0, clientName: '' }
  // Only the amount differs between the two calls, which shows that the refusal is about the money
  // and not the goods.
  const save = (amount: number) =>
    asOwner('/admin/inner/sale/rejectWholesaleOrdersSave.ac', {
      saveType: 'confirm',
      saleGoods,
      saleCombinedPays: [{ accountId: payments[0]?.accountId, type: 'cash', amount }],
      order: { ...header, clientId, depotId, sourceSn, businessTime: Date.now() },
    })
  expect(await save(53.5)).toMatchObject({ content: '商城订单已退款¥59.5，实退金额不能超过¥0' })
  expect(await save(0)).toMatchObject({ statusCode: 1 })
})

// The attempt to sell is taken back and a draft saved in its place. The shop order moves on to
// delivery all the same, and the reason comes back as `problem` instead of being thrown.
it('short stock leaves a draft, and says of what', () => {
  const { order, convert } = shopWith('short')
  const { sale, problem } = convert({ sells: true })
  expect([sale.state, order().state]).toEqual([1, MEMBER_ORDER_STATE.toDeliver])
  expect(problem).toContain('库存不足')
})
