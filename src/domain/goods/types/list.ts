import type { RowsPage } from '@/foundation/core/http/replies'
import type { Flag } from '.'
import type { SkuUnit } from './units'

/** In lists and filters 1 is in use and 2 is stopped, unlike in the goods record. */
export type SaleState = 1 | 2

/** One goods item of the list, with the prices and the stock of all its SKUs. */
export interface GoodsListRow {
  /** Of its first SKU, as is the goods number. */
  id: number
  /** The SKU whose number or barcode was searched for, else the first. */
  goodId: number
  /** Tells the rows apart. */
  goodsSn: string
  name: string
  specs: string
  picture: string
  skuEnable: Flag
  /** In use while any of its SKUs is. */
  isOnSale: SaleState
  /** 1 where any of its SKUs is known to be on sale in the micro-shop. */
  wechatShopOnsaleStatus: Flag
  /** Empty where the back end does not name the units. */
  unitInfoList: UnitRate[]
  tradePrice?: number
  skuMinTradePrice?: number
  skuMaxTradePrice?: number
  /** The purchase prices are absent for a user who may not see them. */
  factoryPrice?: number
  skuMinFactoryPrice?: number
  skuMaxFactoryPrice?: number
  number?: number
  availableNumber?: number
}

export type UnitRate = Pick<SkuUnit, 'unitName' | 'rate'>

/** `records` counts the goods on all pages. */
export type GoodsListPage = RowsPage<GoodsListRow> & { records: number }

/** One SKU in one warehouse. A figure is '' where the warehouse has never held it. */
export interface StockRow {
  storehouseId: number
  storehouseName: string
  /** 1 is enabled. */
  status: number
  number: number | ''
  availableNumber: number | ''
  woutNumber: number | ''
  winNumber: number | ''
}

/** A line of a count document: what was counted, and what the books said before. */
export interface CountedLine {
  goodsSn: string
  number: number
  beforeNumber: number
}

/** Other price types are the ids of client categories. */
export const PriceType = { purchase: -1, sale: -2, lowest: -3 } as const

export type CalculateType = 'add' | 'sub' | 'mul' | 'div'

export interface FixedPriceEntry {
  priceType: number
  priceNew: number
  /** The other units get the new price times their rate. */
  synUnitPrice: Flag
}

export interface AdjustedPriceEntry extends Omit<FixedPriceEntry, 'priceNew'> {
  oldPriceType: number
  calculateType: CalculateType
  adjustPrice: number
}

/** In a batch, a SKU stands for its whole goods item. */
export interface BatchGoods {
  id: number
  goodsSn: string
}

export interface BatchPriceRequest<Entry = FixedPriceEntry | AdjustedPriceEntry> {
  lstGoods: BatchGoods[]
  goodsIds: number[]
  remark: string
  isCoverRemark: Flag
  priceList: Entry[]
}

export const UNCLASSIFIED = -1

export interface CategoryChange {
  id: number
  categoryId: number
  categoryIds: number[]
}

/** One unit of one SKU of a goods item. */
export interface SkuOption {
  goodId: number
  goodsSn: string
  isOnSale: Flag
  /** 1 when its goods item has specs. */
  skuEnable: Flag
  skuProperty: string
  serialnoEnable: Flag
  /** Of the SKU together with its unit. */
  idUnitId: string
  /** 0 while no main unit has been chosen. */
  unitId: number
  unitName: string
  main: Flag
  rate: number
  barCode: string
  tradePrice: number
  /** Absent for a user who may not see purchase prices. */
  factoryPrice?: number
  lowestTradePrice: number | null
}

export interface NamedGoods {
  goodsSn: string
  name: string
}

/** A category with the ids of all below it, joined by commas. */
export interface FilterCategory {
  id: number
  name: string
  ids: string
}
