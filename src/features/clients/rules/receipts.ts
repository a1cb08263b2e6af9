import type { OpenOrder } from '@/domain/ledger/types'
import { product, quotient, sumBy, toNumber } from '@/foundation/core/numbers/exact'

interface Receipt {
  record: { discountAmount?: number | null }
  orders: readonly Pick<OpenOrder, 'ordersSn' | 'receiptAmount'>[]
}

/**
 * An order's share of the discount that was given with a receipt. It lies on what the receipt collects,
 * or where returns outweigh that, on what it pays back.
 */
export function discountShare({ record, orders }: Receipt, ordersSn: string): number {
  const amountOf = ({ receiptAmount = 0 }: Receipt['orders'][number]) => receiptAmount
  const way = Math.sign(toNumber(sumBy(orders, amountOf)))
  const discounted = orders.filter((order) => amountOf(order) * way > 0)
  const own = discounted.filter((order) => order.ordersSn === ordersSn)
  const weighted = product(record.discountAmount, sumBy(own, amountOf))
  return toNumber(quotient(weighted, sumBy(discounted, amountOf)))
}
