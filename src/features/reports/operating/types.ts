/** The business of one period, net of returns. */
export interface SaleAndPurchaseData {
  saleAmount: number
  saleNumber: number
  /** In main units, as `purchaseSkuNumber`. */
  saleSkuNumber: number
  purchaseAmount: number
  purchaseNumber: number
  purchaseSkuNumber: number
}
