/*
 * Exercises the marketplace endpoints through a test shop with seeded shops and orders, from the
 * request down to the database. The cases cover converting an order into a sale, sending it with a
 * number, filtering the list, and saving and deleting shops. Each case builds a marketplace of its
 * own, so what one changes isn't seen by the next.
 */
import { expect, it } from 'vitest'
import type { EshopOrder, EshopRecord, EshopRow } from '@/features/shopOrders/marketplace/types'
import type { Envelope, RowsPage } from '@/foundation/core/http/replies'
import { GOODS } from '../../books/catalogue/seed/fixedGoods'
import { DELIVERY_COMPANIES } from '../../delivery/shipping/seed'
import { testShop } from '../../testShop'
import { type ESHOP_ORDERS, eshopOrderId, ESHOPS } from './seed'

const PATH = '/admin/ecommerce'

/**
 * Seeded orders are addressed by name and resolved to their ids here, so the cases don't depend on
 * the order of seeding.
 */
function marketplace() {
  const { db, asOwner } = testShop()
  const idOf = (name: keyof typeof ESHOP_ORDERS) => eshopOrderId(db, name)
  const act = (action: string, id: number) => asOwner(`${PATH}/order/${action}.ac?id=${id}`)
  const read = async (id: number) =>
    (await asOwner<Envelope<EshopOrder>>(`${PATH}/order/eshopOrderGet.ac?id=${id}`)).object
  return { db, asOwner, idOf, act, read }
}

it('an order whose goods are linked becomes one draft sale, and can then not be deleted', async () => {
  const { db, asOwner, idOf, act, read } = marketplace()
  const id = idOf('unlinked')
  // One line of this order has no link yet, which is enough to refuse all of it.
  expect((await act('transToWholesaleOrder', id)).content).toContain('尚未关联')

  const { eshopOrderVO, eshopOrderDtVOList } = await read(id)
  const open = eshopOrderDtVOList.find(({ eshopGoodsMapVO }) => !eshopGoodsMapVO)
  // The eshopId goes out as text, though it is stored as a number, since the endpoint accepts
  // either and converts it.
  await asOwner(`${PATH}/good/saveGoodsMap.ac`, {
    eshopId: String(eshopOrderVO.eshopId),
    innerGoodsKey: GOODS.candle.goodsSn,
    thirdGoodsId: open?.thirdGoodsId,
    thirdGoodsSkuid: '',
  })
  expect((await act('transToWholesaleOrder', id)).statusCode).toBe(1)
  // The same call as before now fails, because the first one left a sale behind.
  expect((await act('transToWholesaleOrder', id)).content).toBe('订单已转销售单')
  const sql = `
    SELECT state, totalAmount, documentPayments.amount AS paid FROM documents
    JOIN eshopOrders ON eshopOrders.documentId = documents.id
    JOIN documentPayments ON documentPayments.documentId = documents.id`
  // Two chips and four candles make up the order, so the candle's price counts although its link
  // was added during the test.
  const amount = 2 * GOODS.chips.price + 4 * GOODS.candle.price
  // A single row shows that there is one sale with one payment, as a second of either would add a
  // row to the join.
  expect(db.all(sql)).toEqual([{ state: 1, totalAmount: amount, paid: amount }])

  // One converted order blocks the batch. The other must still be readable afterwards, which shows
  // that nothing was deleted halfway.
  const both = [id, idOf('linked')]
  expect((await asOwner(`${PATH}/order/eshopOrderDeleteBatch.ac`, both)).statusCode).toBe(0)
  expect((await read(idOf('linked'))).eshopOrderVO.id).toBe(idOf('linked'))
})

it('an order is sent once, when paid, with a number of its own', async () => {
  const { asOwner, idOf, act, read } = marketplace()
  const id = idOf('linked')
  expect((await act('sendEshopOrder', id)).content).toBe('物流单号不能为空')
  // The number is sent as a JSON number and must come back as the text '12345'.
  const number = { orderId: id, deliveryType: 4, deliveryId: DELIVERY_COMPANIES.freight.id }
  const numbered = [{ ...number, deliverySn: 12345, logisticsCompanyCode: 'DBL' }]
  await asOwner(`${PATH}/order/updateDeliveryInfo.ac`, numbered)
  expect((await read(id)).eshopOrderDeliveryVO.deliverySn).toBe('12345')
  expect((await act('sendEshopOrder', id)).statusCode).toBe(1)
  expect((await act('sendEshopOrder', id)).content).toBe('订单已发货')
  expect((await act('sendEshopOrder', idOf('unpaid'))).content).toContain('待发货')
  const save = (deliverySn: string) =>
    asOwner(`${PATH}/order/saveOrderSale.ac`, {
      eshopOrderVO: { id },
      eshopOrderDeliveryVO: { deliverySn },
    })
  // After sending, saving the same number again passes, while another number gives status code 2.
  expect([(await save('12345')).statusCode, (await save('12346')).statusCode]).toEqual([1, 2])
})

// A filter of 0 has to narrow the list, not count as missing, and an empty shopType must match all
// types.
it('the list filters by yes and no alike', async () => {
  const { asOwner } = marketplace()
  const count = async (query: string) => {
    const path = `${PATH}/order/eshopOrderListJSON.ac?${query}`
    return (await asOwner<RowsPage<{ isSend: number }>>(path)).rows.length
  }
  expect(await count('isRefund=1')).toBe(1)
  expect(await count('isSend=0&status=WAIT_BUYER_PAY&shopType=')).toBe(1)
  expect(await count('isSend=1&status=WAIT_BUYER_PAY')).toBe(0)
})

it('a shop keeps its own name and account, and stays while it has orders', async () => {
  const { asOwner } = marketplace()
  const { id, name } = ESHOPS.taobao
  const isValid = (query: string) => asOwner(`${PATH}/eshop/eshopIsUnique.ac?${query}`)
  // The shop's own id is left out of the comparison, so keeping its name is valid. Without an id
  // the same name is taken.
  expect(await isValid(`eshopId=${id}&newName=${name}`)).toEqual({ isValid: true })
  expect(await isValid(`eshopId=&newName=${name}`)).toEqual({ isValid: false })
  expect((await asOwner(`${PATH}/eshop/eshopDelete.ac?id=${id}`)).statusCode).toBe(0)

  const path = `${PATH}/eshop/eshopSaveOrUpdate.ac`
  const eshopVO = { name: '新店', shopType: 'taobao', accountId: '', inUse: 1 }
  const saved = await asOwner<Envelope<EshopRecord>>(path, { eshopVO })
  // The switch isAutoTrans wasn't sent, and comes back as 0.
  expect(saved.object.eshopVO).toMatchObject({ name: '新店', inUse: 1, isAutoTrans: 0 })
  const bad = { eshopVO, eshopSendAddressVO: { telphone: '0571-8800' } }
  expect((await asOwner(path, bad)).statusCode).toBe(0)
  // The new shop has no orders, so it can go, which brings the list back to the two seeded shops.
  await asOwner(`${PATH}/eshop/eshopDelete.ac?id=${saved.object.eshopVO.id}`)
  const { rows } = await asOwner<RowsPage<EshopRow>>(`${PATH}/eshop/eshopListJSON.ac`)
  expect(rows).toHaveLength(2)
})
