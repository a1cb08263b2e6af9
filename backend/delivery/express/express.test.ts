/*
 * Checks listing, saving, subscribing, deleting and printing express orders by sending requests to
 * a shop in memory and reading back the replies and the tables. Every test builds its own shop, so
 * what one test changes cannot reach another. A test takes an order from the seeded list, sends a
 * changed copy of it, and then compares the stored order or the count of issued numbers with what
 * it read before. A statusCode of 0 means that the request was refused, 1 that it was carried out.
 */
import { expect, it } from 'vitest'
import type { ExpressOrder, OrderRemark } from '@/features/delivery/expressTypes'
import type { Envelope } from '@/foundation/core/http/replies'
import { STATE } from '../../books/types'
import { ACCOUNTS } from '../../session/accounts'
import { grantOnly } from '../../session/rights'
import { testShop } from '../../testShop'

const EXPRESS = '/admin/inner/express'
const COMMANDS = '/admin/inner/delivery/orderonline/getAppLogisticOrderOnlinePrintData.ac'

/**
 * Bundles a new shop with its requests as the owner. The query part of save asks for a
 * subscription, while the order itself goes in the body, as the endpoint reads the two apart.
 */
function expressShop() {
  const { db, asOwner } = testShop()
  const list = (query: object) =>
    asOwner<{ rows: ExpressOrder[]; total: number }>(`${EXPRESS}/getExpressOrderListJSON.ac`, query)
  const first = async (query: object) => (await list(query)).rows[0]!
  const save = (order: object, isSubscribe: boolean) =>
    asOwner<Envelope<ExpressOrder>>(
      `${EXPRESS}/saveExpressOrder.ac?isSubscribe=${isSubscribe}`,
      order,
    )
  // A waybill number leaves a row in waybills, so an unchanged count shows that none was issued,
  // even where the reply alone would not tell.
  const issued = () => db.value<number>('SELECT count(*) FROM waybills')
  return { db, asOwner, list, first, save, issued }
}

it('has more than a page of express orders of each kind, in every state', async () => {
  const { list } = expressShop()
  for (const deliveryType of [4, 5]) {
    expect((await list({ deliveryType })).total).toBeGreaterThan(1)
    // The filters are tried one at a time together with the kind, so the seed has to hold every
    // such pair. The filter is given to expect as its message, to name the one that found nothing.
    for (const state of [{ isPrinted: 1 }, { isSubscribed: 0 }, { businessStatus: 9 }]) {
      expect((await list({ deliveryType, ...state })).rows, JSON.stringify(state)).not.toEqual([])
    }
  }
})

it.each([4, 5])(
  'saving the remark of a numbered order of kind %i issues no number',
  async (kind) => {
    const { first, save, issued } = expressShop()
    // The count is taken before the save, since it is the difference that matters: the seed has
    // issued numbers already.
    const [order, before] = [await first({ deliveryType: kind, isSubscribed: 1 }), issued()]
    // A subscription is asked for on purpose. Kind 5 does reach subscribe with a number in place
    // and must keep it, while kind 4 is passed over by the endpoint.
    const { object } = await save({ ...order, remark: '易碎' }, true)
    expect(object).toEqual({ ...order, remark: '易碎' })
    expect(issued()).toBe(before)
  },
)

it("shows the parcels of a shop's order to who handles it, and no others", async () => {
  const { db, as } = testShop()
  grantOnly(db, ACCOUNTS.salesperson.id, ['shopOrderView'])
  // The join picks a shop order that surely has a parcel, so an empty list would be a failure and
  // not a gap in the seed.
  const { memberOrdersSn, orderSn } = db.get<Record<string, string>>(
    'SELECT memberOrdersSn, orderSn FROM preOrders JOIN expressOrderRows USING (documentId)',
  )!
  const list = (query: object) =>
    as('salesperson')<{ rows?: ExpressOrder[] }>(`${EXPRESS}/getExpressOrderListJSON.ac`, query)
  const { rows } = await list({ memberOrdersSn })
  expect(rows).toMatchObject([{ orderSn }])
  // Without memberOrdersSn the list requires expressOrderView, which this user lacks, so the
  // refusal carries no rows at all.
  expect((await list({})).rows).toBeUndefined()
})

it('a subscribed waybill keeps its receiver, and cannot be deleted', async () => {
  const { asOwner, first, save } = expressShop()
  const order = await first({ deliveryType: 5, isSubscribed: 1 })
  expect((await save({ ...order, recipientName: '别人' }, true)).statusCode).toBe(0)
  expect((await asOwner(`${EXPRESS}/deleteExpressOrder.ac?id=${order.id}`)).statusCode).toBe(0)
  // The order is read again by its exact number. Full equality shows that neither refused request
  // left a trace.
  expect(await first({ orderSns: order.orderSn })).toEqual(order)
})

