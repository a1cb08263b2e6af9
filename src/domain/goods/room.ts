import type { Room } from '@/foundation/platform'
import type { Flag } from './types'
import type { BarcodeInfo } from './types/barcodeRules'
import type { GoodsListRow } from './types/list'
import type { GoodsInfo } from './rules/goodsQuery'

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
  /** The share sheet needs the goods published: the album and shop switches start on. */
  fromShare?: boolean
  /** It says so, as the sheet has given no reason of its own. */
  withTip?: boolean
  /** Hears once of each goods item that is created, before the editor is left. */
  onSaved?: (goods: NewGoods) => unknown
}

interface BulkChangesParams {
  /** The filters to start with. */
  goodsInfo?: Partial<GoodsInfo>
  /** Starts ticked. */
  selectGoods?: GoodsListRow
  /** Chooses one goods item without specs, which is to become a SKU of another. */
  isFromGoodRelated?: boolean
  /** The number of the goods that is that SKU at present. */
  goodsSn?: string
  /** The numbers of the goods that are other SKUs already. */
  relatedGoodsSnList?: string[]
  /** Without an id, the present relation ends. */
  onRelated?: (goodsId?: number) => unknown
  /** Chooses goods for the album, and hands them to `onChosen` in the order of their ticks. */
  isFromAblum?: boolean
  /** Answers whether it has taken them. If not, the screen stays with its ticks. */
  onChosen?: (goods: GoodsListRow[]) => Promise<boolean>
}

interface GoodsDetailParams {
  /** The id of the SKU. */
  code: number
  goodsSn?: string
  /** The editor of a document that the user has come from, such as "SALE_EDIT". */
  formPage?: string
}

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.goodEdit': GoodEditParams
    'eventmenu.addGoodsForPurchase': GoodEditParams & Required<Pick<GoodEditParams, 'onSaved'>>
    'eventmenu.storeTab': object
    'eventmenu.goodScanMain': GoodsDetailParams
    'eventmenu.batchOperation': BulkChangesParams
    'eventmenu.goodsCategory': object
    'eventmenu.generateBarCode': object
    'eventmenu.specList': object
  }
}

const editor = { load: () => import('./goodsEdit/GoodsEdit.vue'), right: 'goodsManEdit' } as const

export default {
  screens: {
    'eventmenu.goodEdit': editor,
    'eventmenu.addGoodsForPurchase': { ...editor, needsParams: true },
    'eventmenu.storeTab': {
      load: () => import('./goodsList/GoodsList.vue'),
      right: 'goodsManView',
    },
    'eventmenu.goodScanMain': {
      load: () => import('./goodsDetail/GoodsDetail.vue'),
      needsParams: true,
    },
    'eventmenu.batchOperation': {
      load: () => import('./bulkChanges/BulkChanges.vue'),
      right: ({ isFromAblum }) => (isFromAblum ? 'goodsManView' : 'goodsManEdit'),
    },
    'eventmenu.goodsCategory': {
      load: () => import('./categories/GoodsCategory.vue'),
      right: 'goodsManView',
    },
    'eventmenu.generateBarCode': {
      load: () => import('./barcodeRules/BarcodeRules.vue'),
      right: 'barcodeConfigView',
    },
    'eventmenu.specList': {
      load: () => import('./specs/list/SpecList.vue'),
      right: 'goodsManView',
    },
  },
} satisfies Room
