/** What was found to differ from the books when a shift's goods were counted. */
export interface ExceptionReport {
  id?: number
  type?: number
  /** 1: handled, and so no longer to be changed. */
  handleStatus?: number
  optimisticLockVersion?: number
  actualGoodsSn: string
  actualGoodsName: string
  actualSkuProperty: string
  actualNumber?: number
}

export interface ShiftGoods {
  goodsSn: string
  goodsName: string
  /** The spec values as one text. */
  skuProperty: string
  imgUrl: string
  /** What the books say lies in the warehouse. */
  currentNumber?: number
  saleNumber?: number
  rotaRecordId?: number
  exceptionReport?: ExceptionReport
}

/** A chosen record as the sale editor remembers it. */
export interface Choice {
  val: number
  text: string
}

export interface ShiftRecord {
  id?: number
  optimisticLockVersion?: number
  groupId?: number
  storehouseId?: number
  clientId?: number
}

export interface ShiftTotals {
  number?: number
  saleNumber?: number
  saleAmount?: number
}

export interface Schedule {
  mayTakeOver: boolean
  storehouse?: Choice
  userIds: number[]
}

export interface ReconciledGoods {
  goodsSn: string
  goodsName: string
  skuProperty: string
  imgUrl: string
  takeStoredNumber?: number
  inStoredNumber?: number
  saleNumber?: number
  handStoredNumber?: number
}

export interface ReconciledTotals {
  goodsSkuTotal?: number
  takeStoredAmountTotal?: number
  inStoredAmountTotal?: number
  saleAmountTotal?: number
  handStoredAmountTotal?: number
}
