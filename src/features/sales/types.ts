import type { Delivery } from '@/domain/documents/delivery/types'
import type { SavedLine } from '@/domain/lines/rules/savedLines'
import type { Trade } from '@/domain/documents/online/types'
import type { CombinedPay } from '@/domain/documents/rules/payments'
import type { OrderState, SaveType } from '@/domain/documents/types'
import type { SerialRow } from '@/domain/lines/rules/serialNos'
import type { ClientChoice } from '@/features/clients/types'
import type { PhoneNumber } from '@/foundation/core/text/phoneNumbers'
import type { Flag, TradeType } from '@/domain/lines/rules/types'

export const PROMOTION_TYPE = { pointDiscount: 1, pointCash: 2, coupon: 100 } as const
export type PromotionType = (typeof PROMOTION_TYPE)[keyof typeof PROMOTION_TYPE]

/** What the user decides about an order, besides its lines and payments. */
export interface OrderHeader {
  /** Id 0 is the anonymous client, or with a name a new client whom the save creates. */
  clientId: number
  clientName: string
  depotId: number
  salerId?: number
  businessTime: number
  /** When the client fetches her goods: a morning or an afternoon. Empty where none is chosen. */
  pickUpTime?: number | ''
  remark: string
  otherCost: number
  otherAccountItemId?: number
  wipeZero: number
  promotionTypeArr: PromotionType[]
  /** The percentage paid under the points discount. */
  promotionDiscount?: number
  /** What points pay. */
  promotionAmount: number
  couponPromotionAmount: number
  /** The coupon's id. */
  promotionId?: number
  /** Of a return: 1 where its payments are collected from the client, 0 where they are refunded. */
  payOrCharge?: Flag
}

/** The header of a saved sale order or sale return. */
export interface SaleOrder extends OrderHeader {
  id: number
  ordersSn: string
  /** 1 for a sale, 2 for a return. */
  itemType: number
  state: OrderState
  optimisticLockVersion?: number
  updateTime: number
  /** The client's mobile number. */
  cellPhone?: PhoneNumber
  depotName: string
  salerName: string
  handlerId: number
  handlerName: string
  otherAccountItemName: string
  printCounts?: number
  /** The lines alone. */
  totalAmount: number
  /** The lines less coupon and points. */
  trueTotalAmount: number
  /** Paid with the order itself. Missing where the cloud did not send its payments. */
  alreadyPaid?: number
  /** Settled by receipts since. */
  receiptFinished: number
  /** What payments and receipts have left. */
  receiptRemain: number
  /** The cloud did not tell of receipts, so that is what the payments alone have left. */
  lacksReceipts?: boolean
  /** Points earned less points spent. A sold order's are part of the client's points already. */
  scoreChange?: number
  /** The text "true" once a store-out document was made from the order. */
  isAssociationWout: 'true' | 'false'
  /** 1 for one that was made from an order of the micro-shop, with that order's number. */
  preOrdersType?: number
  preOrdersSn?: string
  /** All that were merged into it. */
  memberOrdersSns?: string[]
  /** Of a return: the sale that it was copied from. */
  sourceSn?: string
}

/** A saved line. Until its goods are loaded, their sale price is taken to be its own. */
export interface OrderGood extends SavedLine {
  optimisticLockVersion?: number
  type: TradeType
  isGift: Flag
  goodsRemark: string
  /** Stored out by store-out documents, in main units. Not every cloud tells it. */
  outNumber?: number
  /** The same in the line's unit. */
  outUnitNumber: number
  /** Of a return: the id of the sale's line that it was copied from. */
  copyTimeStamp?: number
}

export interface OrderDetail {
  order: SaleOrder
  orderGood: OrderGood[]
  saleCombinedPays: CombinedPay[]
  serialNos: (SerialRow & { goodsSn: string })[]
  orderDelivery?: Delivery
  /** How often its waybill was printed, as a number or a text. */
  expressInfo?: { printCounts?: number | string | null }
  salePayTrade?: Trade
}

export interface SaleGood {
  /** The line's id in the sold order that is being changed. */
  orderGoodsId?: number
  goodId: number
  unitId: number
  unitQuantity: number
  price: number
  discount: number
  truePrice: number
  isGift: Flag
  remark: string
  batchId?: number
  serialNos: string[]
}

