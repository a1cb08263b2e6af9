import type { Right } from '@/foundation/core/constants/rights'

/** She sells and looks after clients, but sees no purchase prices and changes no goods. */
export const SALESPERSON_RIGHTS: Right[] = [
  'sale',
  'wholesaleOrderView',
  'wholesaleOrderEdit',
  'wholesaleOrderPrint',
  'goods',
  'goodsManView',
  'goodsManWholesalePrice',
  'commodityManView',
  'client',
  'clientView',
  'clientAdd',
]
