import type { OpenOrder } from '@/domain/ledger/types'
import { product, quotient, sumBy, toNumber } from '@/foundation/core/numbers/exact'

interface Receipt {
  record: { realAmount?: number | null; discountAmount?: number | null }
  orders: readonly Pick<OpenOrder, 'ordersSn' | 'receiptAmount'>[]
}

/**
 * An order's share of the discount that was given with a receipt. It lies on what the receipt collects,
 * or where money goes back, on the returns.
 */
export function discountShare({ record, orders }: Receipt, ordersSn: string): number {
  const amountOf = ({ receiptAmount = 0 }: Receipt['orders'][number]) => receiptAmount
  const way = (record.realAmount ?? toNumber(sumBy(orders, amountOf))) < 0 ? -1 : 1
  const discounted = orders.filter((order) => amountOf(order) * way > 0)
  const own = discounted.filter((order) => order.ordersSn === ordersSn)
  const weighted = product(record.discountAmount, sumBy(own, amountOf))
  return toNumber(quotient(weighted, sumBy(discounted, amountOf)))
}
