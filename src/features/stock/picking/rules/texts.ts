import { joinFacts } from '@/foundation/core/text/texts'
import type { PickedSku } from '../types'
import { shownGoodsSn } from '@/domain/goods/shownGoodsSn'

/** What tells one line of a goods item from the next. */
export const skuText = ({ skuProperty, goodsSn, batchSn }: PickedSku) =>
  joinFacts(skuProperty || shownGoodsSn(goodsSn), batchSn && `批次 ${batchSn}`)

export const quantityText = (label: string, quantity: number, { unitName }: PickedSku) =>
  `${label} ${quantity}${unitName ?? ''}`

export const distanceText = (kilometres?: number) =>
  kilometres === undefined ? '' : `${kilometres.toFixed(2)}km`

export const clientText = (line?: { clientName: string }) => line?.clientName || '匿名客户'
