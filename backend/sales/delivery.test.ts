/*
 * Checks, through requests to a test shop, how the delivery details of a wholesale sale become an
 * express order, when that order gets its waybill number, and what may be changed afterwards. Each
 * test builds its own shop with counter(), sells one pack of chips through sell(), and looks at
 * the outcome from two sides: parcel() reads the stored express order, deliveryOf() the sale as an
 * editor would receive it. Numbers are issued by subscribing, which happens by itself when the
 * goods leave and can also be requested.
 */
import { expect, it } from 'vitest'
import type { Delivery } from '@/domain/documents/delivery/types'
import type { Envelope } from '@/foundation/core/http/replies'
import { GOODS } from '../books/catalogue/seed/fixedGoods'
import { CLIENTS, SETTLEMENT_ACCOUNTS } from '../books/seed/fixed'
import { ACCREDIT, setAccredit } from '../delivery/shipping/courier'
import { findExpressOrder } from '../delivery/shipping/expressOrders'
import { DELIVERY_COMPANIES, SENDERS } from '../delivery/shipping/seed'
import { PAY_CODES } from '../documents/trades'
import { writeSetting } from '../frame/settings'
import { ACCOUNTS } from '../session/accounts'
import { grantOnly } from '../session/rights'
import { testShop } from '../testShop'

const { freight, zto } = DELIVERY_COMPANIES
/**
 * Type 5 together with the zto company is the combination that gets a number. Tests spread this
 * object and override single fields: type 4 for a parcel without an issued number, type 1 for a
 * sale that has no express order.
 */
const WAYBILL: Delivery = {
  deliveryType: 5,
  deliveryId: zto.id,
  contact: '李梅',
  contactNumber: '13812345678',
  recipientProvincesId: 440000,
  recipientCityId: 440300,
  toPoint: '科技园路1号',
}
const SUBSCRIBE = '/admin/inner/express/subscribeExpressOrder.ac'
const CHANGE = '/admin/inner/delivery/orderDeliverySave.ac'

/**
 * Gives a test its own shop, with two helpers added to the shop's own. A sale is booked and unpaid
 * unless the caller passes another saveType or payments; 'insert' saves it as a draft.
 */
function counter() {
  const shop = testShop()
  const { id: goodId, unitId, price } = GOODS.chips
  async function sell(orderDelivery: Delivery, saveType = 'confirm', pays: object[] = []) {
    const reply = await shop.asOwner<Envelope<{ ordersSn: string } | undefined>>(
      '/admin/inner/sale/wholesaleOrdersSave.ac',
      {
        saveType,
        order: {
          clientId: CLIENTS.plain.id,
          clientName: '',
          depotId: 1,
          businessTime: Date.now(),
          remark: '',
          otherCost: 0,
          wipeZero: 0,
          promotionAmount: 0,
        },
        saleGoods: [
          {
            goodId,
            unitId,
            unitQuantity: 1,
            price,
            discount: 100,
            truePrice: price,
            isGift: 0,
            remark: '',
            serialNos: [],
          },
        ],
        saleCombinedPays: pays,
        orderDelivery,
      },
    )
    // A refused sale has no object in its reply, hence the fallback. Tests of a refusal look at
    // the content and don't use the number.
    const ordersSn = reply.object?.ordersSn ?? ''
    // The parcel is a function so that it reads the database anew at each call. A test can then
    // keep one sale and compare its express order before and after a request.
    return { ...reply, ordersSn, parcel: () => findExpressOrder(shop.db, ordersSn) }
  }
  const deliveryOf = async (ordersSn: string) => {
    const path = '/admin/inner/sale/wholesaleOrdersGet.ac'
    return (await shop.asOwner<{ orderDelivery: Delivery }>(path, { ordersSn })).orderDelivery
  }
  return { ...shop, sell, deliveryOf }
}

