/*
 * Spells a stock figure in main units as counts of ever smaller units.
 */
import { cut, quotient } from '@/foundation/core/numbers/exact'
import { splitIntoUnits } from '@/foundation/core/numbers/units'
import type { GoodsUnitRow } from './types'

type Unit = Pick<GoodsUnitRow, 'unitName' | 'rate'>

/** Main units spelled out from the largest of these units down: 30 is "2箱6瓶". */
export function inUnits(number: number, units: readonly Unit[], places: number): string {
  // Throws on an empty list, so pass at least one unit.
  const smallest = units.reduce((least, unit) => (unit.rate < least.rate ? unit : least))
  const larger = units.filter((unit) => unit.rate > smallest.rate)
  const rates = larger.map(({ unitName, rate }) => ({ unitName, rate }))
  const text = splitIntoUnits(Math.abs(number), smallest.unitName, rates)
    .map(({ count, unitName }) => {
      // The rest is still in main units, so it is divided by the smallest unit's rate and cut to
      // `places`.
      const isRest = unitName === smallest.unitName
      return `${isRest ? cut(quotient(count, smallest.rate), places) : count}${unitName}`
    })
    .join('')
  // Nothing to count leaves an empty text, shown as 0.
  return number < 0 ? `-${text}` : text || '0'
}
