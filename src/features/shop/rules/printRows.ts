import type { ShopGoodsRow } from '../types'

/** The lowest and the highest price of a goods item's SKUs, where they differ. */
export function priceRangeOf({ commoditySkuList }: Pick<ShopGoodsRow, 'commoditySkuList'>) {
  const prices = commoditySkuList.map(({ price }) => price)
  const [min, max] = [Math.min(...prices), Math.max(...prices)]
  return prices.length > 0 && min !== max ? { min, max } : undefined
}

/** What the printer list is handed of the goods that the shop knows. */
export function processingPrintData(rows: readonly ShopGoodsRow[]) {
  return rows
    .filter(({ commodityId }) => commodityId)
    .map((row) => {
      if (!row.skuEnable) return { goodsSn: row.goodsSn }
      const range = priceRangeOf(row)
      return {
        goodsSn: row.defaultGoodsSn,
        times: 1,
        ...(range && { skuMinTradePrice: range.min, skuMaxTradePrice: range.max }),
      }
    })
}
