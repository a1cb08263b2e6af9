import type { Component } from 'vue'
import type { SubAppEntry } from './homeTextile/homeTextile'
import type { AssistedOrder } from './saleDetail/orderAssistant'
import type { ShopOrderLines } from './shopOrderLink'
import type { OrderSmsTipProps } from './smsTip'
import type { CopyOrder, SaleClient } from './types'

export interface SaleEditParams {
  /** A saved draft, or with `isOrderEdit` a sold order. */
  ordersSn?: string
  isOrderEdit?: boolean
  orderIndustryType?: number
  /** What a new order starts with. */
  copyOrder?: CopyOrder
  saleClient?: SaleClient
  goodsId?: number
  /** From "eventmenu.searchResult" the editor shows the line of those goods at once. */
  formPage?: string
}

export interface ReturnEditParams extends Omit<SaleEditParams, 'isOrderEdit' | 'saleClient'> {
  /** Also, with "saleDetail" the copied sale's serial numbers come along. */
  formPage?: string
  /** A store-out whose goods come back. */
  outOrderSn?: string
}

interface ListParams {
  /** The tab to start on. */
  queryState?: number
}

interface QuotationListParams {
  /** This quotation has just been made of an order's lines, and is shown over the list. */
  isSaleQuotation?: boolean
  priceOrderId?: number
}

export interface QuotationEditParams {
  /** Without one, a new quotation begins. */
  priceOrderId?: number
  /** The stored one is only what the new one starts with. */
  isCopy?: boolean
}

interface DetailParams {
  ordersSn: string
  orderIndustryType?: number
}

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.saleEdit': SaleEditParams
    'eventmenu.saleEditForRetail': Omit<SaleEditParams, 'isOrderEdit'>
    'eventmenu.saleSuccessModal': DetailParams
    /** A draft of which one of two online payments has been collected. */
    'eventmenu.salePartialPayment': SaleEditParams
    'eventmenu.saleReturnEdit': ReturnEditParams
    'eventmenu.sub_saleOrderEdit': SubAppEntry
    'eventmenu.sub_saleOrderDetail': SubAppEntry
    'eventmenu.saleList': ListParams
    'eventmenu.saleReturnList': ListParams
    'eventmenu.saleDetail': DetailParams
    'eventmenu.saleReturnDetail': DetailParams
    'eventmenu.orderQuotation': QuotationListParams
    'eventmenu.orderQuotationEdit': QuotationEditParams
    'eventmenu.orderQuotationDetail': { priceOrderId: number }
  }
}

declare module '@/foundation/core/serverConfig' {
  interface BusinessConfig {
    /** What the share button does: "eachTime", "shareOrder" or "shareTavrel". */
    orderShareType?: string
    /** How an order itself is shared: "web", "common" or "deposit". */
    shareElectronicTicket?: string
    /** With "wxaType" the maker's service mini program takes the place of the other two. */
    wxaType?: string
  }
}

declare module '@/foundation/platform/rooms' {
  interface Room {
    orderSmsTip?: (() => Promise<{ default: Component<OrderSmsTipProps> }>)[]
    /** What to do for an order's client, shown below the order's head. */
    orderAssistant?: (() => Promise<{ default: Component<AssistedOrder> }>)[]
    shopOrderLines?: (() => Promise<ShopOrderLines>)[]
  }
}
