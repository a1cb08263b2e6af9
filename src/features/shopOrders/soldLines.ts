import type { OrderGood } from '@/features/sales/types'
import { getShopOrder } from './api'
import { soldForOrder } from './rules/shopOrders'

export const linesOfShopOrder = async (ordersSn: string, sold: readonly OrderGood[]) =>
  soldForOrder(await getShopOrder(ordersSn), sold)
