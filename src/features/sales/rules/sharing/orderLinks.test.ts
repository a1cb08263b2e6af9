/*
 * Checks that an order's share link turns into mini-program paths with `sn` renamed to `ordersSn`
 * and the company id put first, and that its share id can be read back.
 */
import { expect, it } from 'vitest'
import { orderPagePath, serviceCardPath, shareIdOf } from './orderLinks'

const LINK = 'https://snow.example/view#/order?sn=XS1&uuid=U1&t=2'

it('keeps all parameters of an order’s link, in their order', () => {
  expect(serviceCardPath(LINK, 7)).toBe(
    'pages/order/offlineOrderDetail/index?cid=7&ordersSn=XS1&uuid=U1&t=2',
  )
  expect(orderPagePath(LINK, 7, { dialog: 'share', shareType: 'wwx' })).toBe(
    'pages/start/index?cid=7&startParam={"ordersSn":"XS1","uuid":"U1","t":"2","dialog":"share","shareType":"wwx"}&goPage=offlineDetail',
  )
})

// The id is found behind a hash or not, at any position, and is empty when absent.
it.each([
  [LINK, 'U1'],
  ['https://a.example/?sn=XS1&uuid=U2', 'U2'],
  ['https://a.example/?uuid=U3&a=1&b=2', 'U3'],
  ['https://a.example/', ''],
])('reads the share id of %s', (link, id) => {
  expect(shareIdOf(link)).toBe(id)
})
