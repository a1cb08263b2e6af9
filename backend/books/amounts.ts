import Big from 'big.js'
import { getDecimalPlaces } from '@/foundation/core/numbers/exact'
import type { Database } from '../frame/database'
import { refuse } from '../frame/replies'
import { readSetting } from '../frame/settings'

/** Rates such as a third are not exact, so main units are kept to this many places. */
const MAIN_UNIT_PLACES = 6

export const add = (...amounts: number[]): number =>
  amounts.reduce((total, amount) => total.plus(amount), new Big(0)).toNumber() || 0

/** Rounded half up. */
export const multiply = (a: number, b: number, places = MAIN_UNIT_PLACES): number =>
  new Big(a).times(b).round(places, Big.roundHalfUp).toNumber() || 0

export const divide = (a: number, b: number, places = MAIN_UNIT_PLACES): number =>
  new Big(a).div(b).round(places, Big.roundHalfUp).toNumber() || 0

export const wholeTimes = (amount: number, step: number): number =>
  new Big(amount).div(step).round(0, Big.roundDown).toNumber() || 0

export const pricePrecisionOf = (db: Database): number =>
  Number(readSetting(db, 'pricePrecision') ?? 2)

/** What was agreed before the company lowered its places keeps those that it has. */
export const placesOfPrice = (db: Database, price: number): number =>
  Math.max(pricePrecisionOf(db), getDecimalPlaces(price))

/** Money has its cents where prices have no places. Only sales and their returns charge whole yuan then. */
export const moneyPlacesOf = (db: Database): number => pricePrecisionOf(db) || 2

const LARGEST_AMOUNT = 99_999_999.99

/** Refuses an amount of money that has too many places or is too large. */
export function checkAmount(
  db: Database,
  amount: number,
  largest = LARGEST_AMOUNT,
  places = moneyPlacesOf(db),
): number {
  const isSound = Number.isFinite(amount) && multiply(amount, 1, places) === (amount || 0)
  if (!isSound) refuse('金额不正确')
  return Math.abs(amount) > largest ? refuse('输入金额超出限制') : amount
}
