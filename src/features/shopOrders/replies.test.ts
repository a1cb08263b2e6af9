/*
 * Feeds made-up answers to the functions that read and save shop orders, after-sales requests and
 * marketplace orders. The tests pin how missing, null and textual values are read, and that
 * nothing is invented for them. Where something is sent, the recorded request bodies show that
 * only known values go out. Every test that makes requests stubs fetch before its first call.
 */
import { expect, it, test, vi } from 'vitest'
import { getAfterSalesPage } from './afterSalesApi'
import { getShopOrder, getShopOrders } from './api'
import { getMembersWithOrders } from './conversionApi'
import {
  getEshop,
  getEshopOrder,
  getEshopOrders,
  saveEshop,
  updateConsignee,
} from './marketplace/api'
import { chosenIn } from './marketplace/rules/choices'
import { groupGoods, orderStateText } from './rules/shopOrders'

const ticket = { pendingKey: undefined, confirmResend: vi.fn(), reportBookedEarlier: vi.fn() }

/**
 * Each request takes the next object as its answer, so the objects must be given in the order of
 * the calls. The returned array is still empty and fills as requests go out: sent[1] is the body
 * of the second one.
 */
function answerWith(...objects: object[]) {
  const sent: unknown[] = []
  vi.stubGlobal('fetch', async (_address: string, { body }: RequestInit) => {
    sent.push(body)
    return new Response(JSON.stringify({ statusCode: 1, object: objects.shift() }))
  })
  return sent
}

it('claims no state and no price of an order that came without', async () => {
  answerWith({ memberOrdersDtList: [{ goodsSn: 'A', price: null, truePrice: 3 }] })
  const order = await getShopOrder('DD1')
  // The answer holds no number, so DD1 can only come from the number that was asked for.
  expect([order.ordersSn, orderStateText(order), order.totalAmount]).toEqual(['DD1', '', undefined])
  const [line] = groupGoods(order.memberOrdersDtList)[0]?.goods ?? []
  // A null price reads as undefined, and without a price no discount is worked out, although the
  // true price of 3 is known.
  expect([line?.price, line?.discount]).toEqual([undefined, undefined])
})

test.each([getShopOrders, getAfterSalesPage])(
  '%o sends no condition without a value',
  async (read) => {
    const sent = answerWith({ rows: [] })
    await read({ state: '', page: 1, salerId: null, paymentType: undefined })
    // An empty string is still sent, as state=, while null and undefined leave their keys out
    // altogether.
    expect(sent).toEqual(['state=&page=1'])
  },
)

it('reads the codes of an order also as text', async () => {
  answerWith({ paymentStatus: '1', deliveryType: '4', originate: '3' })
  expect(await getShopOrder('DD1')).toMatchObject({
    paymentStatus: 1,
    deliveryType: 4,
    originate: 3,
  })
})

it('reads the delivery number of a marketplace order as text, and makes none up', async () => {
  const deliverySn = 1002
  // The second answer is empty, yet eshopOrderDeliveryVO must still be an object, or reading its
  // deliverySn would throw.
  answerWith({ eshopOrderDeliveryVO: { deliverySn } }, {})
  expect((await getEshopOrder(7)).eshopOrderDeliveryVO.deliverySn).toBe('1002')
  expect((await getEshopOrder(7)).eshopOrderDeliveryVO.deliverySn).toBeUndefined()
  // This answer carries its rows at the top level, not within object, so answerWith cannot be used
  // for it.
  vi.stubGlobal('fetch', async () => new Response(JSON.stringify({ rows: [{ deliverySn }, {}] })))
  const { rows } = await getEshopOrders({})
  // In the list a missing number reads as '', whereas a single order leaves it undefined.
  expect(rows.map((row) => row.deliverySn)).toEqual(['1002', ''])
})

it('saves of a linked shop only what it has been told, and keeps what the answer leaves out', async () => {
  const eshopSendAddressVO = { sender: '张三' }
  const told = { eshopVO: { name: '旗舰店', color: 'red', inUse: 0 }, eshopSendAddressVO }
  // The first answer is for reading and the empty one for saving, so the name expected at the end
  // has to survive from what was read.
  const sent = answerWith(told, {})
  const saved = await saveEshop(await getEshop(7), ticket)
  const { eshopVO, ...others } = JSON.parse(String(sent[1]))
  expect(others).toEqual({ eshopSendAddressVO })
  expect(eshopVO).not.toHaveProperty('account')
  // The id was not in the answer either; 7 is the one passed to getEshop.
  expect(eshopVO).toMatchObject({ id: 7, color: 'red', inUse: 0, inUseing: false })
  expect(eshopVO).not.toHaveProperty('isAutoTrans')
  expect(saved.eshopVO.name).toBe('旗舰店')
})

it('corrects of a consignee only what it has been told', async () => {
  const sent = answerWith({ eshopOrderConsigneeVO: { city: '杭州市' } }, {})
  const { eshopOrderConsigneeVO } = await getEshopOrder(7)
  await updateConsignee({ ...eshopOrderConsigneeVO, city: '宁波市' }, {})
  // The city alone was told and changed, so it goes out with nothing but the order's id, which
  // comes from the call that read the order.
  expect(JSON.parse(String(sent[1]))).toEqual({ orderId: 7, city: '宁波市' })
})

it('finds the orders of buyers whose bare ids come as text', async () => {
  // The first reply gives the ids of the buyers, the second their orders. Both write the id as the
  // text '7', and the order must still be found under its buyer.
  const replies = [
    { statusCode: 1, object: { rows: ['7'], total: 1 } },
    { rows: [{ ordersSn: 'DD1', memberId: '7' }], total: 1 },
  ]
  vi.stubGlobal('fetch', async () => new Response(JSON.stringify(replies.shift())))
  const query = { clientName: '', beginTime: null, endTime: null }
  const { rows } = await getMembersWithOrders(1, query)
  expect(rows.map(({ memberId, orderList }) => [memberId, orderList.length])).toEqual([['7', 1]])
})

test.each([
  [[{ id: 3, name: '现金' }], 3, { id: 3, name: '现金' }],
  [[{ id: 3, name: '现金' }], 4, { id: 4, name: '—' }],
  [undefined, 4, { id: 4, name: '—' }],
  [[], '', undefined],
] as const)('in the list %o, the id %s means %o', (list, id, chosen) => {
  // An id that the list lacks is kept and named by a dash, also while there is no list at all.
  // Only an empty id means that nothing is chosen.
  expect(chosenIn(list, id)).toEqual(chosen)
})
