import type { SaleOrder } from '@/features/sales/types'
import type { MemberOrder, ShopOrder } from './types'

/** What selling several shop orders at once came to. The maps give reasons by order number. */
export interface SoldBatch {
  successNum?: number
  /** Converted, but left as drafts, as stock was short. */
  understockNum?: number
  understockMap?: Record<string, string>
  failNum?: number
  failMap?: Record<string, string>
}

/** Where an order goes. Two are the same when all four agree. */
export type OrderDelivery = Pick<
  ShopOrder,
  'consignee' | 'consigneeCellphone' | 'consigneeAddress' | 'deliveryType'
>

type Buyer = Pick<MemberOrder, 'clientId' | 'clientName' | 'memberId' | 'memberName' | 'salerId'>

/** The orders of one buyer that are to become one sale order. */
export interface TransInfo extends Buyer {
  ordersSns: string[]
  deliveryType?: number
  /** The sale takes the delivery of this order. */
  deliveryOrdersSn: string
}

/** A sale order that was made of one buyer's orders. */
export interface ConvertedOrder {
  orderSn?: string
  order?: Pick<SaleOrder, 'id' | 'ordersSn' | 'clientName' | 'state'>
}
