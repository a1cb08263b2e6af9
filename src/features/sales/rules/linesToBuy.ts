import { add, roundHalfUp, sum } from '@/foundation/core/numbers/exact'
import type { OrderGood } from '../types'

/** What was agreed with the client, or left the warehouse for her, means nothing to a supplier. */
const OF_THE_SALE = {
  ...({ price: 0, discount: 100, truePrice: 0, trueAmount: 0, isGift: 0 } as const),
  batchId: undefined,
  batchSn: undefined,
  batchStored: undefined,
  produceDate: undefined,
  expireDate: undefined,
  outNumber: 0,
  outUnitNumber: 0,
}

/** A sale's lines for a purchase or its return, which have one line for each unit of a goods item. */
export function linesToBuy(lines: readonly OrderGood[], quantityPrecision: number): OrderGood[] {
  const merged = new Map<string, OrderGood>()
  for (const line of lines) {
    const key = `${line.goodsSn}-${line.unitId}`
    const first = merged.get(key)
    const together = first && {
      ...first,
      unitQuantity: roundHalfUp(sum([first.unitQuantity, line.unitQuantity]), quantityPrecision),
      quantity: add(first.quantity, line.quantity),
      // Neither of two remarks holds for the whole.
      remark: line.remark ? '' : first.remark,
    }
    merged.set(key, together ?? { ...line, ...OF_THE_SALE })
  }
  return [...merged.values()]
}
