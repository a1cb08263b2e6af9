/** A batch as a document's line keeps it. */
export interface LineBatch {
  /** Missing while the batch is new. */
  batchId?: number
  batchSn: string
  produceDate?: number
  expireDate?: number
  /** The batch's stock in the document's warehouse, in main units, where it is known. */
  batchSnNumber?: number
}

/** A batch of one SKU with its stock in one warehouse. */
export interface StoredBatch {
  batchId: number
  batchSn: string
  goodsSn: string
  storehouseId: number
  produceDate?: number
  expireDate?: number
  /** Hours before expiry from which it counts as near expiry. */
  expiredWarning?: number
  /** In main units. */
  number: number
}

/** As the batch stock lists it, with its goods and its warehouse. */
export interface ListedBatch extends StoredBatch {
  goodsName: string
  unit: string
  storehouseName: string
  /** In hours; its type is the unit that it is shown in. */
  shelfLife?: number
  shelfLifeType?: number
}

/** By which the batch stock is narrowed. */
export const BATCH_GOODS_STATE = { normal: 1, nearExpiry: 2, expired: 3 } as const

export interface BatchSums {
  warningBatchStoredSum: number
  expireBatchStoredSum: number
  batchStoredSum: number
}

export const BATCH_STATUS = { usable: 2 } as const

/** A batch as the look-ups by date and by number give it. */
export interface GoodsBatch extends Pick<
  StoredBatch,
  'batchSn' | 'produceDate' | 'expireDate' | 'number'
> {
  id: number
  /** Only the look-up by number gives these two. */
  goodsSn?: string
  status?: number
}

/** Where a document draws its batches from. */
export interface BatchPlace {
  storehouseId?: number
  /** What this saved document holds of a batch counts as there for it. */
  ordersSn?: string
  /** What the drafts of other sales hold is not there for it. */
  isForSale?: boolean
}
