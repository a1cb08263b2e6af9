import {
  cut,
  parseBig,
  product,
  quotient,
  roundHalfUp,
  toNumber,
} from '@/foundation/core/numbers/exact'
import type { Figure } from '../types'
import { MAIN_UNIT, type UnitRow } from './unitChain'

/** What one SKU holds for one of its units. */
export interface UnitValues {
  /** Each is absent when the back end has not told it, perhaps for want of a right. '' is no price. */
  salePrice?: Figure
  factoryPrice?: Figure
  lowestTradePrice?: Figure
  barCode: string
  /** By the id of the client category. */
  clientPrices: Record<number, Figure>
  /** The key of the unit for which the user has entered a price: this one, or one that it follows. */
  enteredFor?: Partial<Record<PriceKind, number>>
}

/** By the key of the unit's row. A unit for which nothing was entered may be missing. */
export type ValuesByUnit = Record<number, UnitValues>

export const OWN_PRICES = ['salePrice', 'factoryPrice', 'lowestTradePrice'] as const

/** One of the goods' own prices, or the id of a client category. */
export type PriceKind = (typeof OWN_PRICES)[number] | number

/** Without these, a unit would be sold and bought for nothing. */
const NEEDED_PRICES: PriceKind[] = ['salePrice', 'factoryPrice']

export function valuesOf(units: ValuesByUnit, unitKey: number): UnitValues {
  const empty = { salePrice: '', factoryPrice: '', lowestTradePrice: '', barCode: '' }
  return units[unitKey] ?? { ...empty, clientPrices: {} }
}

export function priceOf(units: ValuesByUnit, unitKey: number, kind: PriceKind): Figure {
  const values = valuesOf(units, unitKey)
  return (typeof kind === 'number' ? values.clientPrices[kind] : values[kind]) ?? ''
}

export function withPrice(
  units: ValuesByUnit,
  unitKey: number,
  kind: PriceKind,
  price: Figure,
): ValuesByUnit {
  const values = valuesOf(units, unitKey)
  const changed =
    typeof kind === 'number'
      ? { clientPrices: { ...values.clientPrices, [kind]: price } }
      : { [kind]: price }
  return { ...units, [unitKey]: { ...values, ...changed } }
}

export function withBarCode(units: ValuesByUnit, unitKey: number, barCode: string): ValuesByUnit {
  return { ...units, [unitKey]: { ...valuesOf(units, unitKey), barCode } }
}

export const withoutBarCodes = (units: ValuesByUnit, barCodes: string[]): ValuesByUnit =>
  Object.keys(units)
    .map(Number)
    .filter((key) => barCodes.includes(valuesOf(units, key).barCode))
    .reduce((result, key) => withBarCode(result, key, ''), units)

/** 0 is a price; an empty field is none. */
export const isSet = (figure: Figure | null | undefined) => parseBig(figure) !== undefined

/** A typed price is cut and loses its sign. */
function typedPrice(typed: Figure, precision: number): Figure {
  const price = parseBig(typed)
  return price ? cut(price.abs(), precision) : ''
}

/** The price of another unit, ROUNDED. Rates are true rates. */
function convertPrice(price: Figure, from: number, to: number, precision: number): Figure {
  return isSet(price) ? roundHalfUp(quotient(product(price, to), from).abs(), precision) : ''
}

export interface PriceEntry {
  kind: PriceKind
  unit: UnitRow
  typed: Figure
}

/** Enters a price for one unit. The `followers` take the price that follows from it by rate. */
export function enterPrice(
  units: ValuesByUnit,
  { kind, unit, typed }: PriceEntry,
  followers: UnitRow[],
  precision: number,
): ValuesByUnit {
  function take(result: ValuesByUnit, { key }: UnitRow, price: Figure): ValuesByUnit {
    const priced = withPrice(result, key, kind, price)
    const values = valuesOf(priced, key)
    const enteredFor = { ...values.enteredFor, [kind]: unit.key }
    return { ...priced, [key]: { ...values, enteredFor } }
  }
  const converted = followers.reduce(
    (result, row) => take(result, row, convertPrice(typed, unit.rate, row.rate, precision)),
    units,
  )
  return take(converted, unit, typedPrice(typed, precision))
}

function kindsIn(units: ValuesByUnit, unitKey: number): PriceKind[] {
  return [...OWN_PRICES, ...Object.keys(valuesOf(units, unitKey).clientPrices).map(Number)]
}

/**
 * The prices of which some unit has one of its own: a box that is cheaper than its pieces. One that
 * was not told may be such a price.
 */
