import type { AlbumForGoods } from './albumForGoods'
import type { PictureSearch } from './pictureSearch'
import type { GoodsInfo, GoodsSort } from './rules/goodsQuery'
import type { GoodsSharing } from './shareGoods'
import type { GoodsChange } from './staleMarks'
import type { Flag } from './types'
import type { BarcodeInfo } from './types/barcodeRules'
import type { GoodsListRow } from './types/list'

export interface GoodEditParams {
  /** Either names the stored goods item: one of its SKUs, or the item itself. */
  id?: number
  spuId?: number
  /** The stored goods item is only the template of a new one. */
  isCopyAdd?: boolean
  /** What a new goods item starts with. */
  good?: Partial<BarcodeInfo> | null
  barCode?: string
  goodsSn?: string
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
  sort?: GoodsSort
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

declare module '@/foundation/core/lruPersistCache' {
  interface PersistCacheValues {
    /** The filters of the goods list, while the user is on another tab. */
    goodsListInfo: GoodsInfo
  }
}

declare module '@/foundation/platform/events' {
  interface StaleMarks {
    /** A client category was saved or deleted, or the price switches were. */
    clientItems: undefined
    /** A category was saved or deleted. */
    goodsCategories: undefined
    /** A notice to the staff was switched or changed. */
    workNotices: undefined
    /** Without a goods item, any number of them may have changed. */
    goods: GoodsChange | undefined
    /** The micro-shop's goods: their state, settings, pictures or videos. */
    shopGoods: undefined
  }
}

declare module '@/foundation/platform/rooms' {
  interface Room {
    /** Tells a user once what sharing in batches is. Answers whether she went on to read more. */
    batchShareIntroduction?: (() => Promise<() => Promise<boolean>>)[]
    albumForGoods?: (() => Promise<{ default: AlbumForGoods }>)[]
    pictureSearch?: (() => Promise<PictureSearch>)[]
    goodsSharing?: (() => Promise<GoodsSharing>)[]
  }
}
