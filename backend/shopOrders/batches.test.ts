/*
 * Tests the two ways of selling many member orders in one call: one sale for each order, and one
 * sale for all orders of a buyer. Both tests read the orders back from the database and then
 * repeat the call, to show that nothing is sold twice.
 */
import { expect, it } from 'vitest'
import type { ConvertedOrder, SoldBatch } from '@/features/shopOrders/conversionTypes'
import { MEMBER_ORDER_STATE } from '@/features/shopOrders/types'
import type { Envelope } from '@/foundation/core/http/replies'
import { readDocument } from '../books/documents'
import { testShop } from '../testShop'
import { readShopOrder } from './read'
import { shopOrderSn } from './seed'

const PATH = '/admin/shop/wechat/memberOrders'

it('sells many orders at once, and tells which are drafts and which stay as they were', async () => {
  const { db, asOwner, asSalesperson } = testShop()
  // One order for each outcome: a sale, a draft for lack of stock, and a refusal because it is not
  // waiting to be confirmed. The names taken from the list below follow this order.
  const sent = (['paid', 'short', 'onDelivery'] as const).map((name) => {
    const { ordersSn, clientId, salerId } = readShopOrder(db, shopOrderSn(db, name))
    return { ordersSn, clientId: clientId ?? '', salerId }
  })
  const [paid = '', short = '', waiting = ''] = sent.map(({ ordersSn }) => ordersSn)
  const sell = () => asOwner<Envelope<SoldBatch>>(`${PATH}/batchTransToWoutOrder.ac`, sent)
  const { object } = await sell()
  expect(object).toMatchObject({ successNum: 1, understockNum: 1, failNum: 1 })
  expect(object.understockMap).toEqual({ [short]: expect.stringContaining('库存不足') })
  expect(object.failMap).toEqual({ [waiting]: expect.stringContaining('不是待确认状态') })
  expect(readShopOrder(db, paid).state).toBe(MEMBER_ORDER_STATE.toReceive)
  // All three fail now. The understocked order is among them, so the first call had converted it
  // as well, though only to a draft.
  expect((await sell()).object).toMatchObject({ successNum: 0, failNum: 3 })
  expect((await asSalesperson(`${PATH}/batchTransToWoutOrder.ac`, sent)).statusCode).toBe(0)
})

it("makes one sale of a buyer's orders, with the delivery that was chosen", async () => {
  const { db, asOwner } = testShop()
  const own = [
    readShopOrder(db, shopOrderSn(db, 'paid')),
    readShopOrder(db, shopOrderSn(db, 'elsewhere')),
  ]
  const [first, second] = own
  const members = await asOwner<Envelope<{ rows: number[] }>>(
    `${PATH}/queryMemberIdList.ac?page=1`,
    {
      clientName: first?.clientName,
      beginTime: null,
      endTime: null,
    },
  )
  expect(members.object.rows).toEqual([first?.memberId])

  // The delivery is taken from the second order, while the client and the member come from the
  // first.
  const info = {
    clientId: first?.clientId,
    memberId: first?.memberId,
    salerId: null,
    deliveryType: 1,
    ordersSns: own.map(({ ordersSn }) => ordersSn),
    deliveryOrdersSn: second?.ordersSn,
  }
  const merge = (...transInfos: object[]) =>
    asOwner<Envelope<ConvertedOrder[]>>(`${PATH}/batchTransToWoutOrderMergeByClient.ac`, {
      transInfos,
    })
  // A member id that is one too high fits neither order. The refusal must leave both untouched,
  // since the next call sells them.
  expect((await merge({ ...info, memberId: 1 + Number(first?.memberId) })).content).toContain(
    '同一买家',
  )
  const { object } = await merge(info)
  expect(object).toMatchObject([{ order: { state: 2 } }])
  const sn = object[0]?.orderSn
  // The single document asks for 59.5 + 40 = 99.5, covering both orders.
  expect(readDocument(db, sn ?? '').needAmount).toBe(59.5 + 5 * 8)
  // Both orders point to the same sale, which shows that they were merged and not sold one by one.
  expect(own.map(({ ordersSn }) => readShopOrder(db, ordersSn).wholesaleOrdersSn)).toEqual([sn, sn])
  expect((await merge(info)).statusCode).toBe(0)
})
