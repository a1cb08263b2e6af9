/** What a period of the overview sends. A kind of period without a code sends none. */
export interface OverviewQuery {
  beginTime: number
  endTime: number
  /** 1 a day, 2 a week, 3 a month, 4 a year, 0 any days. */
  periodType?: number
}

/** "Reject" means returns: a member that ends in `InReject` is the same figure less what came back. */
export interface FinancialAndSalesData {
  receipt: number
  pay: number
  netAmount: number
  saleAmount: number
  saleAmountInReject: number
  saleCostAmount: number
  saleCostAmountInReject: number
  saleProfit: number
  saleProfitInReject: number
  /** In percent. */
  saleProfitRate: number
  saleProfitRateInReject: number
  /** Orders, and the main units on them. */
  saleNumber: number
  saleNumberInReject: number
  saleSkuNumber: number
  saleSkuNumberInReject: number
  saleRejectAmount: number
  purchaseNumber: number
  purchaseNumberInReject: number
  purchaseSkuNumber: number
  purchaseSkuNumberInReject: number
  purchaseRejectAmount: number
  purchaseAmount: number
}

export interface ClientData {
  newClientCount: number
  oldClientCount: number
  consumeClientCount: number
  rePurchaserClientCount: number
  averagePrice: number
}

export interface ClientConsumption {
  clientId?: number
  clientName: string
  totalAmount?: number
  /** Main units. */
  totalCount?: number
  /** Orders. */
  totalSaleCount?: number
}

export interface ClientDebt {
  clientId?: number
  clientName: string
  debtAmount?: number
}

export interface HotGoods {
  goodsId?: number
  goodsName: string
  salesVolume?: number
}

export interface SalerPerformance {
  userId?: number
  realName: string
  performance?: number
}

export interface BusinessTopList {
  clientConsumeList: ClientConsumption[]
  clientDebtList: ClientDebt[]
  hotSellingGoodsList: HotGoods[]
  salerPerformanceList: SalerPerformance[]
}

export interface BalanceSummary {
  accountBalance: number
  clientNeedPay: number
  supplierNeedPay: number
}

export interface StockTotals {
  totalPurchaseAmount: number
  totalQuantity: number
  expiredWarnGoodsNum: number
  storeWarnCount: number
}
