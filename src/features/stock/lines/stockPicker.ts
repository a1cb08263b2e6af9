import { createPickerChoices, NO_CATEGORY } from '@/domain/lines/goodsPicker/listChoices'
import type { GoodsQuery } from '@/domain/lines/search/types'
import { defineWindow } from '@/foundation/platform'
import type { StockDocument } from './types'

const openPicker = defineWindow(() => import('./picker/StockPicker.vue'))

/** Gives the function that opens the document's goods picker, as the user last left it. */
export function stockPickerOf(document: StockDocument) {
  const choices = createPickerChoices({
    picker: { isClassic: true, hasPlainLists: true },
    source: {},
  })
  return (keyword?: string) => {
    if (keyword !== undefined) choices.showOnly(keyword)
    return openPicker({ document, choices })
  }
}

/** The conditions of a page, as the goods requests of stock documents name them. */
export function stockGoodsFields(query: GoodsQuery & { page: number }) {
  const { page, searchKey, categoryIdsStr, specs, remark, blandId, dimensions } = query
  return {
    page,
    searchKey,
    specs,
    remark,
    blandId,
    dimensions,
    categoryIdsStr: categoryIdsStr === String(NO_CATEGORY) ? 'none' : categoryIdsStr,
    tradePriceBegin: query.minSalesPrice,
    tradePriceEnd: query.maxSalesPrice,
  }
}
