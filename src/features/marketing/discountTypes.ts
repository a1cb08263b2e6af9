/** A limited-time discount as the cloud lists it. */
export interface DiscountRow {
  id: number
  activityName: string
  /** A time stamp, or a day as "yyyy-MM-dd". */
  validBegin: number | string
  validEnd: number | string
  /** 0 revoked, 2 not begun, 3 running, 4 ended. */
  status: number
  synWechatShop: number
  synOfflineStore: number
  optimisticLockVersion: number
  updaterName: string
}

/** The discount holds for one unit of a goods item, whichever its SKU. */
export interface UnitDiscount {
  spuId: number
  unitId: number
  activityDiscount: number
}

export interface SavedDiscount {
  id?: number
  activityName: string
  validBegin: number
  validEnd: number
  synWechatShop: number
  synOfflineStore: number
  optimisticLockVersion?: number
  goodsList: UnitDiscount[]
}
