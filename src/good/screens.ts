import type { Screens } from '@/platform'
import type { BarcodeInfo, Flag } from './types'

/** A goods item that was just created. `id` is that of its first SKU. */
export interface NewGoods {
  id: number
  spuId: number
  goodsSn: string
  name: string
  skuEnable: Flag
  /** How many to buy, where it was created for a purchase; else 1. */
  num: number
}

export interface GoodEditParams {
  /** Either names the stored goods item: one of its SKUs, or the item itself. */
  id?: number
  spuId?: number
  /** The stored goods item is only the template of a new one. */
  isCopyAdd?: boolean
  /** What a new goods item starts with. */
  good?: Partial<BarcodeInfo> | null
  barCode?: string
  /** Hears once of each goods item that is created, before the editor is left. */
  onSaved?: (goods: NewGoods) => unknown
}

declare module '@/platform/screens' {
  interface ScreenParams {
    'eventmenu.goodEdit': GoodEditParams
    'eventmenu.addGoodsForPurchase': GoodEditParams & Required<Pick<GoodEditParams, 'onSaved'>>
  }
}

const editor = { load: () => import('./goodsEdit/GoodsEdit.vue'), right: 'goodsManEdit' }

export const goodScreens = {
  'eventmenu.goodEdit': editor,
  'eventmenu.addGoodsForPurchase': { ...editor, needsParams: true },
} satisfies Screens
