import { parseBig } from '@/foundation/core/numbers/exact'
import type { Figure } from '../types'

/** Goods as a search or a document is offered them. The cloud has several names for one fact. */
export interface OfferedGoods {
  name?: string | null
  goodName?: string | null
  tradePrice?: Figure | null
  thisTradePrice?: Figure | null
  price?: Figure | null
}

export const offeredName = ({ name, goodName }: OfferedGoods) => name || goodName || ''

/** 0 is a price. Without one it is unknown, and not 0. */
export const salePriceOf = ({ tradePrice, thisTradePrice, price }: OfferedGoods) =>
  [tradePrice, thisTradePrice, price].map(parseBig).find(Boolean)?.toNumber()
