/*
 * Loads a page of shop goods and adds the display texts to its rows, leaving the rest of the page
 * as it came.
 */
import type { FormFields } from '@/foundation/core/http'
import { joinFacts } from '@/foundation/core/text/texts'
import { cut } from '@/foundation/core/numbers/exact'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { priceRangeText } from '@/domain/goods/rules/priceRange'
import { getShopGoods } from '../goodsApi'
import { priceRangeOf } from '../rules/printRows'
import type { ShopGoodsRow } from '../types'
import { shownGoodsSn } from '@/domain/goods/shownGoodsSn'

/** A row with its texts, which are made once and not each time that it scrolls into sight. */
export interface ShownShopGoods extends ShopGoodsRow {
  /**
   * The goods number, or a word for several specs, followed by the stock. A stock of 0 is shown;
   * an undefined one is left out.
   */
  note: string
  price: string
}

function toShown(row: ShopGoodsRow): ShownShopGoods {
  // Without a range, the price of the first SKU stands alone; with no SKU either, `priceRangeText`
  // gets undefined for both ends.
  const range = priceRangeOf(row)
  return {
    ...row,
    note: joinFacts(
      row.skuEnable ? '多规格' : shownGoodsSn(row.goodsSn),
      row.number !== undefined && `库存 ${cut(row.number, ServerConfig.quantityPrecision)}`,
    ),
    price: priceRangeText(range?.min ?? row.commoditySkuList[0]?.price, range?.max),
  }
}

export async function getShownShopGoods(conditions: FormFields) {
  const page = await getShopGoods(conditions)
  return { ...page, rows: page.rows.map(toShown) }
}
