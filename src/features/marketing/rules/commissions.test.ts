/*
 * Pins down how an order's commissions are found payable, summed and described, and how durations,
 * status notes, goods groups and column sorting read. The order cases share one factory and
 * override just the fields they are about. The current time is passed in as 0, so a deadline
 * equals the time that remains.
 */
import { expect, it } from 'vitest'
import type { DistributionOrder } from '../resellers/types'
import {
  getOrderStatusTime,
  getTT,
  groupGoods,
  initOrderAmount,
  isRate,
  nextOrder,
  payableLevels,
  payoutRemark,
} from './commissions'

/**
 * The base must stay payable at both levels: completed, two member ids, nothing transferred. Cases
 * that expect an empty list rely on their own change being the sole reason.
 */
const order = (changes: Partial<DistributionOrder> = {}): DistributionOrder => ({
  orderId: 1,
  ordersSn: 'WD1',
  originate: 1,
  state: 9,
  orderStatus: 'orderCompleted',
  createTime: 0,
  clientName: '',
  orderAmount: 100,
  oneLevelMemberId: 7,
  twoLevelMemberId: 8,
  oneLevelClientName: '王',
  twoLevelClientName: '',
  oneLevelInterestTotalAmount: '12.30',
  twoLevelInterestTotalAmount: '',
  oneLevelIsTransferAccount: false,
  twoLevelIsTransferAccount: false,
  oneLevelTransferRoleType: null,
  twoLevelTransferRoleType: null,
  lastCancelOrderTime: null,
  lastConfirmReceiveTime: null,
  completeTime: null,
  ...changes,
})

it('knows the form of a rate', () => {
  expect(['0', '8', 12.5, '0.25'].every(isRate)).toBe(true)
  expect(['', '08', '1.234', '-1', '.5', '5.', undefined].some(isRate)).toBe(false)
})

// A level drops out without a member id, or once it is transferred under a role type other than
// 'client'. The third row uses one reason for each level.
it.each<[Partial<DistributionOrder>, string[]]>([
  [{}, ['oneLevel', 'twoLevel']],
  [{ state: 5 }, []],
  [{ twoLevelMemberId: null, oneLevelIsTransferAccount: true }, []],
  [
    { oneLevelIsTransferAccount: true, oneLevelTransferRoleType: 'client' },
    ['oneLevel', 'twoLevel'],
  ],
])('of an order with %j, %j can be paid', (changes, levels) => {
  expect(payableLevels(order(changes), true)).toEqual(levels)
  expect(payableLevels(order(changes), false)).toEqual([])
})

it('sums the levels exactly, and names them in the remark', () => {
  // The second level's amount is an empty string and adds nothing to 12.30.
  expect(initOrderAmount(order(), ['oneLevel', 'twoLevel'])).toBe(12.3)
  const amounts = { oneLevelInterestTotalAmount: 0.1, twoLevelInterestTotalAmount: 0.2 }
  // Plain floating point addition would give 0.30000000000000004 and fail here.
  expect(initOrderAmount(order(amounts), ['oneLevel', 'twoLevel'])).toBe(0.3)
  expect(payoutRemark(order(amounts), ['oneLevel', 'twoLevel'])).toBe(
    'Brindle订单WD1分销佣金支出：\n一级分销客户：王\n佣金：￥0.1\n二级分销客户：未关联客户\n佣金：￥0.2',
  )
})

const [MINUTE, HOUR, DAY] = [60_000, 3_600_000, 86_400_000]

// A second past the first minute already makes 2 minutes. In the last row 59.5 minutes remain
// after one full hour, which round up to 60 and stay minutes.
it.each([
  [DAY + HOUR + MINUTE + 1000, '1天1小时2分钟'],
  [DAY, '1天'],
  [1.5 * MINUTE, '2分钟'],
  [2 * HOUR - MINUTE / 2, '1小时60分钟'],
])('%i milliseconds read %s', (duration, text) => {
  expect(getTT(duration)).toBe(text)
})

it.each<[Partial<DistributionOrder>, string]>([
  [{ orderStatus: 'orderToPay', lastCancelOrderTime: 2 * HOUR }, '（剩余2小时自动取消订单）'],
  [{ orderStatus: 'orderToConfirm', lastConfirmReceiveTime: -1 }, ''],
  [{ completeTime: new Date(2024, 2, 1).getTime() }, '（订单完成时间：2024-03-01）'],
])('an order with %j notes %j', (changes, note) => {
  expect(getOrderStatusTime(order(changes), 0)).toBe(note)
})

it('groups lines by goods, and sums them exactly', () => {
  const line = (goodsSn: string, quantity: number, trueAlreadyPaid: number) => ({
    goodsSn,
    goodsName: goodsSn,
    quantity,
    trueAlreadyPaid,
  })
  // B sums to nothing but still gets its group, and groups keep the order in which their goods
  // first appear.
  const { group, count, amount } = groupGoods([
    line('A', 2, 10.1),
    line('B', 0, 0),
    line('A', 3, 20.2),
  ])
  expect(group.map(({ goodsSn, goods }) => [goodsSn, goods.length])).toEqual([
    ['A', 2],
    ['B', 1],
  ])
  expect([count, amount]).toEqual([5, 30.3])
})

it('turns the order of a column, and starts a new one downward', () => {
  const first = nextOrder({ sidx: '', sord: '' }, 'orderCount')
  const second = nextOrder(first, 'orderCount')
  expect([first.sord, second.sord, nextOrder(second, 'orderCount').sord]).toEqual([
    'desc',
    'asc',
    'desc',
  ])
  // The last order was 'asc', but another column starts at 'desc' again. An empty column clears
  // the sorting.
  expect(nextOrder(second, 'orderAmount').sord).toBe('desc')
  expect(nextOrder(second, '')).toEqual({ sidx: '', sord: '' })
})
