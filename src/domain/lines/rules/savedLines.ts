import { cut } from '@/foundation/core/numbers/exact'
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
