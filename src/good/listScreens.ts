import type { Screens } from '@/platform'
import type { GoodsListRow } from './listTypes'
import type { GoodsInfo } from './rules/goodsQuery'

interface BatchOperationParams {
  /** The filters to start with. */
  goodsInfo?: GoodsInfo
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
}

interface GoodScanParams {
  /** The id of the SKU. */
  code: number
  goodsSn?: string
  /** The editor of a document that the user has come from, such as "SALE_EDIT". */
  formPage?: string
}

declare module '@/platform/screens' {
  interface ScreenParams {
    'eventmenu.storeTab': object
    'eventmenu.goodScanMain': GoodScanParams
    'eventmenu.batchOperation': BatchOperationParams
  }
}

export const goodListScreens = {
  'eventmenu.storeTab': { load: () => import('./goodsList/GoodList.vue'), right: 'goodsManView' },
  'eventmenu.goodScanMain': {
    load: () => import('./goodsDetail/GoodScanMain.vue'),
    needsParams: true,
  },
  'eventmenu.batchOperation': {
    load: () => import('./goodsBatch/BatchOperation.vue'),
    right: 'goodsManEdit',
  },
} satisfies Screens
