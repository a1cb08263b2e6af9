import Big from 'big.js'

export { Big }

/** A number as it arrives from a record or an input field. */
export type Numeric = number | string | Big | null | undefined

const ZERO = new Big(0)
const NUMBER_TEXT = /^[-+]?(\d+\.?\d*|\.\d+)(e[-+]?\d{1,3})?$/i

/** The exact value, or undefined when there is none: missing, empty, "-", "12kg", NaN, infinite. */
export function parseBig(value: Numeric): Big | undefined {
  if (typeof value === 'number') return Number.isFinite(value) ? new Big(value) : undefined
  if (typeof value !== 'string') return value || undefined
  const text = value.trim()
  return NUMBER_TEXT.test(text) ? new Big(text.replace(/^\+/, '')) : undefined
}

/**
 * The start of a chain that rounds nothing: `toBig(price).times(toBig(quantity))`.
 * What is no number counts as 0, so a half-typed field never breaks a total.
 */
export function toBig(value: Numeric): Big {
  return parseBig(value) ?? ZERO
}

/** The end of a chain that is not to be rounded. Never gives -0. */
export function toNumber(value: Numeric): number {
  // The way through the exact form would lead a number back to itself, slowly.
  const number = typeof value === 'number' ? value : toBig(value).toNumber()
  return Number.isFinite(number) ? number || 0 : 0
}

/** A plain number holds so many ten-thousandths exactly, and as many more. */
const MOST_PARTS = 5e14

/** The exact sum, not rounded. */
export function sum(values: Iterable<Numeric>): Big {
  let total = ZERO
  // Most figures are whole ten-thousandths. Added as such, those of a long list take next to no time.
  let parts = 0
  for (const value of values) {
    const more = typeof value === 'number' ? Math.round(value * 10_000) : NaN
    if (more / 10_000 === value && Math.abs(parts + more) < MOST_PARTS) parts += more
    else total = total.plus(toBig(value))
  }
  return total.plus(new Big(parts).div(10_000))
}

/** The exact sum of one figure of each item, not rounded. */
export function sumBy<Item>(items: readonly Item[], figure: (item: Item) => Numeric): Big {
  return sum(items.map((item) => figure(item)))
}

/** The exact sum of a few amounts. What is taken off comes with a minus. */
export const add = (...amounts: Numeric[]): number => toNumber(sum(amounts))

/** What is left of an amount once some is taken, and 0 where more is taken than there was. */
export const leftOrZero = (amount: Numeric, taken: Numeric): number =>
  Math.max(toNumber(toBig(amount).minus(toBig(taken))), 0)

/** The exact product, not rounded. */
export function product(first: Numeric, ...others: Numeric[]): Big {
  return others.reduce<Big>((result, factor) => result.times(toBig(factor)), toBig(first))
}

/** The quotient to 20 places. A divisor of 0 gives 0, where `Big.div` would throw. */
export function quotient(dividend: Numeric, divisor: Numeric): Big {
  const by = toBig(divisor)
  return by.eq(ZERO) ? ZERO : toBig(dividend).div(by)
}

/** Rounds an exact half away from zero. Places 0 give a whole number. */
export function roundHalfUp(value: Numeric, places: number): number {
  return toNumber(toBig(value).round(places, Big.roundHalfUp))
}

/** Drops the digits beyond the places, towards zero. Places 0 give a whole number. */
export function cut(value: Numeric, places: number): number {
  return toNumber(toBig(value).round(places, Big.roundDown))
}

/** The text with exactly that many places, rounded half away from zero. Never "-0.00". */
export function toFixed(value: Numeric, places: number): string {
  return toBig(value).round(places, Big.roundHalfUp).toFixed(places)
}

/** The digits after the point. A text counts as written: "1.50" has 2. */
export function getDecimalPlaces(value: Numeric): number {
  const isPlainText = typeof value === 'string' && !/e/i.test(value)
  const text = isPlainText ? value.trim() : toBig(value).toFixed()
  return text.split('.')[1]?.length ?? 0
}
