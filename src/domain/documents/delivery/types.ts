/** How goods reach the client. The last two are also the kinds of a company and of an express order. */
export const DeliveryServiceType = {
  selfPickUp: 1,
  fixedPoint: 2,
  /** By the shop's own car. */
  songche: 3,
  /** By a logistics company, whose number is typed or scanned. */
  normal: 4,
  /** By electronic waybill, whose number is issued when it is subscribed. */
  cainiao: 5,
} as const

/** Who issues an electronic waybill. */
export const DeliveryTypes = { SFORDERONLINE: 1, CAINIAO: 2 } as const

/** A level of an area: empty or absent where none is chosen. */
export type AreaId = number | '' | null

export interface NetPoint {
  id?: number
  name: string
  phone?: string
  address?: string
}

/** A logistics company as the shop has set it up. */
export interface DeliveryCompany {
  id: number
  name: string
  deliveryType?: number
  /** The express company that it is linked to, which gives it the codes below. */
  logisticsCompanyId?: number | null
  deliverySenderId?: number | null
  siteUrl?: string
  netPoints?: NetPoint[]
  cainiaoCode?: string
  kdnCode?: string
  logisticsCompanyCode?: string
  logisticsCompanyName?: string
  logisticsName?: string
}

/** What a company of electronic waybills is set up with. */
export interface WaybillSetting {
  orderOnlineType?: number | null
  /** The shipping address under which the shop has subscribed to the company's waybills. */
  cainiaoAddrsDetails?: string
  printTemplateUrl?: string
  printTemplateName?: string
  printTemplateSize?: string
  sfPaymentType?: number | null
  monthAccount?: string
  sfExpType?: number | null
}

/** A company as it is read for a change, and sent back whole. */
export interface CompanyDocument {
  deliveryCompany: Omit<DeliveryCompany, 'id' | 'netPoints'> & WaybillSetting & { id?: number }
  netPoints?: NetPoint[]
}

/** A carrier of the platform's list. */
export interface ExpressCompany {
  id: number
  name: string
  logisticsName?: string
  logisticsCompanyCode?: string
  /** Its code in the waybill network. */
  cainiaoCode?: string
  /** Its code at the trace service. */
  kdnCode?: string
}

export interface DeliverySender {
  id: number
  senderName?: string
  senderMobile?: string
  senderProvincesId?: AreaId
  senderCityId?: AreaId
  senderCountyId?: AreaId
  senderDetailsAddr?: string
  /** Area and street in one text, composed by the back end. */
  senderCompleteAddr?: string
  optimisticLockVersion?: number
}

/** A document's delivery, or a client's default one. */
export interface Delivery {
  id?: number
  optimisticLockVersion?: number
  clientId?: number | null
  deliveryType: number
  /** The company's id. The back end sends only the ids; company and net point are looked up. */
  deliveryId?: number | null
  deliveryCompany?: DeliveryCompany
  deliveryNetId?: number | null
  deliveryNet?: NetPoint
  deliveryNetPhone?: string
  deliverySn?: string
  orderOnlineType?: number | null
  contact?: string
  contactNumber?: string
  recipientProvincesId?: AreaId
  recipientCityId?: AreaId
  recipientCountyId?: AreaId
  /** Street and number. */
  toPoint?: string
  /** Where and how to deliver to a designated point. With a company, the address as one text. */
  fixedPoint?: string
  beginPoint?: string
  carNumber?: string
  driverName?: string
  driverPhone?: string
}

export interface TraceStep {
  acceptTime: string
  acceptStation: string
}

/** The way of a parcel, oldest step first. */
export interface Trace {
  traces: TraceStep[]
}
