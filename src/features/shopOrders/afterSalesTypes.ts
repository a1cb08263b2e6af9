import type { ReturnAddress } from '@/features/shop/settingsTypes'
import type { AfterSalesRequest, ShopOrderLine } from './types'

export const AFTER_SALES_TYPE = {
  refund: 'refund',
  /** The goods come back too. */
  rejectAndRefund: 'rejectAndRefund',
} as const

/** `refunding` ends by itself, in `refundFailed` or `completed`. */
export const AFTER_SALES_STATE = {
  waitsForShop: 1,
  waitsForParcel: 2,
  waitsForReceipt: 3,
  refundFailed: 4,
  refunding: 5,
  completed: 6,
  closed: -1,
} as const

type SentAddress = Pick<
  ReturnAddress,
  'sellerRecipientName' | 'sellerCellphone' | 'sellerRecipientArea' | 'sellerToPoint'
>

/** What a buyer asks for after her order, with the address that she was told to send goods to. */
export interface MemberOrdersAfterSales extends AfterSalesRequest, SentAddress {
  ordersSn: string
  /** 0 when the money goes back outside the online payment. */
  businessType?: number | string
  /** The code of the shop's reason; absent or 0 when the buyer withdrew. */
  refuseReason?: number
  refuseRemark: string
  /** The parcel that brings the goods back. */
  deliverySn: string
  memberName: string
  createTime?: number
  reason: string
  refundAmount?: number
  imgUrls: string[]
}

export interface AfterSalesGoods extends Omit<ShopOrderLine, 'spuId' | 'skuEnable'> {
  /** The variant's own picture. */
  skuImgUrl: string
  actualPrice?: number
  colorId?: number | null
  colorName: string
  sizeId?: number | null
  sizeName: string
  /** Pieces in a packet, for goods sold by packets. */
  packetNumber?: number
}

export const LINKED_DOCUMENT = { saleReturn: '1', clientRecord: '2', companyRecord: '3' } as const

export interface LinkedDocument {
  businessSn: string
  kind: (typeof LINKED_DOCUMENT)[keyof typeof LINKED_DOCUMENT]
}

export interface AfterSalesDetail {
  memberOrdersAfterSalesVO: MemberOrdersAfterSales
  /** How many requests the order has had. */
  afterSalesNumber?: number
  memberOrdersAfterSalesGoodsList: AfterSalesGoods[]
  memberOrdersAfterSalesRelationDTO: {
    orderClientId: number | null
    orderSalerId: number | null
    wholesaleAccountId?: number | null
    businessList: LinkedDocument[]
  }
  /** Why the payment service refused the refund. */
  payTradeRefund: { remark: string }
}
