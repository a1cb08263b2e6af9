import type {
  AreaId,
  DeliveryCompany,
  DeliverySender,
  ExpressCompany,
} from '@/domain/documents/delivery/types'

export interface Recipient {
  recipientName?: string
  recipientCellphone?: string
  recipientProvincesId?: AreaId
  recipientCityId?: AreaId
  recipientCountyId?: AreaId
  /** Street and number. */
  recipientDetailsAddr?: string
}

export const BUSINESS_STATUS = { valid: 1, revoked: 9 } as const

/**
 * The shipping record of a sale or a store-out, or one that was added by hand. A save sends it back
 * whole, without what the back end has not told.
 */
export interface ExpressOrder extends Recipient {
  id?: number
  orderSn?: string
  deliveryType?: number
  /** The number of its document. */
  businessSn?: string
  businessStatus?: number
  clientId?: number | null
  deliveryCompanyId?: number | null
  logisticsCompanyId?: number | null
  deliverySenderId?: number | null
  senderMobile?: string
  /** The carrier's number. A waybill that has one is subscribed. */
  deliverySn?: string
  remark?: string
  printCounts?: number
  deliveryCompanyName?: string
  logisticsCompanyName?: string
  logisticsName?: string
  /** The carrier, as the micro-shop reports it to the buyer. */
  wxCode?: string
}

/** An express order with what its ids stand for. These members travel with it when it is saved. */
export interface LinkedOrder extends ExpressOrder {
  deliveryCompanies?: DeliveryCompany
  deliverySender?: DeliverySender
  logisticsCompany?: ExpressCompany
  /** The names of the receiver's area. */
  baseAddress?: string
}

/** A list that could not be read is absent. */
export interface References {
  companies?: DeliveryCompany[]
  senders?: DeliverySender[]
  carriers?: ExpressCompany[]
}

/** Where a sale or a return goes. */
export interface Destination extends Recipient {
  ordersSn?: string
  remark?: string
}

export const REMARK_TYPE = { quick: 0, normalSetting: 1, waybillSetting: 2 } as const

/** A quick remark, or the setting by which the remarks of one kind of express order are made. */
export interface OrderRemark {
  id?: number
  type: number
  content?: string
  showOrder?: number
  /** A `RemarkConfig` as JSON text. */
  config?: string
  optimisticLockVersion?: number
}

export interface RemarkConfig {
  columns?: string[]
  /** Each goods item stands on a line of its own. */
  linefeed?: boolean
}

export interface RemarkColumn {
  ename: string
  cname?: string
}
