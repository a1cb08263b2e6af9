import { groupBy } from '@/foundation/core/collections/collections'
import { decimalAdd, decimalMul } from '@/foundation/core/numbers/decimal'
import { product, roundHalfUp, sum, sumBy, toNumber } from '@/foundation/core/numbers/exact'
import type { ImportItem, ImportRow } from '../types'
import { costOf, skuKeyOf } from './skus'

/** The company's precisions. */
export interface Places {
  price: number
  quantity: number
}

export const rowAmount = (
  row: Pick<ImportRow, 'price' | 'factoryPrice' | 'quantity'>,
  places: Places,
) => decimalMul(toNumber(costOf(row)), toNumber(row.quantity), places.price)

type Sums = Pick<ImportItem, 'purcharseNum' | 'purcharseReturnNum' | 'totalAmount'>

/** Of the chosen rows. What goes back counts apart, and lowers the amount. */
export function itemSums(rows: readonly ImportRow[], places: Places): Sums {
  const chosen = rows.filter(({ checked }) => checked)
  const quantities = chosen.map(({ quantity }) => toNumber(quantity))
  const total = (some: number[]) => roundHalfUp(sum(some), places.quantity)
  // An order has one line for each unit, and rounds what that line costs.
  const lines = groupBy(chosen, (row) => `${skuKeyOf(row)} ${toNumber(row.quantity) < 0}`)
  const amounts = [...lines.values()].map((line) =>
    roundHalfUp(
      sumBy(line, (row) => product(costOf(row), row.quantity)),
      places.price,
    ),
  )
  return {
    purcharseNum: total(quantities.filter((quantity) => quantity > 0)),
    purcharseReturnNum: total(quantities.filter((quantity) => quantity < 0).map(Math.abs)),
    totalAmount: roundHalfUp(sum(amounts), places.price),
  }
}

export interface OrderExtras {
  /** What the goods cost beside their prices, such as freight. */
  otherAmount: number
  /** Added to the total, so small change that is let off is below 0. */
  wipeZero: number
}

export function orderTotals(
  items: readonly ImportItem[],
  { otherAmount, wipeZero }: OrderExtras,
  places: Places,
) {
  const chosen = items.filter(({ checked }) => checked)
  const goodsAmount = roundHalfUp(
    sumBy(chosen, (item) => item.totalAmount),
    places.price,
  )
  const bought = sumBy(chosen, (item) => item.purcharseNum)
  const returned = sumBy(chosen, (item) => item.purcharseReturnNum)
  return {
    total: chosen.length,
    totalNumber: roundHalfUp(bought.minus(returned), places.quantity),
    goodsAmount,
    totalAmount: decimalAdd(
      decimalAdd(otherAmount, wipeZero, places.price),
      goodsAmount,
      places.price,
    ),
    holdsReturns: returned.gt(0),
  }
}
