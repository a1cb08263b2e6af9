import type { Flag } from '@/domain/lines/rules/types'

/** Where a shop order stands. The first and the last code are ours to choose. */
export const MEMBER_ORDER_STATE = {
  toPay: 0,
  /** Paid or accepted: it can be made into a sale order. */
  toConfirm: 1,
  /** A sale order was made from it, which is still a draft. */
  toDeliver: 3,
  /** Sold or shipped. */
  toReceive: 5,
  completed: 9,
  cancelled: -1,
} as const

/** What the order list and the counts by state ask for. */
export const ORDERSTATUS = {
  all: '',
  pending: MEMBER_ORDER_STATE.toConfirm,
  forSale: MEMBER_ORDER_STATE.toDeliver,
  toBeReceived: MEMBER_ORDER_STATE.toReceive,
  completed: MEMBER_ORDER_STATE.completed,
  /** The list's tab of refunds and after-sales. */
  toAfterSales: 300,
  /** The open after-sales among the counts. */
  brdListAfterSales: 200,
} as const

export const PAYMENT_TYPE = {
  cod: 'cod',
  wxpay: 'wxpayPub',
  qrcodeTransfer: 'wechatQrcode',
  balance: 'balance',
  alipay: 'alipay',
} as const

/** Where an order came from, as far as it matters. */
export const PURCHASE_MARKET = 3

export interface ShopOrderLine {
  id?: number
  goodsSn: string
  goodsName: string
  goodsImg: string
  spuId?: number
  /** The goods item has specs. */
  skuEnable?: Flag
  unit: string
  /** In main units. */
  quantity?: number
  /** In the line's unit, as its prices are. */
  unitQuantity?: number
  price?: number
  truePrice?: number
  /** The price is what the client paid last time. */
  isUseClientLastPrice?: Flag
  promotionType: string
  /** In percent; absent when the promotion gives no discount. */
  promotionDiscount?: number
}

export interface AfterSalesRequest {
  afterSalesSn: string
  /** "refund", or "rejectAndRefund" where the goods come back. */
  afterSalesType: string
  /** 1 waits for the shop, 2 for the buyer's parcel, 3 for its receipt, 6 is done, -1 closed. */
  afterSalesState?: number | string
}

/** An order that a member of the micro-shop has placed. */
export interface ShopOrder {
  id?: number
  ordersSn: string
  state?: number
  createTime?: number
  paymentType: string
  /** 1 once the buyer has paid. */
  paymentStatus?: number
  /** The online payment's number. */
  tradeSn: string
  refundStatus: string
  /** Goods and freight. */
  totalAmount?: number
  /** The goods alone. */
  trueTotalAmount?: number
  deliveryAmount?: number
  businessRemark: string
  /** The sale order that was made from it. */
  wholesaleOrdersSn: string
  afterSales: { afterSalesList: AfterSalesRequest[] }
  memberId?: number
  memberName: string
  clientId: number | null
  clientName: string
  salerId: number | null
  consignee: string
  consigneeCellphone: string
  consigneeAddress: string
  /** As a delivery's kind. */
  deliveryType?: number
  originate?: number
  memberOrdersDtList: ShopOrderLine[]
}

/** One whose buyer is known. */
export type MemberOrder = ShopOrder & { memberId: number }

/** What the buyer asks for, as the shop answers it. The rest of the record goes back as it came. */
export interface RefundRequest {
  ordersSn?: string | null
  /** 1 refuses. */
  isRefuse?: number | null
  afterSalesType?: string | null
  reason?: string | null
}

export interface PriceChange {
  ordersSn: string
  deliveryAmount?: number
  memberOrdersDtList: { id: number; price: number; truePrice: number; discount: number }[]
}

export interface Shipping {
  /** 1 by express, 4 without. */
  logisticsType: number
  shippingList: {
    itemDesc: string
    trackingNo?: string
    expressCompany?: string
    consignorContact?: string
    receiverContact?: string
  }[]
}

/** A shop order that is to become a sale order. */
export interface TransferredOrder {
  ordersSn: string
  /** Empty for a buyer who is no client. */
  clientId: number | ''
  salerId: number | null
}
