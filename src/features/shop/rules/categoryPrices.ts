/*
 * Turns the flat price list of a draft into one titled table for each distinct goods id, in the
 * order in which the ids first appear. Rows follow the categories and, within a category, the
 * units.
 */
import type { CommodityDraft } from './commodityDraft'

export interface CategoryPriceRow {
  label: string
  price: number
}

interface NamedCategory {
  id: number
  name: string
}

/**
 * What each client category pays in the catalogue, by SKU and unit. A price without a unit holds for
 * all of them.
 */
export function categoryPriceRows(draft: CommodityDraft, categories: readonly NamedCategory[]) {
  const { clientItemPriceList: prices, commodityVO, goodsVo, unitList, skus } = draft
  const goodsIds = [...new Set(prices.map(({ goodsId }) => goodsId))]
  return goodsIds.map((goodsId) => {
    const sku = skus.find(({ catalogueId }) => catalogueId === goodsId)
    const rows = categories.flatMap(({ id, name }) =>
      unitList.flatMap(({ unitId, unitName }): CategoryPriceRow[] => {
        // The first match wins, so a price without a unit that stands before one for unit 7 is
        // shown for unit 7 too.
        const found = prices.find(
          (price) =>
            price.goodsId === goodsId &&
            price.clientItemId === id &&
            (price.unitId == null || price.unitId === unitId),
        )
        const label = unitList.length > 1 ? `${name} / ${unitName ?? ''}` : name
        // A price of 0 keeps its row.
        return found?.price == null ? [] : [{ label, price: found.price }]
      }),
    )
    return { title: (goodsVo.skuEnable && sku?.specValueName) || commodityVO.name || '', rows }
  })
}
