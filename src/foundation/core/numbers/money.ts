import { ServerConfig } from '../serverConfig'
import { accAdd } from './decimal'
import {
  type Big,
  cut,
  getDecimalPlaces,
  type Numeric,
  parseBig,
  roundHalfUp,
  toFixed,
} from './exact'

const WAN = 10_000
const YI = 100_000_000

function pricePlaces(places?: number): number {
  return places && places > 0 ? places : ServerConfig.pricePrecision
}

function groupedDigits(amount: Big, places: number): string {
  const digits = toFixed(amount.abs(), places)
  let point = places > 0 ? digits.length - places - 1 : digits.length
  let grouped = digits.slice(point)
  for (; point > 3; point -= 3) grouped = `,${digits.slice(point - 3, point)}${grouped}`
  return digits.slice(0, point) + grouped
}

function moneyText(amount: Big, symbol: string, places: number): string {
  const digits = groupedDigits(amount, places)
  const isNegative = amount.s < 0 && /[1-9]/.test(digits)
  return symbol + (isNegative ? '- ' : '') + digits
}

/**
 * "¥1,234.50" or "¥- 1,234.50", by default with the company's symbol and price precision (which
 * places 0 also mean). An empty symbol gives the bare digits; what is no number, the empty text.
 */
export function lbCurrency(
  amount: Numeric,
  symbol = ServerConfig.currencySymbol,
  places?: number,
): string {
  const exact = parseBig(amount)
  return exact ? moneyText(exact, symbol, pricePlaces(places)) : ''
}

/** What lies beyond is the noise of a division. */
const MOST_PRICE_PLACES = 4

/**
 * The price of a document's line. One that came from a supplier's paper may have more places than the
 * company's, and shows them: the line's amount is worked out from them.
 */
export const linePrice = (price: Numeric) => lbCurrency(price, undefined, placesOfPrice(price))

export const placesOfPrice = (price: Numeric, usual = ServerConfig.pricePrecision): number =>
  Math.max(getDecimalPlaces(roundHalfUp(price, MOST_PRICE_PLACES)), usual)

/** As `lbCurrency`, but a loss too small for the places keeps its sign. */
export function lbCurrencyBig(amount: Numeric, symbol = '¥', places?: number): string {
  const exact = parseBig(amount)
  if (!exact) return ''
  return symbol + (exact.lt(0) ? '- ' : '') + groupedDigits(exact, pricePlaces(places))
}

/** A movement of money: "+ ¥12.00" or "- ¥12.00". */
export function lbCurrencyPlus(amount: Numeric, symbol?: string, places?: number): string {
  const exact = parseBig(amount)
  if (!exact) return ''
  const sign = exact.gt(0) ? '+ ' : '- '
  return (exact.eq(0) ? '' : sign) + lbCurrency(exact.abs(), symbol, places)
}

/** The places of money that is held, owed or paid. Who prices in whole yuan still pays cents. */
export const moneyPlaces = () => ServerConfig.pricePrecision || 2

/** As `lbCurrency`, for such money. */
export const lbMoney = (amount: Numeric) => lbCurrency(amount, undefined, moneyPlaces())

/**
 * Where prices have no places a sale comes to whole amounts, but for one from before that was so: what it
 * came to and what was paid for it show their cents, as what is owed for it does.
 */
export const hasCents = (amount: Numeric): boolean => parseBig(amount)?.mod(1).eq(0) === false

export const lbAmount = (amount: Numeric) => lbCurrency(amount, undefined, placesOfAmount(amount))

export const placesOfAmount = (amount: Numeric) =>
  hasCents(amount) ? moneyPlaces() : ServerConfig.pricePrecision

/** Such money as a movement: "+ ¥12.00" or "- ¥12.00". */
export const movedMoney = (amount: Numeric) => lbCurrencyPlus(amount, undefined, moneyPlaces())

/** A sum or balance on a screen of movements: no "+", and the minus where they have theirs. */
export const besideMovements = (amount: Numeric) =>
  parseBig(amount)?.lt(0) ? movedMoney(amount) : lbMoney(amount)

/** For receipts: at least two places, no symbol, no grouping, nothing rounded. */
export function printCurrency(amount: Numeric): string {
  const exact = parseBig(amount)
  return exact ? toFixed(exact, Math.max(2, getDecimalPlaces(exact))) : ''
}

/** The amount in 万 or 亿, or undefined when it is below the threshold. */
function compactText(
  amount: Numeric,
  threshold: number,
  symbol: string,
  places = 2,
): string | undefined {
  const exact = parseBig(amount)
  if (!exact || exact.abs().lt(threshold)) return undefined
  if (exact.abs().lt(YI)) return `${moneyText(exact.div(WAN), symbol, places)}万`
  return `${moneyText(exact.div(YI), symbol, places)}亿`
}

/** "¥12.35万" from 100,000 on. */
export function filterAmountTenThousand(
  amount: Numeric,
  symbol = ServerConfig.currencySymbol,
  places?: number,
): string {
  return compactText(amount, 10 * WAN, symbol, places) ?? lbCurrency(amount, symbol, places)
}

/** "¥1.23万" from 10,000 on. */
export function filterAmountTenThousandNew(
  amount: Numeric,
  symbol = ServerConfig.currencySymbol,
  places?: number,
): string {
  return compactText(amount, WAN, symbol, places) ?? lbCurrency(amount, symbol, places)
}

/** As `filterAmountTenThousand`, but a small amount keeps its own places unless some are given. */
export function filterAmountTenThousandPlus(
  amount: Numeric,
  symbol = ServerConfig.currencySymbol,
  places?: number,
): string {
  const exact = parseBig(amount)
  if (!exact) return ''
  return (
    compactText(exact, 10 * WAN, symbol, places) ??
    moneyText(exact, symbol, places || getDecimalPlaces(amount))
  )
}

/** Every partial sum of a list is ROUNDED to 2 places; a single value is CUT to them. */
export function sumFor2Places(amounts: Numeric | Numeric[]): number {
  if (!Array.isArray(amounts)) return cut(amounts, 2)
  return amounts.reduce<number>((total, amount) => accAdd(total, parseBig(amount)), 0)
}