export function findUnevenPrices(
  units: ValuesByUnit,
  rows: UnitRow[],
  precision: number,
): PriceKind[] {
  const kinds = new Set(rows.flatMap(({ key }) => kindsIn(units, key)))
  return [...kinds].filter((kind) => {
    const main = toNumber(priceOf(units, MAIN_UNIT, kind))
    return rows.some(({ key, rate }) => {
      if (key === MAIN_UNIT) return false
      if (typeof kind !== 'number' && valuesOf(units, key)[kind] === undefined) return true
      const price = toNumber(priceOf(units, key, kind))
      if (!price) return false
      const isConverted =
        price === convertPrice(main, 1, rate, precision) ||
        main === convertPrice(price, rate, 1, precision)
      return !isConverted
    })
  })
}

type RatedUnit = Pick<UnitRow, 'key' | 'rate'>

/**
 * The prices after the goods got other units or rates. What the user has entered stays, and what was
 * worked out from it follows. Of stored prices, the main unit's stays and those that are just its price by
 * rate follow; any other was set for its unit alone. A new unit takes the main unit's sale and purchase
 * price by its rate, or a box would sell for nothing. What is not known stays so.
 */
export function priceByRates(
  units: ValuesByUnit,
  before: readonly RatedUnit[],
  after: readonly RatedUnit[],
  precision: number,
): ValuesByUnit {
  const unitOf = (key: number) => after.find((unit) => unit.key === key)

  /** The unit whose price this one follows. `formerRate` is absent for a new unit. */
  function sourceOf(key: number, kind: PriceKind, formerRate?: number): RatedUnit | undefined {
    const price = priceOf(units, key, kind)
    if (!isSet(price)) return formerRate === undefined ? unitOf(MAIN_UNIT) : undefined
    const enteredFor = valuesOf(units, key).enteredFor?.[kind]
    if (enteredFor !== undefined) return unitOf(enteredFor)
    const byRate = convertPrice(priceOf(units, MAIN_UNIT, kind), 1, formerRate ?? 0, precision)
    return toNumber(price) === byRate ? unitOf(MAIN_UNIT) : undefined
  }

  let result = keepUnits(units, after)
  for (const unit of after) {
    const formerRate = before.find(({ key }) => key === unit.key)?.rate
    const isNew = formerRate === undefined
    for (const kind of isNew ? NEEDED_PRICES : kindsIn(units, unit.key)) {
      const source = sourceOf(unit.key, kind, formerRate)
      if (!source || source === unit) continue
      const own = priceOf(result, source.key, kind)
      const price = convertPrice(own, source.rate, unit.rate, precision)
      if (isSet(price)) result = withPrice(result, unit.key, kind, price)
    }
  }
  return result
}

/** `own`, with the prices that it lacks taken from `other`. Barcodes are never shared. */
export function fillBlankPrices(own: ValuesByUnit, other: ValuesByUnit): ValuesByUnit {
  let result = own
  for (const unitKey of Object.keys(other).map(Number)) {
    if (!own[unitKey]) {
      result = { ...result, [unitKey]: { ...valuesOf(other, unitKey), barCode: '' } }
      continue
    }
    for (const kind of kindsIn(other, unitKey)) {
      const price = priceOf(other, unitKey, kind)
      if (isSet(price) && !isSet(priceOf(own, unitKey, kind)))
        result = withPrice(result, unitKey, kind, price)
    }
  }
  return result
}

/** The prices of `other` with the barcodes of `own`. */
export function withPricesOf(
  own: ValuesByUnit,
  other: ValuesByUnit,
  rows: UnitRow[],
): ValuesByUnit {
  const merge = (key: number) => ({ ...valuesOf(other, key), barCode: valuesOf(own, key).barCode })
  return Object.fromEntries(rows.map(({ key }) => [key, merge(key)]))
}

/**
 * Without what was entered for units that the goods no longer has. What was not told of the main unit
 * is not known of a new one either.
 */
export function keepUnits(units: ValuesByUnit, rows: readonly RatedUnit[]): ValuesByUnit {
  const main = valuesOf(units, MAIN_UNIT)
  const untold = OWN_PRICES.filter((kind) => main[kind] === undefined)
  const blank = {
    ...valuesOf({}, MAIN_UNIT),
    ...Object.fromEntries(untold.map((kind) => [kind, undefined])),
  }
  return Object.fromEntries(rows.map(({ key }) => [key, units[key] ?? blank]))
}