it('gives a sold waybill one number, by which the order is found, and holds its receiver', async () => {
  const { sell, asOwner, deliveryOf } = counter()
  // A number sent along with the sale is not kept: the express order is expected to have an issued
  // one that starts with ZTO instead of 'typed'.
  const { ordersSn, parcel } = await sell({ ...WAYBILL, deliverySn: 'typed' })
  const { orderSn, deliverySn = '' } = parcel() ?? {}
  expect(deliverySn).toMatch(/^ZTO/)
  // The sale has already subscribed the order, so asking again must return the same number and not
  // issue a second one.
  expect((await asOwner(SUBSCRIBE, { orderSn })).object).toEqual({ deliverySn })
  expect(await deliveryOf(ordersSn)).toMatchObject({ ...WAYBILL, deliverySn })
  const list = await asOwner('/admin/inner/sale/wholesaleOrdersListJSON.ac', { deliverySn })
  expect(list).toMatchObject({ rows: [{ ordersSn }] })

  // The sale's number goes into the query, because the body is the delivery itself.
  const change = (delivery: Delivery) => asOwner(`${CHANGE}?ordersSn=${ordersSn}`, delivery)
  // As long as the waybill is subscribed, neither another receiver nor another delivery type is
  // accepted; both replies ask to unsubscribe first.
  expect((await change({ ...WAYBILL, contact: '王五' })).content).toContain('先取消订阅')
  expect((await change({ deliveryType: 1 })).content).toContain('先取消订阅')
  await asOwner('/admin/inner/express/unsubscribeExpressOrder.ac', { orderSn })
  // Unsubscribing lifts that refusal, so the change now gets as far as the lock version, and 0 is
  // answered with 1404.
  expect((await change({ ...WAYBILL, contact: '王五', optimisticLockVersion: 0 })).statusCode).toBe(
    1404,
  )
  // Without a lock version the change goes through, and type 1 removes the express order
  // altogether.
  await change({ deliveryType: 1 })
  expect(parcel()).toBeUndefined()
})

it('issues no number for a draft or a normal company, and no waybill of a normal company', async () => {
  const { sell, asOwner } = counter()
  // A draft has no express order at all, which differs from the type 4 parcel below: that one
  // exists but has no number.
  expect((await sell(WAYBILL, 'insert')).parcel()).toBeUndefined()
  expect((await sell({ ...WAYBILL, deliveryId: freight.id })).content).toContain('未开通电子面单')
  const { parcel } = await sell({ ...WAYBILL, deliveryType: 4 })
  // Asking for a number explicitly does not help a type 4 parcel either: the request fails and the
  // number stays as it was.
  expect((await asOwner(SUBSCRIBE, { orderSn: parcel()?.orderSn })).statusCode).toBe(0)
  expect(parcel()?.deliverySn).toBe('')
})

it('subscribes when the goods leave, and books them also when that fails', async () => {
  const { db, sell, asOwner, asSalesperson } = counter()
  // With this setting a sale is booked while its goods are still in the warehouse, so selling
  // alone issues no number. Only the later request to take the goods out does.
  writeSetting(db, 'woutOrWinStore', 1)
  const [first, second] = [await sell(WAYBILL), await sell(WAYBILL)]
  const storeOut = ({ ordersSn }: typeof first) =>
    asOwner('/admin/inner/sale/outStoreByOneTime.ac', { ordersSn, enableAutoSubscribe: 1 })
  expect(first.parcel()?.deliverySn).toBe('')
  expect((await storeOut(first)).statusCode).toBe(1)
  expect(first.parcel()?.deliverySn).not.toBe('')

  // From here on subscribing fails for the second sale, and the reply has its own status, 50002,
  // where the first sale got 1.
  setAccredit(db, ACCREDIT.partly)
  expect((await storeOut(second)).statusCode).toBe(50002)
  // These are the numbers of the express orders, not those of the sales, because the express
  // requests look orders up by the former.
  const orderSns = [first, second].map(({ parcel }) => parcel()?.orderSn)
  const batch = await asOwner('/admin/inner/express/subscribeExpressOrderBatch.ac', { orderSns })
  // One order that fails does not refuse the whole batch: the reply counts both outcomes, here 1 +
  // 1 = 2.
  expect(batch.object).toEqual({ total: 2, success: 1, fail: 1 })
  // Viewing express orders is the only right left to the salesperson, and it is not enough to
  // subscribe one.
  grantOnly(db, ACCOUNTS.salesperson.id, ['expressOrderView'])
  expect((await asSalesperson(SUBSCRIBE, { orderSn: orderSns[1] })).content).toContain('权限不足')
})

