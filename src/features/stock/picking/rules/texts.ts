import { kindOfNumber } from '@/domain/documents/kinds'
import { shownGoodsSn } from '@/domain/goods/shownGoodsSn'
import { OrderType } from '@/foundation/core/constants/orderType'
import { joinFacts } from '@/foundation/core/text/texts'
import type { PickedSku, TaskLine } from '../types'

/** What tells one line of a goods item from the next. */
export const skuText = ({ skuProperty, goodsSn, batchSn }: PickedSku) =>
  joinFacts(skuProperty || shownGoodsSn(goodsSn), batchSn && `批次 ${batchSn}`)

export const quantityText = (label: string, quantity: number, { unitName }: PickedSku) =>
  `${label} ${quantity}${unitName ?? ''}`

export const distanceText = (kilometres?: number) =>
  kilometres === undefined ? '' : `${kilometres.toFixed(2)}km`

/** Goods for a supplier or another warehouse have no client, and go by their order's number. */
export function clientText({ clientName, orderSn }: Pick<TaskLine, 'clientName' | 'orderSn'>) {
  const { orderType = OrderType.saleOrder } = kindOfNumber(orderSn) ?? {}
  return clientName || (orderType === OrderType.saleOrder ? '匿名客户' : orderSn)
}
