import type { PromotedClient } from '@/features/clients/contactNotes'
import type { Screens } from '@/foundation/platform'
import type { PreselectionRule, ShareableGoods } from './types'

interface ForClient {
  /** For whom a quotation is made out. */
  clientId?: number
  clientName?: string
  /** The member of a client crowd to whom the goods are recommended. */
  isFromClientMasketingCenter?: PromotedClient
}

interface SelectionParams extends ForClient {
  sourcePage?: string
  /** The number of a goods item that starts ticked. */
  goodsSn?: string
  param?: PreselectionRule
  /** What the price screen has already. It takes the new choice, which ends the visit. */
  chosen?: readonly ShareableGoods[]
  onChosen?: (goods: readonly ShareableGoods[]) => Promise<unknown>
}

interface PriceParams extends ForClient {
  sourcePage?: string
  /** From the share sheet of a goods item. */
  isSelectedGoodsList?: readonly { spuId?: number }[]
  goodsItemList?: readonly { spuId?: number }[]
}

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.wechatSelfOrderPageView': object
    'eventmenu.wechatSelectGoodsList': SelectionParams
    'eventmenu.modifyPriceSharing': PriceParams
  }
}

/** Many goods at once, sent to customers at prices of their own. */
export const batchShareScreens = {
  'eventmenu.wechatSelfOrderPageView': {
    load: () => import('./introduction/BatchShareIntroduction.vue'),
  },
  'eventmenu.wechatSelectGoodsList': {
    load: () => import('./selection/GoodsSelection.vue'),
    right: 'commodityManView',
  },
  'eventmenu.modifyPriceSharing': {
    load: () => import('./prices/PriceSharing.vue'),
    right: 'commodityManView',
  },
} satisfies Screens
