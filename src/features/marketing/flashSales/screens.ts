import type { Screens } from '@/foundation/platform'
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

const right = 'marketingManagementView'

export const flashSaleScreens = {
  'eventmenu.flashSale': { load: () => import('./list/FlashSaleList.vue'), right },
  'eventmenu.flashSaleEdit': { load: () => import('./edit/FlashSaleEdit.vue'), right },
} satisfies Screens
