/*
 * Describes the filters of the shop order list and turns the chosen values into the query for the
 * service. The fields write into one filter object under their keys, and ownQuery reads the same
 * keys, so a new filter needs its place in the type, the fields and the query.
 */
import { staffFilter } from '@/domain/company/pickers/filterFields'
import type { Saler } from '@/domain/company/types'
import { oneGoodsFilter } from '@/domain/goods/pickers'
import type { NamedGoods } from '@/domain/goods/types/list'
import {
  type ChosenClient,
  clientIdsOf,
  clientsFilter,
} from '@/features/clients/pickers/clientFilter'
import { getDayBeginStr, getOffsetDayBeginStr } from '@/foundation/core/time/dates'
import type { FilterField, OpenPeriod } from '@/foundation/widgets'
import { DELIVERY_TYPES, PAYMENT_TYPES } from '../rules/shopOrders'

export interface ShopOrderFilters {
  period?: OpenPeriod
  clients?: ChosenClient[]
  saler?: Saler
  goods?: NamedGoods
  paymentType?: string
  deliveryType?: number
  consigneeAddress?: string
}

/**
 * Built anew on each call, so no two callers share a list.
 */
export const shopOrderFilterFields = (): FilterField<ShopOrderFilters>[] => [
  {
    kind: 'period',
    key: 'period',
    label: '下单时间',
    optional: true,
    openEnded: true,
    maxDays: Infinity,
  },
  clientsFilter('clients'),
  staffFilter('saler', '销售员'),
  oneGoodsFilter('goods', { isSortable: true }),
  { kind: 'chips', key: 'paymentType', label: '支付方式', options: PAYMENT_TYPES },
  { kind: 'chips', key: 'deliveryType', label: '配送方式', options: DELIVERY_TYPES },
  { kind: 'text', key: 'consigneeAddress', label: '收货地址' },
]

/** A condition without a value is left out. The end is the first moment that is no longer meant. */
export function ownQuery(filters: ShopOrderFilters) {
  // Either end may be missing and then sets no limit. From the 3rd to the 5th, the query runs from
  // the start of the 3rd to the start of the 6th, which takes in the whole 5th.
  const { begin, end } = filters.period ?? {}
  return {
    beginTime: begin === undefined ? undefined : getDayBeginStr(begin),
    endTime: end === undefined ? undefined : getOffsetDayBeginStr(end, 1),
    clientIdStr: clientIdsOf(filters.clients),
    salerId: filters.saler?.val,
    goodsSn: filters.goods?.goodsSn,
    paymentType: filters.paymentType,
    deliveryType: filters.deliveryType,
    consigneeAddress: filters.consigneeAddress || undefined,
  }
}
