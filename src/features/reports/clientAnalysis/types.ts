/** What clients did in one period. */
export interface ClientProfile {
  consumeClientCount: number
  newClientCount: number
  oldClientCount: number
  rePurchaserClientCount: number
  /** Of those who bought, in percent. */
  rePurchaserRate: number
  averagePrice: number
  saleAmount: number
  saleNumber: number
  saleQuantity: number
}

/** The period asked for, and the one before it. */
export interface ClientProfileReport {
  cur: ClientProfile
  prev: ClientProfile
}

export interface ClientProfileQuery {
  beginTime: number
  endTime: number
  /** As in `OverviewQuery`. */
  periodType?: number
  storeId?: number
  userIds?: number[]
}
