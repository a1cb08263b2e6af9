export interface StoreListParams {
  orderNo?: string
  /** With any status the list opens on the done documents. */
  status?: number | null
  clientObj?: { id: number; clientName: string }
}

export interface StoreDetailParams {
  orderNo: string
  /** 9 for a revoked pending document. */
  status?: number
  /** Whom a store-out serves. The document itself may not say. */
  clientId?: number
}

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.storeOutList': StoreListParams
    'eventmenu.storeInList': StoreListParams
    'eventmenu.storeOutOrderEdit': { orderNo: string }
    'eventmenu.storeInOrderEdit': { orderNo: string }
    'eventmenu.storeOutOrderDetail': StoreDetailParams
    'eventmenu.storeInOrderDetail': StoreDetailParams
  }
}
