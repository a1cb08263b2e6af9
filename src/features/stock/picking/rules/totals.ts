import { add, roundHalfUp } from '@/foundation/core/numbers/exact'
import { ServerConfig } from '@/foundation/core/serverConfig'
import type { PickedSku, PickTotals, Ticked } from '../types'

/** Exact. Whole numbers, which most quantities are, add up without the cost of decimals. */
export function totalOf<Item>(items: readonly Item[], quantityOf: (item: Item) => number): number {
  const quantities = items.map(quantityOf)
  const whole = quantities.filter(Number.isInteger).reduce((total, one) => total + one, 0)
  return add(whole, ...quantities.filter((one) => !Number.isInteger(one)))
}

/** A kind is a SKU in one unit, whatever its order and batch. */
export function totalsOf<Line extends PickedSku & { orderSn: string }>(
  lines: readonly Line[],
  quantityOf: (line: Line) => number,
): PickTotals {
  return {
    orderNum: new Set(lines.map(({ orderSn }) => orderSn)).size,
    goodsCategoryNum: new Set(lines.map(({ goodsSn, unitId }) => `${goodsSn}-${unitId ?? ''}`))
      .size,
    goodsTotal: totalOf(lines, quantityOf),
  }
}

export const totalsText = ({ orderNum, goodsCategoryNum, goodsTotal }: PickTotals) =>
  `${orderNum}单 ${goodsCategoryNum}种 数量 ${roundHalfUp(goodsTotal, ServerConfig.quantityPrecision)}`

/** The box above these boxes. */
export function summaryOf(states: readonly Ticked[]): Ticked {
  if (states.length > 0 && states.every((state) => state === true)) return true
  return states.some(Boolean) && 'part'
}
