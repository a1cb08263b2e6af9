/*
 * Reads a shop order once and derives two things from it: its lines, worked out against the given
 * sold goods, and whether any of its after-sales requests is a returned one.
 */
import type { OrderGood } from '@/features/sales/types'
import { getShopOrder } from './api'
import { isReturnedRequest } from './rules/afterSales'
import { soldForOrder } from './rules/shopOrders'

export async function linesOfShopOrder(ordersSn: string, sold: readonly OrderGood[]) {
  const order = await getShopOrder(ordersSn)
  const isReturned = order.afterSales.afterSalesList.some(isReturnedRequest)
  return { lines: soldForOrder(order, sold), isReturned }
}
