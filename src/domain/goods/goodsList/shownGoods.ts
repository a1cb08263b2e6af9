/*
 * Loads a page of goods and turns each row into one with its display texts ready. The texts depend
 * on company settings and on the user's rights at the time of loading, so a later change shows
 * only once the rows are loaded again.
 */
import { inUnits, stockNote } from '../rules/stock/stockInUnits'
import { setting } from '@/domain/company/settings'
import { getUserAccResource } from '@/foundation/core/appContext'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { cut } from '@/foundation/core/numbers/exact'
import { joinFacts } from '@/foundation/core/text/texts'
import { getGoodsList, type GoodsListOptions } from '../api/list'
import type { GoodsListRow, UnitRate } from '../types/list'
import type { GoodsInfo } from '../rules/goodsQuery'
import { priceRangeText } from '../rules/priceRange'
import { shownGoodsSn } from '../shownGoodsSn'

export const GOODS_ROW_HEIGHT = 88

/** A row with its texts, which are made once and not each time that it scrolls into sight. */
export interface ShownGoods extends GoodsListRow {
  note: string
  stockText: string
  isOutOfStock: boolean
  /** The main unit, for which the prices stand. */
  unit: string
  tradePriceRange: string
  /** Empty for a user who may not see purchase prices. */
  factoryPriceRange: string
}

/**
 * Rates are counted in main units, so the main unit is the one with rate 1.
 */
const isMainUnit = ({ rate }: UnitRate) => rate === 1

function stockText({ number, availableNumber = number, unitInfoList }: GoodsListRow): string {
  // An unknown quantity gives no text at all, unlike a quantity of 0.
  if (number === undefined) return ''
  const places = ServerConfig.quantityPrecision
  // With conversion off, the quantity is told in the main unit alone.
  const units = setting('unitConversionEnabled') ? unitInfoList : unitInfoList.filter(isMainUnit)
  const available = setting('woutOrWinStore') ? availableNumber : undefined
  // Where the available stock is not in use, it is made equal to the number, so the note gets no
  // difference between them. Goods without units get the bare number.
  return stockNote({ number, availableNumber: available ?? number }, (quantity = 0) =>
    units.length > 0 ? inUnits(quantity, units, places) : String(cut(quantity, places)),
  )
}

/** Goods without a number are never taken for one another. */
export const keyOfGoods = ({ goodsSn, id }: GoodsListRow) => goodsSn || id || undefined

/**
 * Goods with SKUs show the span from lowest to highest price, others their one price. Stock of 0
 * or below counts as out of stock, but unknown stock does not.
 */
export function toShownGoods(row: GoodsListRow): ShownGoods {
  const factoryPriceRange = row.skuEnable
    ? priceRangeText(row.skuMinFactoryPrice, row.skuMaxFactoryPrice)
    : priceRangeText(row.factoryPrice)
  return {
    ...row,
    note: joinFacts(
      row.wechatShopOnsaleStatus === 1 && '已上架',
      row.skuEnable ? '多规格' : shownGoodsSn(row.goodsSn),
      row.specs,
    ),
    stockText: stockText(row),
    isOutOfStock: row.number !== undefined && row.number <= 0,
    unit: row.unitInfoList.find(isMainUnit)?.unitName ?? '',
    tradePriceRange: row.skuEnable
      ? priceRangeText(row.skuMinTradePrice, row.skuMaxTradePrice)
      : priceRangeText(row.tradePrice),
    factoryPriceRange: getUserAccResource('goodsManPurchasePrice') ? factoryPriceRange : '',
  }
}

export async function getShownGoods(goodsInfo: GoodsInfo, options: GoodsListOptions) {
  const reply = await getGoodsList(goodsInfo, options)
  // Whatever else the reply holds is passed on unchanged beside the rows.
  return { ...reply, rows: reply.rows.map(toShownGoods) }
}