it('an old copy of a cancelled waybill gets no new number', async () => {
  const { asOwner, first, save, issued } = expressShop()
  // This copy still holds the number that the next request takes away. The save then sends a
  // number that differs from the stored one, which change refuses before subscribe is reached.
  const [order, before] = [await first({ deliveryType: 5, isSubscribed: 1 }), issued()]
  await asOwner(`${EXPRESS}/unsubscribeExpressOrder.ac?orderSn=${order.orderSn}`)
  expect((await save({ ...order, remark: '易碎' }, true)).statusCode).toBe(0)
  expect(issued()).toBe(before)
})

it('a waybill that cannot be subscribed is not added', async () => {
  const { db, first, list, save } = expressShop()
  // Without an id the save takes the way of a new waybill, and the new name makes it easy to look
  // for afterwards.
  const order = { ...(await first({ deliveryType: 5 })), id: undefined, recipientName: '新客' }
  db.run('UPDATE cainiaoAccount SET accredit = 1')
  expect((await save(order, true)).content).toBe('请到物流设置界面绑定菜鸟用户')
  // The order is added before subscribe refuses, so an empty list shows that a refused request
  // keeps none of its earlier writes.
  expect((await list({ recipientName: '新客' })).rows).toEqual([])
})

it.each([
  ['sale', 'wholesaleOrderView'],
  ['storeOut', 'storeOutOrderView'],
])('who may see a %s prints its waybill by its number', async (kind, right) => {
  const { db, asSalesperson } = testShop()
  // Looks for a booked document that has no parcel yet. The inner WHERE documentId drops the nulls
  // of waybills added by hand, because NOT IN against a list with a null is true for no row.
  const document = db.get<{ id: number; ordersSn: string }>(
    `SELECT id, ordersSn FROM documents WHERE kind = ? AND state = ${STATE.booked}
      AND id NOT IN (SELECT documentId FROM expressOrders WHERE documentId)`,
    kind,
  )!
  const { id, orderSn } = db.get<{ id: number; orderSn: string }>(
    "SELECT id, orderSn FROM expressOrders WHERE deliveryType = 5 AND deliverySn != ''",
  )!
  // Moves a subscribed waybill to the document, so that it can be asked for by either number.
  db.update('expressOrders', id, { documentId: document.id })
  // Grants one right at a time, so a success can be due to that right alone.
  const mayPrint = async (sn: string, ownRight: string) => {
    grantOnly(db, ACCOUNTS.salesperson.id, [ownRight])
    return (await asSalesperson(COMMANDS, { orderSn: sn })).statusCode === 1
  }
  expect(await mayPrint(document.ordersSn, right)).toBe(true)
  expect(await mayPrint(document.ordersSn, 'clientView')).toBe(false)
  expect(await mayPrint(document.ordersSn, 'expressOrderPrint')).toBe(true)
  expect(await mayPrint(orderSn, 'expressOrderPrint')).toBe(true)
  // The right to see a document counts only when the waybill is asked for by the document's
  // number.
  expect(await mayPrint(orderSn, right)).toBe(false)
})

it('a name or a remark adds no printer command', async () => {
  const { asOwner, first, save } = expressShop()
  const attack = { recipientName: '甲\r\nPRINT', remark: '乙\nFORM\rPRINT' }
  // It must be unsubscribed, as a subscribed waybill would refuse the new name. The save then
  // subscribes it, without which nothing could be printed.
  const order = await first({ deliveryType: 5, isSubscribed: 0 })
  await save({ ...order, ...attack }, true)
  const { object } = await asOwner<Envelope<{ cmdContent: string }>>(COMMANDS, {
    orderSn: order.orderSn,
  })
  // Splits at either kind of line break, so a lone one inside a text would show as well. What may
  // remain is the one FORM and PRINT that end the label.
  expect(object.cmdContent.split(/[\r\n]+/).filter((line) => /^(PRINT|FORM)/.test(line))).toEqual([
    'FORM',
    'PRINT',
  ])
})

it('a remark setting exists once, and is changed only from its latest version', async () => {
  const { asOwner } = expressShop()
  const save = (setting: OrderRemark) =>
    asOwner<Envelope<OrderRemark>>(`${EXPRESS}/saveExpressOrderRemark.ac`, setting)
  // The new row starts at version 0. The second save has no id and meets the existing setting, the
  // third sends version 0 and raises it to 1, and the fourth sends 0 again and gets 1404.
  const { object: stored } = await save({ type: 1, config: '{}' })
  expect((await save({ type: 1, config: '{}' })).statusCode).toBe(0)
  expect((await save(stored)).statusCode).toBe(1)
  expect((await save(stored)).statusCode).toBe(1404)
})
