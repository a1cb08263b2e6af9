/** A limited-time discount as the cloud lists it. */
export interface DiscountRow {
  id?: number
  activityName: string
  /** A time stamp, or a day as "yyyy-MM-dd". */
  validBegin?: number | string
  validEnd?: number | string
  /** 0 revoked, 2 not begun, 3 running, 4 ended. */
  status?: number
  synWechatShop?: number
  synOfflineStore?: number
  optimisticLockVersion?: number
  updaterName: string
}

/** The discount holds for one unit of a goods item, whichever its SKU. */
export interface UnitDiscount {
  spuId?: number
  unitId?: number
  activityDiscount?: number
}

export interface SavedDiscount {
  id?: number
  activityName: string
  validBegin: number
  validEnd: number
  synWechatShop?: number
  synOfflineStore?: number
  optimisticLockVersion?: number
  goodsList: UnitDiscount[]
}

/** A SKU in one of its units, as the goods query of a discount lists it. */
export interface DiscountSku {
  goodsSn: string
  unitId: number
  unitName: string
  tradePrice: number
  /** What the discounts of an activity name it by. */
  idUnitId: string
}

export interface SentDiscountGoods {
  spuId: number
  goodsSn: string
  name: string
  imagine: string
  skuInfo: DiscountSku[]
}

/** What the goods item's SKUs cost in one unit, and the discount that they share. */
export interface UnitGroup {
  unitId?: number
  unitName: string
  /** The different prices of its SKUs, from the lowest to the highest. */
  prices: number[]
  /** In per cent: 100 is the full price. Unknown where the cloud did not tell what it holds. */
  activityDiscount?: number
}

export interface DiscountGoods {
  spuId?: number
  goodsSn: string
  name: string
  imagine: string
  /** The numbers of all its SKUs. */
  goodsSnBatchStr: string
  units: UnitGroup[]
}
