import type { OfferedGoods } from '@/foundation/services/posters/goodsPosters'
import type { WayGroup } from '@/foundation/services/sharing/sheet/ways'
import type { WithGaps } from '@/foundation/widgets'

/** A goods item as the micro-shop offers it for sharing. */
export interface ShareInfo {
  /** The goods that were asked about. */
  goodsId?: number
  /** Its id in the micro-shop, which cards and codes carry. Absent for goods that the shop lacks. */
  commodityId?: number
  isPutOnSale: number
  /** 1 when any SKU of its goods item is. */
  isSpuPutOnSale: number
  shareTitle: string
  description: string
  /** For links; the raw one is for cards. */
  shareImg: string
  shareImgRaw: string
  shareLink: string
  shortShareLink: string
  shopLogo: string
  shopName: string
}

type Prices = 'originalPrice' | 'tradePrice' | 'retailPriceFactory' | 'retailPriceArea'

/** A goods item as the shop's customers see it. */
export interface ShopItem {
  commodityVO: Pick<OfferedGoods, 'name' | 'defaultPic' | Prices> & { isActivitiedCoupon?: boolean }
  imgUrl: string[]
  lstCoupon: { minConsume?: number | null; benifitAmount?: number | null }[]
  deliveryFeeTempletVO?: { id?: number | null } | null
}

export interface Discounts {
  hasMemberDiscount: boolean
  hasPointDiscount: boolean
}

/** The posts about one goods item. */
export interface AlbumSummary {
  postCount?: number
  postViewCount?: number
}

/** One picture of one SKU. `type` 1 is its cover. */
export interface SkuPicture {
  type?: number
  goodsId?: number
  goodsSn: string
  optimisticLockVersion?: number
  imgUrl: string
  skuProperty?: string
}

/** Whose pictures the poster screen shows. A post that names no goods has no `id`. */
export interface PosterSubject {
  id?: number
  name?: string
  goodsSn?: string
  /** Its main picture. */
  imgUrl?: string
  /** The description that can be copied. */
  remark?: string
}

export interface SheetContent {
  /** What is being shared. */
  name: string
  picture?: string
  groups: WithGaps<WayGroup>
}
