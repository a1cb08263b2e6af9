/*
 * Turns SKU rows into short price or weight texts. Rows are first filtered, by main unit or by
 * sale flags, then `numbersOf` makes numbers of the chosen field, and the lowest and highest of
 * these are written out. Where no number is left, the text is empty.
 */
import { ServerConfig } from '../serverConfig'

type Figure = number | string | null | undefined
type Rows<Row> = readonly Row[] | null | undefined
/**
 * The field may be absent from a row; such a row passes the types and drops out in `numbersOf`.
 */
type UnitRow<Field extends string> = { unitMain?: Figure } & Partial<Record<Field, Figure>>

interface SaleRow {
  price?: Figure
  commodityOnSale?: Figure
  isOnSale?: Figure
}

/**
 * `parseFloat` reads the text of each figure, so null, undefined and '' become NaN and are dropped
 * instead of counting as 0.
 */
function numbersOf(figures: Figure[]): number[] {
  return figures.map((figure) => parseFloat(String(figure))).filter(Number.isFinite)
}

function rangeText(values: number[], symbol: string): string {
  // Without this, `Math.min()` of nothing would put Infinity in the text.
  if (values.length === 0) return ''
  const lowest = Math.min(...values)
  const highest = Math.max(...values)
  return lowest === highest ? `${symbol}${lowest}` : `${symbol}${lowest}-${highest}`
}

/**
 * Both flags must be 1; `Number` lets them arrive as 1 or "1".
 */
function pricesOnSale(rows: Rows<SaleRow>): number[] {
  const onSale = (rows ?? []).filter(
    (row) => Number(row.commodityOnSale) === 1 && Number(row.isOnSale) === 1,
  )
  return numbersOf(onSale.map((row) => row.price))
}

/** "¥12.5-30" over the SKU rows of the main unit. */
export function tradePriceRangeCurrency<Field extends string>(
  rows: Rows<UnitRow<NoInfer<Field>>>,
  field: Field,
  symbol = ServerConfig.currencySymbol,
): string {
  const mainRows = (rows ?? []).filter((row) => Number(row.unitMain) === 1)
  return rangeText(numbersOf(mainRows.map((row) => row[field])), symbol)
}

/** "0.5-2" over the SKU rows of the main unit. */
export function weightRange<Field extends string>(
  rows: Rows<UnitRow<NoInfer<Field>>>,
  field: Field,
): string {
  // The empty symbol must be passed, as leaving it out would bring in the currency symbol.
  return tradePriceRangeCurrency(rows, field, '')
}

/** The lowest price among the rows that are on sale. */
export function skuOnSaleMinPrice(
  rows: Rows<SaleRow>,
  symbol = ServerConfig.currencySymbol,
): string {
  const prices = pricesOnSale(rows)
  return prices.length > 0 ? `${symbol}${Math.min(...prices)}` : ''
}

/** The range of prices among the rows that are on sale. */
export function skuEnableSkuOnSaleMinPrice(
  rows: Rows<SaleRow>,
  symbol = ServerConfig.currencySymbol,
): string {
  return rangeText(pricesOnSale(rows), symbol)
}