export interface SaveOrderRequest {
  saveType: SaveType
  /** A saved order names its number and the version that was loaded or last saved. */
  order: OrderHeader & { ordersSn?: string; optimisticLockVersion?: number }
  saleGoods: SaleGood[]
  saleCombinedPays: CombinedPay[]
  orderDelivery?: Delivery
  /** A sold order is being changed. */
  isOrderEdit?: boolean
  /** Where sales wait for a store-out, this one is stored out at once. */
  isWout?: boolean
  /** The client's pay code. It is charged by a request of its own. */
  authCode?: string
}

/** Goods that come back may name their batch by its number, and the save then puts it on file. */
export interface ReturnGood
  extends
    SaleGood,
    Pick<OrderGood, 'type' | 'copyTimeStamp' | 'batchSn' | 'produceDate' | 'expireDate'> {}

export interface SaveReturnRequest extends Pick<
  SaveOrderRequest,
  'saveType' | 'saleCombinedPays' | 'orderDelivery' | 'authCode'
> {
  /** `sourceSn` is the sale that it was copied from, `outOrderSn` the store-out. */
  order: SaveOrderRequest['order'] & { sourceSn?: string; outOrderSn?: string }
  saleGoods: ReturnGood[]
}

/** What a save answers of the header. Whether it is a draft now follows from the kind of save. */
export type SaveReplyHeader = Pick<
  SaleOrder,
  | 'id'
  | 'ordersSn'
  | 'optimisticLockVersion'
  | 'handlerId'
  | 'handlerName'
  | 'businessTime'
  | 'pickUpTime'
> &
  Partial<Pick<SaleOrder, 'clientId' | 'clientName'>>

export interface SavedOrder extends Pick<
  SaleOrder,
  'id' | 'ordersSn' | 'optimisticLockVersion' | 'clientId' | 'clientName'
> {
  saleCombinedPays: CombinedPay[]
  orderDelivery?: Pick<Delivery, 'id' | 'optimisticLockVersion'>
  /** What went wrong beside a sale that was booked. */
  warning?: string
}

export interface OrderEditCheck {
  allowed: boolean
  message?: string
}

/** `point` points pay `amount` of money. */
export interface PointCashRule {
  point: number
  amount: number
}

/** Every whole `consumeAmount` of an order earns `pointIncome` points. */
export interface ConsumePointRate {
  consumeAmount: number
  pointIncome: number
}

export interface PointRules {
  usePointAsDiscount: boolean
  usePointAsCash: boolean
  clientPointAsCashConfigs?: PointCashRule
  consumePointRate?: ConsumePointRate
}

/** One of the client's coupons, measured against the order's lines. */
export interface ApplicableCoupon {
  couponId: number
  couponCode: string
  couponName: string
  benifitAmount: number
  validEnd?: number
  isCanUse: boolean
  /** What the lines still lack. */
  shortage: number
}

export interface CouponQuery {
  clientId: number
  /** `tradePrice` is the line's true price. */
  goodsList: { goodsSn: string; tradePrice: number; quantity: number }[]
  couponCode?: string
  /** The coupon that this order holds stays on offer to it. */
  orderSn?: string
  isEdit?: boolean
}

/** `val` 0 is the anonymous client, or with a name a new client whom the save creates. */
export interface SaleClient extends ClientChoice {
  /** Nobody has been chosen yet, not even the anonymous client. */
  isUnchosen?: boolean
}

/** A document that a new order is filled from. */
export interface CopyOrder {
  /** Its prices were promised to its client, and another one gets her own. */
  orderType?: 'quotation'
  order: Partial<
    Pick<
      SaleOrder,
      | 'ordersSn'
      | 'sourceSn'
      | 'clientId'
      | 'clientName'
      | 'depotId'
      | 'remark'
      | 'salerId'
      | 'salerName'
    >
  > & {
    /** The editor of a source that is no sale. Its prices are not ones to sell at. */
    orderFrom?: 'purchaseEdit' | 'storeTransferEdit'
  }
  goodsGroup: OrderGood[]
  /** A revoked sale whose place the new one takes. */
  corrected?: Pick<OrderDetail, 'order' | 'saleCombinedPays'>
}
