/**
 * Arithmetic on two operands, number in and number out. Mind what each one rounds:
 *
 *   accAdd, accSub            2 places unless told otherwise; places 0 also mean 2
 *   decimalAdd, decimalSub    2 places unless told otherwise; places 0 mean a whole number
 *   decimalMul, Div, Mod      only when places are given
 *   accMul, accDiv, accRem    never
 *
 * So quantities need their places passed. Long sums and chains are written with `exact.ts`.
 */
import { ServerConfig } from '../serverConfig'
import {
  type Big,
  cut,
  getDecimalPlaces,
  type Numeric,
  parseBig,
  product,
  quotient,
  roundHalfUp,
  toFixed,
  toNumber,
} from './exact'

/** A count of decimal places. Null and the empty text mean that none is given. */
type Places = number | '' | null | undefined

type Operator = '+' | '-' | '*' | '/' | '%'

const AMOUNT_PLACES = 2

const operations: Record<Operator, (a: Big, b: Big) => Big> = {
  '+': (a, b) => a.plus(b),
  '-': (a, b) => a.minus(b),
  '*': (a, b) => a.times(b),
  '/': (a, b) => a.div(b),
  '%': (a, b) => a.mod(b),
}

/** For what has no exact value: infinity, not-a-number and a division by 0. */
const inexactOperations: Record<Operator, (a: number, b: number) => number> = {
  '+': (a, b) => a + b,
  '-': (a, b) => a - b,
  '*': (a, b) => a * b,
  '/': (a, b) => a / b || 0,
  '%': (a, b) => a % b,
}

function calculate(a: Numeric, operator: Operator, b: Numeric, places?: Places): number {
  const left = parseBig(a || 0)
  const right = parseBig(b || 0)
  const divides = operator === '/' || operator === '%'
  if (!left || !right || (divides && right.eq(0))) {
    return inexactOperations[operator](Number(a || 0), Number(b || 0))
  }
  const result = operations[operator](left, right)
  return typeof places === 'number' ? roundHalfUp(result, places) : toNumber(result)
}

function calculateOrThrow(a: Numeric, operator: Operator, b: Numeric, places: Places): number {
  for (const operand of [a, b]) {
    if (typeof operand === 'string' && operand !== '') requireBig(operand)
  }
  return calculate(a, operator, b, places)
}

function requireBig(value: Numeric): Big {
  const exact = parseBig(value)
  if (!exact) throw new TypeError(`Not a number: ${String(value)}`)
  return exact
}

function positivePlaces(decimal: Places): number {
  return decimal && decimal > 0 ? decimal : AMOUNT_PLACES
}

function sumPlaces(decimal: Places, isNoDecimal: boolean): Places {
  return typeof decimal === 'number' || isNoDecimal ? decimal : AMOUNT_PLACES
}

/** ROUNDS to 2 places unless `decimal` is above 0. */
export function accAdd(a: Numeric, b: Numeric, decimal?: Places): number {
  return calculate(a, '+', b, positivePlaces(decimal))
}

/** ROUNDS to 2 places unless `decimal` is above 0. */
export function accSub(a: Numeric, b: Numeric, decimal?: Places): number {
  return calculate(a, '-', b, positivePlaces(decimal))
}

/** Not rounded. */
export function accMul(a: Numeric, b: Numeric): number {
  return calculate(a, '*', b)
}

/** Not rounded. 0 ÷ 0 is 0; anything else divided by 0 is infinite. */
export function accDiv(a: Numeric, b: Numeric): number {
  return calculate(a, '/', b)
}

/** The remainder, with the sign of `a`. Not rounded. */
export function accRem(a: Numeric, b: Numeric): number {
  return calculate(a, '%', b)
}

/** ROUNDS to 2 places unless given `decimal` (0 counts) or `isNoDecimal`. Throws on nonsense. */
export function decimalAdd(a: Numeric, b: Numeric, decimal?: Places, isNoDecimal = false): number {
  return calculateOrThrow(a, '+', b, sumPlaces(decimal, isNoDecimal))
}

