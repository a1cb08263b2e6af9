import type { Figure, Flag } from '@/domain/goods/types'
import type { UnitRelation } from '@/domain/goods/types/units'
import type { SkuOption } from '@/domain/goods/types/list'
import type { ImportPicture } from './types'

/**
 * One unit of a SKU, as the import sends it. `goodSn` is spelled so. What is not known of a stored
 * unit is left out, and stays as it is.
 */
export interface UnitRecord {
  main?: Flag
  barCode: string
  name: string
  unitName: string
  enable: 1
  showOrder: null
  unitId?: number
  rate?: Figure
  switchRate?: Figure
  clientItemPriceNum: 0
  factoryPrice: Figure
  salePrice: Figure
  lowestTradePrice: Figure
  goodSn: string
}

export interface GoodModelRecord {
  barCode: string
  blandId: number | ''
  categoryId?: number | ''
  categoryId2: '1'
  categoryId3: '1'
  description: ''
  goodsSn: string
  isOnSale: 1
  name: string
  serialnoEnable: 0
  showOrder: 100
  skuEnable?: 0
  skuPriceEnable: Flag
  skuSysAttrEnable: 0
  spuBarCode: string
  storageLocationList: never[]
  storageLocationNames: ''
  unit: string
  warnNumberLow: ''
  warnNumberTop: ''
  weight: ''
  specs?: string
  remark?: string
  skuProperty?: string
}

export interface GoodsExtraRecord {
  batchEnable: 0
  endAge: null
  expiredWarning: null
  expiredWarningType: number
  goodsSn: string
  id: null
  originAddress: string | null
  shelfLife: Figure | null
  shelfLifeType: number
  startingAge: null
}

export interface PictureRecord {
  imgId: number
  imgUrl: string
  type: ImportPicture['type'] | 0
}

/** A SKU that the import creates. */
export interface SkuInsertItem {
  imgs: PictureRecord[]
  videos: never[]
  previewImg: Partial<ImportPicture & { imgUrl: string }>
  clientItemPriceList: never[]
  clientPointGoods: object
  goodsStoredList: never[]
  goodsUnitRelatedList: UnitRelation[]
  storageLocationList: never[]
  goodsExtra: GoodsExtraRecord
  goodModel: GoodModelRecord
  unitList: UnitRecord[]
}

export interface SpuRecord {
  /** Missing for a new goods item. */
  id?: number
  skuEnable: Flag
  spuBarCode?: string
  spuPropertyVOList: { propertyId: number }[]
  spuPropertyValueVOList: { propertyId: number; propertyValueId: number }[]
  spuSkuPropertyVOList: { propertyId: number; propertyValueId: number; goodsSn: string }[]
}

export interface NewGoodsRequest {
  goodsSkuInsertDTOList: SkuInsertItem[]
  /** Its specs, and the pictures of an item with specs, which none of its SKUs carries. */
  goodsSpu: SpuRecord & Pick<SkuInsertItem, 'imgs' | 'previewImg'>
}

/** A SKU of a stored goods item after the import. What it does not name stays as it is. */
export interface SkuUpdateItem {
  /** Missing for a new SKU. */
  goodId?: number
  goodsSn: string
  goodsUnitRelatedList: UnitRelation[]
  unitList: UnitRecord[]
}

export interface GoodsUpdateRequest {
  goodsSpu: SpuRecord
  goodsSkuList: SkuUpdateItem[]
}

/** A goods item with all its units, as the back end names it to an import. */
export interface SentGoods {
  spuId: number
  name: string
  isOnSale: Flag
  skuEnable: Flag
  serialnoEnable: Flag
  skuPriceEnable: Flag
  imgUrl: string
  optionList: SkuOption[]
  goodsUnitRelatedList: UnitRelation[]
}
