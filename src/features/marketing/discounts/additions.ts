import type { DiscountRow } from './types'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.marketingTools': object
    'eventmenu.promotionActivity': object
    'eventmenu.promotionEdit': {
      /** The listed discount to open. Without it, one is added. */
      item?: DiscountRow
      /** Goods with which a new one begins. */
      scanGoods?: { spuId: number }
    }
  }
}

declare module '@/foundation/platform/events' {
  interface StaleMarks {
    /** The limited-time discounts. */
    discounts: undefined
  }
}
