import { toNumber } from '@/foundation/core/numbers/exact'
import type { Figure } from '../types'
import { isSet } from './unitPrices'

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
export function salePriceOf({ tradePrice, thisTradePrice, price }: OfferedGoods) {
  const told = [tradePrice, thisTradePrice, price].find(isSet)
  return told === undefined ? undefined : toNumber(told)
}