it('subscribes a sale that is paid by scan once the money has come', async () => {
  const { sell, asOwner } = counter()
  const pay = { accountId: SETTLEMENT_ACCOUNTS.cash.id, type: 'barpay', amount: GOODS.chips.price }
  const { ordersSn, parcel } = await sell(WAYBILL, 'confirm', [pay])
  // The scan payment is still open, so the sale has no express order yet.
  expect(parcel()).toBeUndefined()
  // The suffix is the payment's place counted from 1, so "-1" means the only payment of this sale.
  const charge = { combinedSn: `${ordersSn}-1`, authCode: PAY_CODES.paid }
  await asOwner('/admin/inner/sale/combinePay.ac', charge)
  expect(parcel()?.deliverySn).toMatch(/^ZTO/)
})

it('shows in the sale what was changed in its express order', async () => {
  const { db, sell, deliveryOf } = counter()
  const { ordersSn, parcel } = await sell({ ...WAYBILL, deliveryType: 4, deliveryId: freight.id })
  // Writes to the table directly, past the requests, to prove that the sale reads its receiver and
  // number from the express order and keeps no copy that could differ.
  db.update('expressOrders', parcel()?.id ?? 0, { recipientName: '王五', deliverySn: 'DB1' })
  expect(await deliveryOf(ordersSn)).toMatchObject({ contact: '王五', deliverySn: 'DB1' })
})

it('keeps a company and a sender that are in use', async () => {
  const { sell, asOwner } = counter()
  await sell(WAYBILL)
  // The array awaits its requests one after another. The first two try to delete what the sale
  // uses, the last to turn the company into one of type 4; all three must be refused.
  const refusals = [
    await asOwner('/admin/inner/delivery/deliveryCompanyDelete.ac', { id: zto.id }),
    await asOwner('/admin/inner/delivery/deliverySenderDelete.ac', { id: SENDERS.shop.id }),
    await asOwner('/admin/inner/delivery/saveDeliveryCompany.ac', {
      deliveryCompany: { ...zto, deliveryType: 4 },
    }),
  ]
  expect(refusals.map(({ statusCode }) => statusCode)).toEqual([0, 0, 0])
})

it("words a parcel's remark by the setting of its kind, until someone writes one", async () => {
  const { sell, asOwner, deliveryOf } = counter()
  const config = JSON.stringify({ columns: ['quantity', 'specs', 'goodsSn'] })
  // Type 1 is the setting for parcels of delivery type 4. The waybill sold next therefore gets no
  // remark from it.
  await asOwner('/admin/inner/express/saveExpressOrderRemark.ac', { type: 1, config })
  expect((await sell(WAYBILL)).parcel()?.remark).toBe('')

  const { ordersSn, parcel } = await sell({ ...WAYBILL, deliveryType: 4, deliveryId: freight.id })
  // The parts follow the order of the configured columns: quantity with its unit, then specs, then
  // the goods number.
  expect(parcel()?.remark).toBe(`1袋 70g ${GOODS.chips.goodsSn}`)
  await asOwner('/admin/inner/express/saveExpressOrder.ac', { ...parcel(), remark: '易碎' })
  // Sends back what the sale shows with only the contact replaced, as an editor would. The
  // receiver must change while the handwritten remark is not worded anew.
  await asOwner(`${CHANGE}?ordersSn=${ordersSn}`, {
    ...(await deliveryOf(ordersSn)),
    contact: '王芳',
  })
  expect(parcel()).toMatchObject({ recipientName: '王芳', remark: '易碎' })
})
