import { cut, getDecimalPlaces } from '@/foundation/core/numbers/exact'
import { amountPlaces } from './lines'
import type { LinePolicy } from './policy'
import type { GoodsUnitRow } from './types'

/** A line of a saved document of any kind, with the facts of its goods. */
export interface SavedLine extends GoodsUnitRow {
  id: number
  goodName: string
  imgUrl: string
  unit: string
  /** In the line's unit. */
  unitQuantity: number
  /** In main units. */
  quantity: number
  price: number
  discount: number
  truePrice: number
  trueAmount: number
  /** The line's remark. */
  remark: string
  batchId?: number
  batchSn?: string
  /** The batch's stock in the document's warehouse, in main units. */
  batchStored?: number
  produceDate?: number
  expireDate?: number
}

/** Lines, and what else a document adds to them or takes off. */
export type SavedFigures = readonly Partial<Pick<SavedLine, 'unitQuantity' | 'trueAmount'>>[]

/** Whether the company has lowered its decimal places since: the document then opens with other figures. */
export const hasFinerFigures = (figures: SavedFigures, policy: LinePolicy): boolean =>
  figures.some(
    ({ unitQuantity = 0, trueAmount = 0 }) =>
      getDecimalPlaces(unitQuantity) > policy.quantityPrecision ||
      getDecimalPlaces(trueAmount) > amountPlaces(policy),
  )

export const quantitiesOf = (lines: readonly Pick<SavedLine, 'unitQuantity'>[]): SavedFigures =>
  lines.map(({ unitQuantity }) => ({ unitQuantity }))

/** The line as an editor holds it: counted in its own unit, and with its batch as one record. */
export function toEditedLine(saved: SavedLine, policy: LinePolicy) {
  const { id, goodName, imgUrl, unit, unitQuantity, trueAmount, ...rest } = saved
  const { batchId, batchSn, batchStored, produceDate, expireDate, ...line } = rest
  return {
    ...line,
    // The company may have lowered its precision since; the line must not vanish for that.
    quantity: unitQuantity && (cut(unitQuantity, policy.quantityPrecision) || 1),
    batch: batchSn
      ? { batchId, batchSn, produceDate, expireDate, batchSnNumber: batchStored }
      : undefined,
  }
}
