import { staffFilter } from '@/domain/company/pickers/filterFields'
import type { Saler } from '@/domain/company/types'
import { DeliveryServiceType } from '@/domain/documents/delivery/types'
import { clientFilter } from '@/features/clients/pickers/clientFilter'
import { getDayBeginStr, getOffsetDayBeginStr } from '@/foundation/core/time/dates'
import type { FilterField, OpenPeriod } from '@/foundation/widgets'
import { type GoodsOption, pickOneGoods } from '@/domain/goods/pickers/goods'
import { PAYMENT_TYPES } from '../rules/shopOrders'

export interface ShopOrderFilters {
  period?: OpenPeriod
  client?: { val: number; text: string }
  saler?: Saler
  goods?: GoodsOption
  paymentType?: string
  deliveryType?: number
  consigneeAddress?: string
}

const DELIVERY_TYPES = [
  { value: DeliveryServiceType.selfPickUp, text: '自提' },
  { value: DeliveryServiceType.songche, text: '送货上门' },
  { value: DeliveryServiceType.normal, text: '快递' },
]

export const shopOrderFilterFields = (): FilterField<ShopOrderFilters>[] => [
  { kind: 'period', key: 'period', label: '下单时间', optional: true, openEnded: true },
  clientFilter('client'),
  staffFilter('saler', '销售员', { isSearchParam: true }),
  {
    ...{ kind: 'picker', key: 'goods', label: '商品' },
    pick: () => pickOneGoods(),
    text: ({ name }: GoodsOption) => name,
  },
  { kind: 'chips', key: 'paymentType', label: '支付方式', options: PAYMENT_TYPES },
  { kind: 'chips', key: 'deliveryType', label: '配送方式', options: DELIVERY_TYPES },
  { kind: 'text', key: 'consigneeAddress', label: '收货地址' },
]

/** A condition without a value is left out. The end is the first moment that is no longer meant. */
export function ownQuery(filters: ShopOrderFilters) {
  const { begin, end } = filters.period ?? {}
  return {
    beginTime: begin === undefined ? undefined : getDayBeginStr(begin),
    endTime: end === undefined ? undefined : getOffsetDayBeginStr(end, 1),
    clientId: filters.client?.val,
    salerId: filters.saler?.val,
    goodsSn: filters.goods?.goodsSn,
    paymentType: filters.paymentType,
    deliveryType: filters.deliveryType,
    consigneeAddress: filters.consigneeAddress || undefined,
  }
}
