import type { Figure, Flag } from './figures'
import type { SkuUnit, GoodsUnit, UnitEntry, UnitRelation } from './units'
import type { StorageLocations, OpeningStock, SerialNoChange } from './stock'

/**
 * A goods item (SPU) is made of SKUs: one when it has no specs, else one for each combination of
 * spec values. Orders and stock know only SKUs, by `id` (also `goodsId`, `goodId`) or `goodsSn`.
 */

export type { Figure, Flag }

/** What the back end has not told of an entry is absent, and a save leaves that as it is. */
export interface Brand {
  id: number
  name: string
  isShow?: Flag
  showOrder?: number
}

export interface Category {
  id: number
  name: string
  /** 0 at the top level. */
  pid: number
  /** 0 at the top level. */
  level?: number
  imgUrl?: string
  isShow?: Flag
  ifShow?: Flag
  showOrder?: number
}

/** The back end calls a spec a property. */
export interface Spec {
  id: number
  name: string
  defaultType?: Flag
}

export interface SpecGroup {
  id: number
  propertyId: number
  name: string
}

export interface SpecValue {
  id: number
  propertyId: number
  groupId: number
  name: string
  showOrder?: number
  defaultType?: Flag
  /** 0 once it was stopped. */
  status?: Flag
}

/** A spec of one goods item, with the values that the item comes in. */
export interface ChosenSpec {
  propertyId: number
  propertyName: string
  values: SpecValue[]
}

/** One spec value of a SKU. A list of these, as JSON text, is its `skuProperty`. */
export interface SkuSpecValue {
  pid: number
  pname: string
  vid: number
  vname: string
}

/** What the back end has not told of a stored SKU is absent, and a save leaves that as it is. */
export interface GoodModel {
  id?: number
  spuId?: number
  goodsSn: string
  name: string
  /** Of the main unit. */
  barCode: string
  spuBarCode: string
  blandId?: number | ''
  /** The first of its categories. */
  categoryId?: number | ''
  categoryId2?: '1'
  categoryId3?: '1'
  description?: string
  /** A free line of text such as "550ml", not the specs that make SKUs. */
  specs?: string
  remark?: string
  isOnSale?: Flag
  serialnoEnable?: Flag
  batchEnable?: Flag
  showOrder?: number
  skuEnable: Flag
  skuPriceEnable: Flag
  /** The weight is kept for each SKU. */
  skuSysAttrEnable: Flag
  skuProperty?: string
  /** The name of the main unit. */
  unit: string
  tradePrice?: Figure
  factoryPrice?: Figure
  warnNumberLow?: Figure | null
  warnNumberTop?: Figure | null
  /** In kilograms. */
  weight?: Figure
  storageLocationList: StorageLocations[]
  storageLocationNames: string
  optimisticLockVersion?: number
}

/** A stored SKU. Its `name` includes its spec values, `originalName` does not. */
export interface GoodsVO extends GoodModel {
  id: number
  spuId: number
  originalName: string
  imgUrl: string
  /** All its categories; `categoryId` is the first. */
  categoryIds?: number[]
}

/** Of a stored SKU, too, only what the back end has told. */
export interface GoodsExtra {
  id: number | null
  goodsSn: string
  batchEnable?: Flag
  /** In hours, whichever unit `shelfLifeType` shows it in. */
  shelfLife?: Figure | null
  shelfLifeType?: number
  /** In hours, whichever unit `expiredWarningType` shows it in. */
  expiredWarning?: Figure | null
  expiredWarningType?: number
  originAddress?: string
  startingAge?: Figure | null
  endAge?: Figure | null
  homeTextileType?: number | null
  /** What speaks for the goods. The editor leaves it as it is. */
  sellPoint?: string
  postStatus?: Flag
  postContent?: string
  wechatShopOnsaleStatus?: Flag
}

export interface ClientItemPrice {
  clientItemId: number
  price: Figure
  goodsSn: string
  barCode: string | null
  unitId?: number
  /** Only in replies. */
  main?: Flag
}

/** A picture, or the one video that may stand first in a list. */
export interface MediaItem {
  /** Of the picture's relation to the goods, -1 before that is saved; of a video, its media id. */
  id: number
  imgId?: number
  url: string
  name?: string
  mediaId?: number
  /** 1 marks the cover. */
  type?: 1 | 'video'
  sourceId?: number
  videoId?: number
  videoUrl?: string
  titleImgUrl?: string
  duration?: number
  videoDuration?: number
}

export interface SavedMedia {
  imgs: { id: number; imgId: number; imgUrl: string }[]
  videos: { videoId: number; mediaId: number }[]
  previewImg: { imgId?: number; imgUrl?: string }
}

export interface SkuItem extends SavedMedia {
  goodModel: GoodModel
  goodsExtra: GoodsExtra
  unitList: UnitEntry[]
  goodsUnitRelatedList: UnitRelation[]
  clientItemPriceList: ClientItemPrice[]
  goodsStoredList: OpeningStock[]
  storageLocationList: StorageLocations[]
  /** Its points settings. Without them, an update leaves those that are stored. */
  clientPointGoods?: Record<string, unknown>
  /** What was changed among the serial numbers in stock, if anything. */
  serialNoList?: SerialNoChange[]
}

/** A goods item as it is inserted and updated. Its own media are the main pictures of its SKUs. */
export interface GoodsSpuInfo extends SavedMedia {
  id?: number
  skuEnable: Flag
  barCode: string
  categoryIds?: number[]
  /** The values of the custom attributes, by `columnName`. */
  attributes?: Record<string, string>
  spuPropertyVOList: { propertyId: number }[]
  spuPropertyValueVOList: { propertyId: number; propertyValueId: number }[]
  spuSkuPropertyVOList: { propertyId: number; propertyValueId: number; goodsSn: string }[]
  goodsSkuInsertDTOList: SkuItem[]
}

export interface SkuDetail {
  goodsVO: GoodsVO
  goodsExtraVO: GoodsExtra
  goodsUnitList: SkuUnit[]
  goodsClientItemList: ClientItemPrice[]
}

export interface SpuDetail {
  spuQueryVO: {
    id: number
    skuEnable: Flag
    barCode: string
    /** Null for goods without a brand. */
    bland?: Pick<Brand, 'id' | 'name'> | null
    categoryList?: Category[]
    attributes: Record<string, string>
    specList: ChosenSpec[]
    unitList: GoodsUnit[]
  }
  goodsSkuList: (SkuDetail & { imgList: MediaItem[] })[]
}

export interface CustomAttribute {
  id: number
  name: string
  columnName: string
  /** 2 is a choice from `options`; every other type is typed. */
  type: number
  options: { value: string }[]
}

/** `state` 1 is in use. */
export type ListedAttribute = Pick<CustomAttribute, 'name' | 'columnName'> & { state: number }

export interface WarningNotice {
  /** The kind of notice, by the numbers of the notice settings. */
  noticeType?: number
  noticeSwitch: Flag
}

/** A client category: a price grade. */
export interface ClientItem {
  id: number
  name: string
  isShow?: Flag
  showOrder?: number
  /** 1 when every goods item has a price for this category. */
  priceStatus?: Flag
  /** 0 when the user made it. A built-in category can be neither renamed nor deleted. */
  sysType?: number
}
