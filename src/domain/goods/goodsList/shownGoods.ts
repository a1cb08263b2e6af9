import { setting } from '@/domain/company/settings'
import { getUserAccResource } from '@/foundation/core/appContext'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { cut } from '@/foundation/core/numbers/exact'
import { joinFacts } from '@/foundation/core/text/texts'
import { getGoodsList, type GoodsListOptions } from '../api/list'
import type { GoodsListRow } from '../types/list'
import type { GoodsInfo } from '../rules/goodsQuery'
import { priceRangeText } from '../rules/priceRange'

export const GOODS_ROW_HEIGHT = 88

/** A row with its texts, which are made once and not each time that it scrolls into sight. */
export interface ShownGoods extends GoodsListRow {
  note: string
  stockText: string
  tradePriceRange: string
  /** Empty for a user who may not see purchase prices. */
  factoryPriceRange: string
}

function stockText({ number, availableNumber, unit }: GoodsListRow): string {
  const shown = (quantity: number) => cut(quantity, ServerConfig.quantityPrecision)
  const waitsForStoreOut = availableNumber !== number && setting('woutOrWinStore')
  const available = waitsForStoreOut ? ` · 可用 ${shown(availableNumber)}` : ''
  return `库存 ${shown(number)}${unit}${available}`
}

export function toShownGoods(row: GoodsListRow): ShownGoods {
  const factoryPriceRange = row.skuEnable
    ? priceRangeText(row.skuMinFactoryPrice, row.skuMaxFactoryPrice)
    : priceRangeText(row.factoryPrice)
  return {
    ...row,
    note: joinFacts(row.skuEnable ? `${row.skuCount}个规格` : row.goodsSn, row.specs),
    stockText: stockText(row),
    tradePriceRange: row.skuEnable
      ? priceRangeText(row.skuMinTradePrice, row.skuMaxTradePrice)
      : priceRangeText(row.tradePrice),
    factoryPriceRange: getUserAccResource('goodsManPurchasePrice') ? factoryPriceRange : '',
  }
}

export async function getShownGoods(goodsInfo: GoodsInfo, options: GoodsListOptions) {
  const reply = await getGoodsList(goodsInfo, options)
  return { ...reply, rows: reply.rows.map(toShownGoods) }
}
