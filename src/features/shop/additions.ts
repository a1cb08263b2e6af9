import type { VideoRecord } from '@/features/album/types'
import type { ShopGoodsSearch } from './rules/shopGoodsQuery'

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

    'eventmenu.brdMain': object
    'eventmenu.brdChart': object
    'eventmenu.shopDetail': object
    'eventmenu.brdPaymentSet': object
    'eventmenu.brdShopMainImageEdit': object
    'eventmenu.brdShopDecoration': object
    'eventmenu.BrdShopLesson': object
    'eventmenu.brdPageLinks': object
    'eventmenu.brdMarketing': object
    'eventmenu.wechatShopNotice': object
    'eventmenu.brdServiceGuarantee': object
    'eventmenu.brdCustomerServiceList': object
    'eventmenu.brdVisitorRecordList': object
    /** A member of the micro-shop with the client that she buys as. */
    'eventmenu.memberEdit': { id: number }
    /** The same, from a visit. */
    'eventmenu.brdMemberEdit': { id: number }
  }
}

declare module '@/foundation/core/lruPersistCache' {
  interface PersistCacheValues {
    /** What the shop's goods list was last narrowed to. */
    shopGoodsSearch: ShopGoodsSearch
  }
}

declare module '@/foundation/platform/events' {
  interface StaleMarks {
    /** A freight template was saved or deleted. */
    freightTemplets: undefined
  }
}
