/*
 * Checks the way from ticked orders to the sales made of them: orders are merged by buyer, then
 * each buyer with a settled delivery becomes one TransInfo. It also covers the bounds of the
 * search periods and the reading of the conversion kind.
 */
import { expect, it, test } from 'vitest'
import type { MemberOrder } from '../types'
import { getDateByType, mergeByMember, processTypeOf, toTransInfo } from './conversion'

/**
 * The client id is ten times the member id, and only the consignee tells one place from another.
 */
const orderOf = (ordersSn: string, memberId: number, consignee: string, more?: object) =>
  ({
    ordersSn,
    memberId,
    memberName: `买家${memberId}`,
    consignee,
    clientId: memberId * 10,
    consigneeCellphone: '139',
    consigneeAddress: '解放路1号',
    deliveryType: 1,
    salerId: null,
    ...more,
  }) as MemberOrder

it("merges each buyer's orders, by rising ids, and asks only where places differ", () => {
  const buyers = mergeByMember([
    orderOf('A', 7, '王', { salerId: 3 }),
    orderOf('B', 2, '李'),
    orderOf('C', 7, '陈', { salerId: 4 }),
    orderOf('D', 2, '李'),
    orderOf('E', 7, '王'),
  ])
  // Buyer 7 has three orders but two places, as E goes where A goes. Her salesperson is 3, from A,
  // not 4 from C.
  expect(buyers).toMatchObject([
    { memberId: 2, ordersSns: ['B', 'D'], deliveryList: [{ deliveryOrdersSn: 'B' }] },
    { memberId: 7, salerId: 3, ordersSns: ['A', 'C', 'E'], deliveryList: [{}, {}] },
  ])
  const infos = (chosen: [number, string][]) =>
    buyers.map((buyer) => toTransInfo(buyer, new Map(chosen)))
  // Buyer 2 has a single place and needs no choice. Buyer 7 has two, so she stays undefined until
  // one is chosen.
  expect(infos([])).toMatchObject([{ deliveryOrdersSn: 'B' }, undefined])
  const [, second] = infos([[7, 'C']])
  expect(second).toEqual({
    clientId: 70,
    clientName: undefined,
    memberId: 7,
    memberName: '买家7',
    salerId: 3,
    ordersSns: ['A', 'C', 'E'],
    deliveryType: 1,
    deliveryOrdersSn: 'C',
  })
})

test.each([
  ['today', '2024-03-15 00:30', '2024-03-15'],
  ['custom', '2024-03-15 00:30', '2024-03-15'],
  ['yesterday', '2024-03-15 00:30', '2024-03-14'],
] as const)('%s at %s is the whole of %s', (key, now, day) => {
  // The moment and the expected bounds are all written as local time. The end is the day's last
  // millisecond.
  expect(getDateByType(key, new Date(now).getTime())).toEqual({
    key,
    beginTime: new Date(`${day} 00:00`).getTime(),
    endTime: new Date(`${day} 23:59:59.999`).getTime(),
  })
})

it('has no bounds for all orders, and takes a kind that is given as text', () => {
  expect(getDateByType('all')).toEqual({ key: 'all', beginTime: null, endTime: null })
  // Text is turned into a number first; undefined and 5 match no kind and fall back to 1.
  expect([undefined, '2', 2, 5].map(processTypeOf)).toEqual([1, 2, 2, 1])
})
