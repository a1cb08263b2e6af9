import type { VideoRecord } from '@/features/album/types'
import type { Screens } from '@/foundation/platform'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    /** "storeTab" when it was opened from the menu of the catalogue's list. */
    'eventmenu.brdGoodsList': { formPage?: 'storeTab' }
    'eventmenu.brdGoodsEdit': {
      /** The commodity's id in the shop, or "goodsSn" followed by the goods' number. */
      brdGoodsId?: number | string
      /** With `skuEnable`, the goods item with all its SKUs. */
      brdGoodsSpuId?: number
      skuEnable?: boolean
    }
    'eventmenu.brdGoodsVideoBind': {
      good: { goodsSn: string; name: string }
      /** An empty record when none is bound. */
      goodVideo: Partial<VideoRecord>
      onBound: (video: Partial<VideoRecord>) => unknown
    }
    'eventmenu.brdShippingSet': object
    /** Without an id, a template is added. */
    'eventmenu.brdFreightgEdit': { id?: number; timeStamp?: number }
  }
}

/** The micro-shop's goods and what their delivery costs. */
export const goodsScreens = {
  'eventmenu.brdGoodsList': {
    load: () => import('./goodsList/ShopGoodsList.vue'),
    right: 'commodityManView',
  },
  'eventmenu.brdGoodsEdit': {
    load: () => import('./goodsEdit/ShopGoodsEdit.vue'),
    right: 'commodityManView',
    needsParams: true,
  },
  'eventmenu.brdGoodsVideoBind': {
    load: () => import('./goodsVideo/VideoBind.vue'),
    right: 'commodityManEdit',
    needsParams: true,
  },
  'eventmenu.brdShippingSet': {
    load: () => import('./freight/FreightSettings.vue'),
    right: 'freightConfig',
  },
  'eventmenu.brdFreightgEdit': {
    load: () => import('./freight/FreightEdit.vue'),
    right: 'freightConfig',
  },
} satisfies Screens
