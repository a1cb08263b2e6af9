import { cut, quotient } from '@/foundation/core/numbers/exact'
import { splitIntoUnits } from '@/foundation/core/numbers/units'
import type { UnitRate } from '../../types/list'

/** Main units spelled out from the largest of these units down: 30 is "2箱6瓶". */
export function inUnits(number: number, units: readonly UnitRate[], places: number): string {
  const smallest = units.reduce((least, unit) => (unit.rate < least.rate ? unit : least))
  const larger = units.filter((unit) => unit.rate > smallest.rate)
  const rates = larger.map(({ unitName, rate }) => ({ unitName, rate }))
  const text = splitIntoUnits(Math.abs(number), smallest.unitName, rates)
    .map(({ count, unitName }) => {
      const isRest = unitName === smallest.unitName
      return `${isRest ? cut(quotient(count, smallest.rate), places) : count}${unitName}`
    })
    .join('')
  return number < 0 ? `-${text}` : text || '0'
}

/** What is available is named only where it differs from what is there. */
export function stockNote(
  stock: Partial<Record<'number' | 'availableNumber', number>>,
  textOf: (number?: number) => string,
): string {
  const current = `库存 ${textOf(stock.number)}`
  if (stock.availableNumber === stock.number) return current
  return `${current} · 可用 ${textOf(stock.availableNumber)}`
}
