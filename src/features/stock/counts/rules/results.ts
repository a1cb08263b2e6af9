import { groupBy } from '@/foundation/core/collections/collections'
import { product, roundHalfUp, sumBy, toNumber } from '@/foundation/core/numbers/exact'
import type { DetailRow } from '../types'

/** One SKU of a saved count. Its figures are in main units. */
export interface GoodsResult {
  /** The first of its rows, which tells what they share. */
  goods: DetailRow
  rows: DetailRow[]
  counted: number
  /** Below 0 for a loss. */
  gain: number
  gainAmount?: number
}

export function resultsByGoods(all: readonly DetailRow[], pricePlaces: number): GoodsResult[] {
  return [...groupBy(all, (row) => row.goodsSn).values()].map((rows) => {
    const goods = rows[0] as DetailRow
    const counted = sumBy(rows, (row) => row.quantity)
    const gain = toNumber(counted.minus(goods.number))
    const gainAmount =
      goods.factoryPrice && roundHalfUp(product(goods.factoryPrice, gain), pricePlaces)
    return { goods, rows, counted: toNumber(counted), gain, gainAmount }
  })
}
