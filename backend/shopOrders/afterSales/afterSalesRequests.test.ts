/*
 * Takes seeded after-sales requests through the endpoints that decide them, and checks the list
 * filters. shopWith builds a fresh shop and binds act and read to one request, chosen by its name
 * in AFTER_SALES, so the calls within a test build on each other's state. Refused calls show as
 * statusCode 0 or by their message, and they must leave the request as it was for the next step.
 */
import { expect, it } from 'vitest'
import { AFTER_SALES_STATE, type AfterSalesDetail } from '@/features/shopOrders/afterSalesTypes'
import type { Envelope, RowsPage } from '@/foundation/core/http/replies'
import { readDocument } from '../../books/documents'
import { ACCOUNTS } from '../../session/accounts'
import { returnAddressOf } from '../../shop/front'
import { testShop } from '../../testShop'
import { AFTER_SALES, afterSalesSnOf } from './afterSalesSeed'
import { readShopOrder } from '../read'

const PATH = '/memberOrdersAfterSales'

function shopWith(name: keyof typeof AFTER_SALES) {
  const shop = testShop()
  const afterSalesSn = afterSalesSnOf(shop.db, name)
  const act = (action: string, sent?: object) =>
    shop.asOwner(`${PATH}/${action}.ac`, { afterSalesSn, ...sent })
  const read = async () => {
    const path = `${PATH}/getMemberOrdersAfterSalesDetail.ac?afterSalesSn=${afterSalesSn}`
    return (await shop.asOwner<Envelope<AfterSalesDetail>>(path)).object
  }
  return { ...shop, afterSalesSn, act, read }
}

it('a return is agreed to with the address of today, and gives the money back once', async () => {
  const { db, act, read } = shopWith('toReturn')
  // Goods have to come back for this request, so it cannot be refunded before the return is agreed
  // to.
  expect((await act('approveRefund')).statusCode).toBe(0)
  const address = returnAddressOf(db)
  // The id is right and only the lock version is old, so this reaches the version check and not
  // the one for a missing address.
  const stale = { ...address, optimisticLockVersion: 0 }
  expect((await act('approveAfterSalesApply', stale)).content).toContain('已被其他账号修改')
  expect((await act('approveAfterSalesApply', address)).statusCode).toBe(1)
  expect((await read()).memberOrdersAfterSalesVO).toMatchObject({
    afterSalesState: AFTER_SALES_STATE.waitsForParcel,
    sellerToPoint: address?.sellerToPoint,
  })

  // The salesperson is checked before any money moves, which is why the next call can still refund
  // the same request.
  expect((await act('approveRefund', { salerId: 999 })).content).toContain('销售员')
  const salerId = ACCOUNTS.salesperson.id
  expect((await act('approveRefund', { salerId })).statusCode).toBe(1)
  const { memberOrdersAfterSalesVO: done, ...detail } = await read()
  const order = readShopOrder(db, done.ordersSn)
  expect(done).toMatchObject({ afterSalesState: 6, refundAmount: order.refundedAmount })
  expect(order.refundedAmount).toBeGreaterThan(0)
  const [returned] = detail.memberOrdersAfterSalesRelationDTO.businessList
  expect(returned?.kind).toBe('1')
  expect(readDocument(db, returned?.businessSn ?? '').salerId).toBe(salerId)
  // The request is completed by now, and that state is not among those a refund accepts, so no
  // second refund is made.
  expect((await act('approveRefund')).statusCode).toBe(0)
})

it('a refund without goods needs no return, and a refused request is closed with its reason', async () => {
  const { db, act, read } = shopWith('toRefund')
  expect((await act('approveAfterSalesApply', returnAddressOf(db))).content).toContain('仅退款')
  // Zero counts as no reason given. The request stays open, and the same call with reason 2 then
  // closes it.
  expect((await act('refuseAfterSalesApply', { refuseReason: 0 })).statusCode).toBe(0)
  expect((await act('refuseAfterSalesApply', { refuseReason: 2 })).statusCode).toBe(1)
  expect((await read()).memberOrdersAfterSalesVO).toMatchObject({
    afterSalesState: -1,
    refuseReason: 2,
  })
  expect((await act('approveRefund')).statusCode).toBe(0)
})

it('a refund online completes the request for it', async () => {
  const { db, asOwner, act, read } = shopWith('toRefund')
  // This amount is worked out from the order while the request is open. The reply after the refund
  // shows the stored one, so their equality proves that it was taken before the money went back.
  const { ordersSn, refundAmount } = (await read()).memberOrdersAfterSalesVO
  const { tradeSn } = readShopOrder(db, ordersSn)
  // The call names only the trade. The open request is found through the order, by onRefunded of
  // the tradeKeeper.
  await asOwner(`/admin/inner/pay/refundTrade.ac?tradeSn=${tradeSn}`)
  expect((await read()).memberOrdersAfterSalesVO).toMatchObject({
    afterSalesState: AFTER_SALES_STATE.completed,
    refundAmount,
  })
  expect((await act('approveRefund')).content).toContain('已处理')
})

it('lists every seeded request, and those in the states asked for', async () => {
  const { asOwner } = testShop()
  const count = async (query: object) => {
    const path = `${PATH}/queryAfterSalesForManage.ac`
    return (await asOwner<Envelope<RowsPage<unknown>>>(path, query)).object.rows?.length
  }
  // A page of 50 has room for all the seeded requests, so the count is not cut off by paging.
  expect(await count({ pageSize: 50 })).toBe(Object.keys(AFTER_SALES).length)
  // These are the failed and the refunding request, one each.
  expect(await count({ afterSalesStateStr: '4,5' })).toBe(2)
  expect(await count({ afterSalesType: 'refund', afterSalesStateStr: '1' })).toBe(1)
  expect(await count({ deliverySn: AFTER_SALES.arrived.deliverySn })).toBe(1)
})
