import type { ShopGoodsRow } from '@/features/shop/types'
import type { Flag } from '@/domain/goods/types'

/** A goods item of the micro-shop that can be shared. */
export type ShareableGoods = Pick<ShopGoodsRow, 'categoryId' | 'categoryIds'> & { spuId: number }

interface Priced {
  price?: number
  /** What it cost without the client category whose price this is. */
  own?: Pick<Priced, 'price'>
}

/** What one unit of a goods item costs in this share. */
export interface UnitEntry extends Priced {
  /** Of the SKU in this unit. */
  id: number
  goodsSn: string
  /** None for goods without a unit. */
  unitId: number | null
  unitName: string
  main: boolean
  /** How many main units it holds. */
  rate?: number
}

export interface SkuEntry extends Priced {
  skuId: number
  goodsSn: string
  unitId: number | null
  unitName: string
  unitMain: boolean
  /** Its spec values, as in "红/L". */
  propertyValuesStr: string
}

/** A chosen goods item with its temporary prices, which reach neither the catalogue nor the next share. */
export interface SharedGoods extends ShareableGoods {
  /** Of goods with specs, the numbers of all their SKUs, joined by commas. */
  goodsSn: string
  goodsName: string
  imgUrl: string
  skuEnable: Flag
  /** It is on sale in the micro-shop. */
  isOnSale?: Flag
  /** Counts only for goods without unit entries. */
  tradePrice?: number
  goodUnitList: UnitEntry[]
  /** The SKUs of goods with specs, unit by unit, those in the main unit first. */
  unitSkuList: SkuEntry[][]
  /** The names of the specs, as in "颜色/尺码". */
  propertyFieldsStr: string
}

/** What a client category pays for a SKU in one unit. */
export interface CategoryPrice {
  goodsSn: string
  skuId: number
  price?: number
}

/** A share as the back end keeps it, with what its card needs. */
export interface ShareInfo {
  /** The shared goods and their prices. */
  commodityQuotationId: number | string
  uuid: string
  shareTitle: string
  shareImgs: string[]
  serviceTags: string[]
  shopLogo: string
  shopName: string
}

/** The members of the catalogue's goods that a share is made of. Our own choice. */
export interface SentShare {
  /** 1 also puts the goods on sale that are not; else those are left out. */
  type: Flag
  goodsList: {
    spuId: number
    /** The shop's own price holds where none is sent. */
    tradePrice?: number
    goodUnitList: { id: number; price?: number }[]
    commoditySkuList: { skuId: number; price?: number }[]
  }[]
}

/** The goods of one category of the first level, as texts joined by commas. */
export interface CategoryCount {
  categoryId?: number | string
  commodityIds?: string
  goodsIds?: string
  goodsSns?: string
  spuIds?: string
}

/** Ticks all goods with a label, or with a freight template. */
export type PreselectionRule =
  { isLabel: true; val: 'isBest' | 'isHot' | 'isNew' } | { isLabel?: false; id?: number | '' }
