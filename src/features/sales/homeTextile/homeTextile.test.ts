/*
 * Checks which orders are led to the second sub-app and which phones are kept from it. The routing
 * cases replace `fetch` with a made-up back end and run the real interceptor, so the lookup and
 * its failure are covered too. The phone cases call the rules directly with made-up facts.
 */
import { expect, it, vi } from 'vitest'
import { SALE_ORDER_TYPE } from '@/foundation/core/constants/saleOrderType'
import { rerouteHomeTextileOrders } from './homeTextile'
import { subAppRefusal } from './subAppRules'

const markedAs = (isHomeTextile: number) => async () =>
  Response.json({ statusCode: 1, object: [{ orderSn: 'XS1', isHomeTextile }] })
const offline = () => Promise.reject(new TypeError('offline'))

// In the last row the back end would answer 1, home textiles, yet the order stays: its known type
// ends the interceptor before it asks.
it.each([
  ['marked as home textiles', undefined, markedAs(1), 'eventmenu.sub_saleOrderDetail'],
  ['marked as ordinary', undefined, markedAs(2), undefined],
  ['that cannot be looked up', undefined, offline, undefined],
  ['known to be ordinary', SALE_ORDER_TYPE.DEFAULT.id, markedAs(1), undefined],
])('routes an order %s', async (_case, orderIndustryType, backEnd, elsewhere) => {
  vi.stubGlobal('fetch', backEnd)
  const params = { ordersSn: 'XS1', orderIndustryType }
  const target = await rerouteHomeTextileOrders({ name: 'eventmenu.saleDetail', params })
  expect(target && target.name).toBe(elsewhere)
})

it.each([
  [{ androidVersion: 7 }, '安卓版本8.0以上'],
  [{ iosVersion: 11 }, 'ios12以上'],
  [{ hasCustomElements: false }, '设备版本过低'],
  [{ androidVersion: 8, userAgent: 'Chrome/65.0' }, '内核过低'],
  [{ androidVersion: 8, userAgent: 'Chrome/66.0' }, 'able'],
  [{ androidVersion: 9 }, 'able'],
])('tells what keeps %j from the second sub-app', (facts, reason) => {
  // The row's facts are spread last, so each overrides a phone that is otherwise fit.
  const refusal = subAppRefusal({ hasCustomElements: true, userAgent: '', ...facts })
  // `toContain` needs a string, so 'able' stands for no refusal.
  expect(refusal ?? 'able').toContain(reason)
})