/** ROUNDS to 2 places unless given `decimal` (0 counts) or `isNoDecimal`. Throws on nonsense. */
export function decimalSub(a: Numeric, b: Numeric, decimal?: Places, isNoDecimal = false): number {
  return calculateOrThrow(a, '-', b, sumPlaces(decimal, isNoDecimal))
}

/** Rounds only when given `decimal`. Throws on nonsense. */
export function decimalMul(a: Numeric, b: Numeric, decimal?: Places): number {
  return calculateOrThrow(a, '*', b, decimal)
}

/** Rounds only when given `decimal`. 0 ÷ 0 is 0; anything else divided by 0 is infinite. */
export function decimalDiv(a: Numeric, b: Numeric, decimal?: Places): number {
  return calculate(a, '/', b, decimal)
}

/** The remainder, with the sign of `a`. Rounds only when given `decimal`. Throws on nonsense. */
export function decimalMod(a: Numeric, b: Numeric, decimal?: Places): number {
  return calculateOrThrow(a, '%', b, decimal)
}

export function decimalAbs(a: Numeric): number {
  return Math.abs(toNumber(a))
}

/**
 * Combines the operands in order and writes the result with `decimal` places, or with those of
 * the finest operand. Throws when an operand is no number.
 */
export function decimalOp(
  op: Exclude<Operator, '%'>,
  decimal: Places,
  ...operands: Numeric[]
): string {
  const result = operands.map(requireBig).reduce(operations[op])
  if (typeof decimal === 'number') return toFixed(result, decimal)
  return toFixed(result, Math.max(...operands.map(getDecimalPlaces)))
}

/** CUTS a quantity, by default to the company's quantity precision. */
export function setQuantityDecimal(
  value: Numeric,
  places = ServerConfig.quantityPrecision,
): number {
  return cut(value, places)
}

/** CUTS a quantity before it enters a sum or a product. */
export function setPrecisionDecimal(value: Numeric, places: number): number {
  return cut(value, places)
}

/** CUTS the leading number of a typed text ("12.5kg") and keeps its sign. Places 0 mean 2. */
export function getFullValidNum<Default = never>(
  num: Numeric,
  defaultVal?: Default | null,
  decimal?: Places,
): number | NonNullable<Default> {
  const leading = parseFloat(String(num))
  return Number.isFinite(leading) ? cut(leading, positivePlaces(decimal)) : (defaultVal ?? 0)
}

/** As `getFullValidNum`, without the sign: for money that may not be negative. */
export function getValidNum<Default = never>(
  num: Numeric,
  defaultVal?: Default | null,
  decimal?: Places,
): number | NonNullable<Default> {
  return getFullValidNum<Default>(Math.abs(parseFloat(String(num))), defaultVal, decimal)
}

/**
 * A quantity of a unit in main units (`toMain`), or a quantity of main units in that unit.
 * Not rounded. A unit without a rate counts as the main unit.
 */
export function unitRate(quantity: Numeric, rate: Numeric, toMain = false): number {
  const mainUnits = toNumber(rate) || 1
  return toNumber(toMain ? product(quantity, mainUnits) : quotient(quantity, mainUnits))
}

/** The price after a discount (the percentage paid), ROUNDED to the company's price precision. */
export function calcDetailTruePrice(
  price: Numeric,
  discount: Numeric,
  places = ServerConfig.pricePrecision,
): number {
  return roundHalfUp(product(price, discount, 0.01), places)
}

/** The percentage paid, ROUNDED to 2 places. A price of 0 has no discount: 100. */
export function calcDetailDiscount(truePrice: Numeric, price: Numeric): number {
  if (toNumber(price) === 0) return 100
  return roundHalfUp(quotient(product(truePrice, 100), price), 2)
}
