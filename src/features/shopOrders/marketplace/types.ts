import type { Flag } from '@/domain/lines/rules/types'

/** The marketplaces whose shops can be linked. */
export const SHOP_TYPES = [
  { value: 'taobao', text: '淘宝' },
  { value: 'alibaba', text: '1688' },
] as const

export type ShopType = (typeof SHOP_TYPES)[number]['value']

/** A shop that the merchant runs on a marketplace, and how its orders are handled. */
export interface Eshop {
  /** None for a new one. */
  id?: number
  name: string
  shopType: ShopType | ''
  /** The shop's account on the marketplace. */
  account?: string
  accountId: number | ''
  storehouseId: number | ''
  deliveryCompanyId: number | ''
  inUse?: Flag
  /** Its orders become sale orders by themselves. */
  isAutoTrans?: Flag
  /** The buyer's message comes along with an order. */
  synCustomerRemark?: Flag
  /** So does the seller's own remark. */
  synSallerRemark?: Flag
}

/** Who sends the shop's parcels, as its waybills name her. */
export const NO_SENDER = { sender: '', company: '', telphone: '', zipCode: '', address: '' }
export type EshopSender = Partial<typeof NO_SENDER>

export interface EshopRecord {
  eshopVO: Eshop
  eshopSendAddressVO: EshopSender
}

export type EshopRow = Pick<Eshop, 'id' | 'name' | 'shopType' | 'account' | 'inUse'>

/** How far a trade has come on the marketplace. */
export const TRADE_STATUS = {
  toPay: 'WAIT_BUYER_PAY',
  toSend: 'WAIT_SELLER_SEND_GOODS',
  sent: 'WAIT_BUYER_CONFIRM_GOODS',
  finished: 'TRADE_FINISHED',
  closed: 'TRADE_CLOSED',
} as const

export const EshopDelivery = { none: 1, byCompany: 4 } as const

export interface EshopOrderLine {
  id?: number
  thirdGoodsId: string
  thirdGoodsSkuid: string
  goodsName: string
  skuProperties: string
  picPath: string
  quantity?: number
  price?: number
  /** The goods item of the company that the marketplace's goods stand for, once linked. */
  eshopGoodsMapVO?: GoodsMap | null
}

export interface GoodsMap {
  eshopId: number | string
  /** The number of the company's own goods item. */
  innerGoodsKey: string
  thirdGoodsId: string
  thirdGoodsSkuid: string
}

/** An order as the list shows it. */
export interface EshopOrderRow {
  id?: number
  orderSn: string
  thirdOrderSn: string
  eshopName: string
  shopType: ShopType | ''
  status: string
  payTime?: number
  totalAmount?: number
  isSend?: Flag
  isPrintExpress?: Flag
  isTransToWholesaleOrder?: Flag
  thirdOrderRefundCount?: number
  consignee: string
  consigneeCellphone: string
  consigneeProvince: string
  consigneeCity: string
  consigneeDistrict: string
  consigneeAddress: string
  sender: string
  sendAddress: string
  sendTelphone: string
  remark: string
  deliveryType: number
  deliveryId: number | ''
  deliverySn: string
  eshopOrderDtList: EshopOrderLine[]
}

export type StoredEshopOrder = EshopOrderRow & { id: number }

export const isStoredOrder = (order: EshopOrderRow): order is StoredEshopOrder => !!order.id

/** What of an order can be changed, and what tells of its state. A save sends it back whole. */
export interface EshopOrderHeader {
  id: number
  orderSn?: string
  thirdOrderSn?: string
  eshopId?: number | ''
  eshopName?: string
  status?: string
  payTime?: number
  totalAmount?: number
  isSend?: Flag
  isTransToWholesaleOrder?: Flag
  storehouseId?: number | ''
  accountId?: number | ''
  remark?: string
}

export interface EshopOrderDelivery {
  deliveryType: number
  deliveryId?: number | ''
  deliverySn?: string
}

export interface EshopConsignee {
  /** The order's. */
  orderId: number
  consignee?: string
  cellphone?: string
  /** The names of the areas. */
  province?: string
  city?: string
  district?: string
  address?: string
}

export interface EshopOrder {
  eshopOrderVO: EshopOrderHeader
  eshopOrderDeliveryVO: EshopOrderDelivery
  eshopOrderConsigneeVO: EshopConsignee
  eshopOrderDtVOList: EshopOrderLine[]
}

/** The marketplaces' own areas, in one flat list. */
export interface EshopArea {
  id: number
  /** The area that it lies in; 1 for a province. */
  pid: number
  areaName: string
}

/** How an order is shipped, and under which number. */
export interface EshopShipment {
  orderId: number
  deliveryType: number
  deliveryId: number | ''
  deliverySn: string
}

/** A number given from the list. A number that JSON would change goes as text. */
export interface NumberedDelivery extends Omit<EshopShipment, 'deliverySn'> {
  deliverySn: string | number
  logisticsCompanyCode?: string
}
