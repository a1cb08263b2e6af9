import type { CopyOrder } from './types'

export interface PurchaseEditParams {
  /** A saved draft. */
  purchaseSn?: string
  /** What a new order starts with. */
  copyOrder?: CopyOrder
  goodsId?: number
  /** The copy is of a sale: its lines come without prices, and take their units' purchase prices. */
  saleToPurchase?: boolean
}

interface DetailParams {
  purchaseSn: string
  /** The order was completed a moment ago. */
  formPage?: 'purchaseEdit'
}

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.purchaseEdit': PurchaseEditParams
    'eventmenu.purchaseReturnEdit': PurchaseEditParams
    'eventmenu.purchaseList': object
    'eventmenu.purchaseReturnList': object
    'eventmenu.purchaseDetail': DetailParams
    'eventmenu.purchaseReturnDetail': DetailParams
    /** With the short link of a supplier's order, the scanner does not open. */
    'eventmenu.scanImportGoods': { shortUrl?: string }
  }
}

declare module '@/foundation/core/serverConfig' {
  interface BusinessConfig {
    /** A purchase's line starts at what its supplier asked the last time. */
    defaultSupplierLastPrice?: number
  }
}
