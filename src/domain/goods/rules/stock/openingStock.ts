import { product, roundHalfUp, sumBy } from '@/foundation/core/numbers/exact'
import type { OpeningStock } from '../../types/stock'
import { isMain, type UnitRow } from '../unitChain'

/** What the user has counted in one unit. Without `unitId` it is whichever unit is the main one. */
export interface UnitCount {
  unitId?: number
  quantity: number
}

/** By warehouse id. */
export type OpeningCounts = Record<number, UnitCount[]>

const isIn = (count: UnitCount, unit: UnitRow) =>
  count.unitId === undefined ? isMain(unit) : count.unitId === unit.unitId

export const quantityIn = (counts: UnitCount[], unit: UnitRow) =>
  counts.find((count) => isIn(count, unit))?.quantity

/** With several units a count names its unit, so that it follows it when their order changes. */
export function withQuantity(
  counts: UnitCount[],
  units: UnitRow[],
  unit: UnitRow,
  quantity?: number | null,
): UnitCount[] {
  const others = counts.filter((count) => !isIn(count, unit))
  if (quantity == null) return others
  return [...others, { unitId: units.length > 1 ? unit.unitId : undefined, quantity }]
}

/** In main units, at the present rates. A count in a unit that is gone is left out. */
export function getMultiUnitTotal(counts: UnitCount[], units: UnitRow[], places: number): number {
  const total = sumBy(units, (unit) => product(quantityIn(counts, unit), unit.rate))
  return roundHalfUp(total, places)
}

export function toOpeningStock(counts: OpeningCounts, units: UnitRow[], places: number) {
  return Object.entries(counts)
    .map(([id, counted]): OpeningStock => {
      return { storehouseId: Number(id), number: getMultiUnitTotal(counted, units, places) }
    })
    .filter((entry) => entry.number > 0)
}

export const numberIn = (stock: OpeningStock[], storehouseId: number) =>
  stock.find((entry) => entry.storehouseId === storehouseId)?.number

export function withNumber(stock: OpeningStock[], storehouseId: number, number?: number | null) {
  const others = stock.filter((entry) => entry.storehouseId !== storehouseId)
  return number == null ? others : [...others, { storehouseId, number }]
}

export const totalOf = (stock: OpeningStock[]) => sumBy(stock, (entry) => entry.number).toNumber()
