export interface StorageLocations {
  storehouseId: number
  storageLocationNames: string[]
}

/** Opening stock of one warehouse, in main units. */
export interface OpeningStock {
  storehouseId: number
  number: number
}

/** The stock of one SKU in main units. A warehouse without an entry has never held it. */
export interface SkuStock {
  goodsSn: string
  goodsStoredVOList: { storehouseId: number; number: number }[]
}

/** What a warehouse really holds of a SKU, in main units. */
export interface StockCount {
  goodsSn: string
  storehouseId: number
  number: number
}

/** A serial number in stock. Without `serialNo` the row only names a warehouse. */
export interface SerialRow {
  storehouseId: number
  storehouseName: string
  /** The SKU's stock in that warehouse. */
  number?: number
  serialNo?: string | null
  remark?: string | null
}

export interface SerialNoChange {
  storehouseId: number
  serialNo: string
  remark: string
  change: 'added' | 'removed' | 'remarked'
}
