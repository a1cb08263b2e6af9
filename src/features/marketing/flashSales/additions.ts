import type { FlashSale } from './types'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    /** The goods page names its goods, but none is chosen for the user. */
    'eventmenu.flashSale': { goodsId?: number; timeStamp?: number }
    'eventmenu.flashSaleEdit': {
      /** The listed flash sale to open. Without it, one is added. */
      detailInfo?: { item: FlashSale }
    }
  }
}

declare module '@/foundation/platform/events' {
  interface StaleMarks {
    flashSales: undefined
  }
}
