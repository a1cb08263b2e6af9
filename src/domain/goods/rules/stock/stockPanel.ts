/*
 * Decides which warehouse rows a stock panel lists for one kind of figure, in what order, and with
 * what total. The usual types are overlaid with the user's stored flags, and the resulting type
 * then steers both the list and the total. Both start from the same choice of enabled or disabled
 * rows; the further filters and the warning bounds affect the list alone.
 */
import { isRecord } from '@/foundation/core/keyValueStore'
import { roundHalfUp, sum } from '@/foundation/core/numbers/exact'
import { stableSort } from '@/foundation/core/collections/sorting'
import type { StockRow } from '../../types/list'
import type { GoodModel } from '../../types'

export const STORE_FLAGS = ['hideNull', 'hideZero', 'isWarning', 'hideDisable'] as const

export type StoreFlag = (typeof STORE_FLAGS)[number]

/** A stock figure, with the filters that it offers. */
export interface StoreType extends Partial<Record<StoreFlag, boolean>> {
  /**
   * Also the key under which the figure is read from a row.
   */
  val: 'number' | 'availableNumber' | 'woutNumber' | 'winNumber'
  text: string
}

/**
 * False still matters: a key that is present marks the filter as offered, and without it a stored
 * flag would be ignored.
 */
const hidesNothing = { hideNull: false, hideZero: false }

export const StoreTypeList: readonly [StoreType, ...StoreType[]] = [
  { val: 'number', text: '当前库存', ...hidesNothing, isWarning: false, hideDisable: true },
  { val: 'availableNumber', text: '可用库存', ...hidesNothing, hideDisable: true },
  { val: 'woutNumber', text: '待出库', hideDisable: true },
  { val: 'winNumber', text: '待入库', hideDisable: true },
]

/** Every type, with the flags that the user has stored for it. */
export function withStoredFlags(stored: unknown[]): StoreType[] {
  return StoreTypeList.map((usual) => {
    const own = stored.filter(isRecord).find((entry) => entry.val === usual.val)
    // A copy, because the flags are written below and the usual list is shared.
    const type = { ...usual }
    for (const flag of STORE_FLAGS) {
      const isOn = own?.[flag]
      // The type test lets a stored false switch off a flag that is usually on, such as
      // `hideDisable`.
      if (flag in usual && typeof isOn === 'boolean') type[flag] = isOn
    }
    return type
  })
}

type StockBounds = Pick<GoodModel, 'warnNumberLow' | 'warnNumberTop'>

/** A bound of 0 is set. */
export function stockWarning({ number }: StockRow, { warnNumberLow, warnNumberTop }: StockBounds) {
  // Must come first: in a comparison the empty string counts as 0 and would fall below a positive
  // low bound.
  if (number === '') return undefined
  // A figure equal to a bound gives no warning.
  if (typeof warnNumberLow === 'number' && number < warnNumberLow) return 'low'
  return typeof warnNumberTop === 'number' && number > warnNumberTop ? 'high' : undefined
}

const isEnabled = (row: StockRow) => row.status === 1

const countedRows = (rows: StockRow[], type: StoreType) =>
  rows.filter((row) => isEnabled(row) || !type.hideDisable)

function passes(row: StockRow, type: StoreType, bounds: StockBounds): boolean {
  const figure = row[type.val]
  // These two list only figures above 0, whatever the flags say. An empty figure becomes 0 and
  // drops out.
  if (type.val === 'woutNumber' || type.val === 'winNumber') return Number(figure) > 0
  if ((type.hideNull && figure === '') || (type.hideZero && figure === 0)) return false
  // The warning is judged by `number`, even when the type shows another figure.
  return !type.isWarning || stockWarning(row, bounds) !== undefined
}

/** Enabled warehouses first, and among them the fullest; those without a figure come last. */
export function shownStockRows(rows: StockRow[], type: StoreType, bounds: StockBounds) {
  const hasFigure = (row: StockRow) => row[type.val] !== ''
  // Each difference is 0 on a tie and passes on to the next. Without the middle one, an empty
  // figure would count as 0 and stand above a warehouse at -1.
  return stableSort(
    countedRows(rows, type).filter((row) => passes(row, type, bounds)),
    (a, b) =>
      Number(isEnabled(b)) - Number(isEnabled(a)) ||
      Number(hasFigure(b)) - Number(hasFigure(a)) ||
      Number(b[type.val]) - Number(a[type.val]),
  )
}

/** Of the filters, only the one for disabled warehouses changes the total. */
export function totalStoreNum(rows: StockRow[], type: StoreType, places: number): number {
  // Rounded once, after summing, so that the rounding of single rows cannot add up.
  return roundHalfUp(sum(countedRows(rows, type).map((row) => row[type.val])), places)
}
