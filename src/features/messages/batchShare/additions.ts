import type { PromotedClient } from '@/features/clients/types'
import type { PreselectionRule, ShareableGoods } from './types'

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

interface ForClient {
  /** For whom a quotation is made out. */
  clientId?: number
  clientName?: string
  /** The member of a client crowd to whom the goods are recommended. */
  isFromClientMasketingCenter?: PromotedClient
}

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.wechatSelfOrderPageView': object
    'eventmenu.wechatSelectGoodsList': SelectionParams
    'eventmenu.modifyPriceSharing': PriceParams
  }
}
