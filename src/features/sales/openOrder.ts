import { go } from '@/foundation/platform'
import { kindOf } from './orderKinds'

/** Shows a sale order, or with item type 2 a sale return. */
export function openOrder(ordersSn: string, itemType = 1) {
  return go(kindOf({ itemType }).detailState, { ordersSn })
}
