import type { CountHeader } from './types'

export interface CountEditParams {
  /** A saved draft. */
  orderNo?: string
  /** A count to copy, told by `order.orderFrom`; or a goods item to begin with, and its warehouse. */
  goods?: { order?: Partial<CountHeader>; goodsSn?: string; storehouseId?: number }
}

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.storeList': object
    'eventmenu.storeEdit': CountEditParams
    'eventmenu.storeDetail': { orderNo: string }
  }
}
