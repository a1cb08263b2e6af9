import { getDayBegin, getDayEnd } from '@/foundation/core/time/dates'
import type { OrderDelivery, TransInfo } from '../conversionTypes'
import type { MemberOrder } from '../types'

/** The ways to make many shop orders into sale orders. */
export const BatchProcessOrderType = [
  { value: 1, text: '单独转单' },
  { value: 2, text: '按客户合并转单' },
] as const

export type ProcessType = (typeof BatchProcessOrderType)[number]['value']

const DEFAULT_TYPE: ProcessType = 1

export const processTypeOf = (asked: unknown): ProcessType =>
  BatchProcessOrderType.find(({ value }) => value === Number(asked))?.value ?? DEFAULT_TYPE

export const BatchProcessSearchDateType = [
  { value: 'all', text: '全部' },
  { value: 'today', text: '今天' },
  { value: 'yesterday', text: '昨天' },
  { value: 'custom', text: '自定义' },
] as const

export type SearchDateType = (typeof BatchProcessSearchDateType)[number]['value']

/** The days of an order's placing, as time stamps. */
export interface SearchPeriod {
  key: SearchDateType
  beginTime: number | null
  endTime: number | null
}

const DAY = 86_400_000

/** A period of one's own starts as today. */
export function getDateByType(key: SearchDateType, now = Date.now()): SearchPeriod {
  if (key === 'all') return { key, beginTime: null, endTime: null }
  const day = key === 'yesterday' ? now - DAY : now
  return { key, beginTime: getDayBegin(day).getTime(), endTime: getDayEnd(day).getTime() }
}

export interface DeliveryChoice extends OrderDelivery {
  /** The first order that goes there. */
  deliveryOrdersSn: string
}

/** What one buyer's ticked orders come to, before a delivery is chosen. */
export interface MergedBuyer extends Omit<TransInfo, 'deliveryType' | 'deliveryOrdersSn'> {
  /** Where her orders go, each place once. */
  deliveryList: DeliveryChoice[]
}

const isSamePlace = (one: OrderDelivery, other: OrderDelivery) =>
  one.consignee === other.consignee &&
  one.consigneeCellphone === other.consigneeCellphone &&
  one.consigneeAddress === other.consigneeAddress &&
  one.deliveryType === other.deliveryType

/** By rising member ids. Client and salesperson are those of a buyer's first order. */
export function mergeByMember(orders: readonly MemberOrder[]): MergedBuyer[] {
  const buyers = new Map<number, MergedBuyer>()
  for (const order of orders) {
    const { ordersSn, clientId, clientName, memberId, memberName, salerId } = order
    const buyer = buyers.get(memberId) ?? {
      clientId,
      clientName,
      memberId,
      memberName,
      salerId,
      ordersSns: [],
      deliveryList: [],
    }
    buyers.set(memberId, buyer)
    buyer.ordersSns.push(ordersSn)
    if (buyer.deliveryList.some((known) => isSamePlace(known, order))) continue
    const { consignee, consigneeCellphone, consigneeAddress, deliveryType } = order
    buyer.deliveryList.push({
      consignee,
      consigneeCellphone,
      consigneeAddress,
      deliveryType,
      deliveryOrdersSn: ordersSn,
    })
  }
  return [...buyers.values()].sort((one, other) => one.memberId - other.memberId)
}

export const hasSeveralPlaces = ({ deliveryList }: MergedBuyer) => deliveryList.length > 1

/** `chosen` names the order whose delivery a buyer's sale takes, by her id. */
export function toTransInfo(
  { deliveryList, ...buyer }: MergedBuyer,
  chosen: ReadonlyMap<number, string>,
): TransInfo | undefined {
  const [only] = deliveryList
  const delivery =
    deliveryList.length > 1
      ? deliveryList.find(({ deliveryOrdersSn }) => deliveryOrdersSn === chosen.get(buyer.memberId))
      : only
  if (!delivery) return undefined
  const { deliveryType, deliveryOrdersSn } = delivery
  return { ...buyer, deliveryType, deliveryOrdersSn }
}
