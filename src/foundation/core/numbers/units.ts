import { cut, type Numeric, quotient, toBig, toNumber } from './exact'

export interface UnitRate {
  unitName?: string
  /** Main units in one of this unit. */
  rate?: number | string
  /** 1 for the main unit, 0 for the others. */
  main?: number | string
}

export interface UnitCount {
  count: number
  unitName: string
}

const isMain = (unit: UnitRate) => Number(unit.main) === 1

/** A quantity of main units as whole larger units, the largest first, and what is left over. */
export function splitIntoUnits(
  quantity: Numeric,
  mainUnitName: string,
  units: readonly UnitRate[],
): UnitCount[] {
  const largestFirst = units
    .filter((unit) => !isMain(unit))
    .sort((a, b) => toNumber(b.rate) - toNumber(a.rate))
  let rest = toBig(quantity)
  const counts = largestFirst.map(({ rate, unitName = '' }) => {
    const count = cut(quotient(rest, rate), 0)
    rest = rest.minus(toBig(rate).times(count))
    return { count, unitName }
  })
  const leftOver = { count: toNumber(rest), unitName: units.find(isMain)?.unitName || mainUnitName }
  return [...counts, leftOver].filter(({ count }) => count !== 0)
}
