/*
 * Sums a trade twice, once over both directions for the net and once over its main direction for
 * the gross, and takes the returned amount from the difference.
 */
import { add } from '../books/amounts'
import { type LineQuery, type Measure, sumLines } from '../books/lineReport'
import type { Call } from '../frame/area'

export const TRADES = {
  sales: { kinds: ['sale', 'saleReturn'], counts: 'out' },
  purchases: { kinds: ['purchase', 'purchaseReturn'], counts: 'in' },
} as const

export const FIGURES = ['trueAmount', 'quantity', 'orderCount'] as const satisfies Measure[]
const MORE = [
  'cost',
  'grossProfit',
  'grossProfitRate',
  'documentCount',
] as const satisfies Measure[]

/** What went one way, what came back, and what is left of it. */
export function tradeIn(
  { db, user }: Call,
  trade: keyof typeof TRADES,
  filters: LineQuery['filters'],
) {
  const { kinds, counts } = TRADES[trade]
  const query: LineQuery = { kinds, counts, user, filters }
  const measures = [...FIGURES, ...MORE]
  const net = sumLines(db, query, ...measures)
  // Goes by the line's direction and not by the document's kind. With 100 sold and 30 brought
  // back, gross is 100, net 70 and rejectAmount 100 - 70 = 30.
  const where = `line.direction = ${counts === 'out' ? -1 : 1}`
  const gross = sumLines(db, { ...query, where }, ...measures)
  return {
    net,
    gross,
    rejectAmount: add(gross.trueAmount, -net.trueAmount),
    orderCount: net.orderCount,
  }
}
