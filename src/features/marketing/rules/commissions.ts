import { sum } from '@/foundation/core/numbers/exact'
import { DAY, HOUR, MINUTE } from '@/foundation/core/time/clock'
import { DATE, dateFormat } from '@/foundation/core/time/dates'
import { orderStateText } from '@/features/shopOrders/rules/shopOrders'
import { MEMBER_ORDER_STATE } from '@/features/shopOrders/types'
import type { DistributionLine, DistributionOrder } from '../resellers/types'

export const LEVELS = [
  { key: 'oneLevel', text: '一级' },
  { key: 'twoLevel', text: '二级' },
] as const
export type Level = (typeof LEVELS)[number]['key']

/** At most two decimals, and no leading zero. */
export const isRate = (typed: unknown) => /^(0|[1-9]\d*)(\.\d{1,2})?$/.test(String(typed ?? ''))

/** The levels whose commission can be paid now. One that was paid by her client's role still can. */
export function payableLevels(order: DistributionOrder, mayPay: boolean): Level[] {
  if (!mayPay || order.state !== MEMBER_ORDER_STATE.completed) return []
  return LEVELS.map(({ key }) => key).filter(
    (level) =>
      order[`${level}MemberId`] &&
      (!order[`${level}IsTransferAccount`] || order[`${level}TransferRoleType`] === 'client'),
  )
}

/** The exact sum of those levels' commissions. */
export const initOrderAmount = (order: DistributionOrder, levels: readonly Level[]) =>
  sum(levels.map((level) => order[`${level}InterestTotalAmount`])).toNumber()

/** A reseller may be a member of the shop who is no client yet. */
export const namedReseller = (clientName?: string | null) => clientName || '未关联客户'

export const resellerName = (order: DistributionOrder, level: Level) =>
  namedReseller(order[`${level}ClientName`])

export function payoutRemark(order: DistributionOrder, payable: readonly Level[]): string {
  const parts = LEVELS.filter(({ key }) => payable.includes(key)).map(
    ({ key, text }) =>
      `${text}分销客户：${resellerName(order, key)}\n佣金：￥${order[`${key}InterestTotalAmount`] ?? ''}`,
  )
  return `Brindle订单${order.ordersSn}分销佣金支出：\n${parts.join('\n')}`
}

/** The minutes are rounded up, and never carried into the hours. */
export function getTT(milliseconds: number): string {
  const [days, restOfDay] = [Math.floor(milliseconds / DAY), milliseconds % DAY]
  const [hours, restOfHour] = [Math.floor(restOfDay / HOUR), restOfDay % HOUR]
  const minutes = Math.ceil(restOfHour / MINUTE)
  return [days >= 1 && `${days}天`, hours >= 1 && `${hours}小时`, minutes >= 1 && `${minutes}分钟`]
    .filter(Boolean)
    .join('')
}

export const stateText = ({ state }: DistributionOrder) =>
  state === undefined ? '' : orderStateText({ state, paymentType: '' })

/** How long the order stays in its state, or when it was completed. */
export function getOrderStatusTime(order: DistributionOrder, now = Date.now()): string {
  const remaining = (until: number | null | undefined, what: string) =>
    until && until > now ? `（剩余${getTT(until - now)}${what}）` : ''
  if (order.orderStatus === 'orderToPay')
    return remaining(order.lastCancelOrderTime, '自动取消订单')
  if (order.orderStatus === 'orderToConfirm') {
    return remaining(order.lastConfirmReceiveTime, '自动收货')
  }
  return order.completeTime ? `（订单完成时间：${dateFormat(order.completeTime, DATE)}）` : ''
}

interface GoodsGroup {
  goodsName: string
  goodsSn: string
  goods: DistributionLine[]
}

/** The lines by their goods number, with the sums of all. */
export function groupGoods(lines: readonly DistributionLine[]) {
  const groups = new Map<string, GoodsGroup>()
  for (const line of lines) {
    const { goodsName, goodsSn } = line
    const group = groups.get(goodsSn) ?? { goodsName, goodsSn, goods: [] }
    groups.set(goodsSn, { ...group, goods: [...group.goods, line] })
  }
  const total = (figure: (line: DistributionLine) => number) => sum(lines.map(figure)).toNumber()
  return {
    group: [...groups.values()],
    count: total(({ quantity }) => quantity),
    amount: total(({ trueAlreadyPaid }) => trueAlreadyPaid),
  }
}

/** The next order when a column is tapped: downward first, then turned. */
export const nextOrder = (current: { sidx: string; sord: string }, sidx: string) => ({
  sidx,
  sord: !sidx ? '' : sidx === current.sidx && current.sord === 'desc' ? 'asc' : 'desc',
})
