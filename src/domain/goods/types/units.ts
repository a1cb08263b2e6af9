import type { Figure, Flag } from './figures'

/** A unit of the company's dictionary. */
export interface Unit {
  id: number
  name: string
  enable?: Flag
  showOrder?: number
}

/** One unit of a stored SKU. */
export interface SkuUnit {
  goodsSn: string
  /** Absent while no main unit has been chosen. */
  unitId?: number
  unitName: string
  main: Flag
  /** How many main units one of this unit holds. */
  rate: number
  barCode: string | null
  salePrice?: number
  /** Absent for a user who may not see purchase prices. */
  factoryPrice?: number
  /** Null when none is set, absent when it is not told. */
  lowestTradePrice?: number | null
  lastFactoryPrice?: number
}

export interface GoodsUnit extends SkuUnit {
  /** Of this record; `unitId` is the unit in the dictionary. */
  id: number
}

/** One unit of a SKU, as it is saved. */
export interface UnitEntry {
  unitId?: number
  unitName: string
  main: Flag
  rate: number
  goodsSn: string
  barCode: string | null
  /** Each is left out where the app does not know the stored price. */
  salePrice?: Figure
  factoryPrice?: Figure
  lowestTradePrice?: Figure
  hasEdit: string
  operate: null
  [clientPrice: `${number}-salePrice`]: Figure
}

/** One `unitFrom` holds `rate` of `unitTo`, and `mainRate` of the main unit. */
export interface UnitRelation {
  unitFrom: number
  unitTo: number
  rate: number
  mainRate?: number
  goodsSn: string
}
