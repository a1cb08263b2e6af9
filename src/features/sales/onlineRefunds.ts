import { getTradeOfDocument } from '@/domain/documents/online/tradeApi'
import type { Trade } from '@/domain/documents/online/types'
import { isGivenBack } from '@/domain/documents/rules/onlinePays'
import { uniqueArray } from '@/foundation/core/collections/collections'
import { sum, toNumber } from '@/foundation/core/numbers/exact'
import { type ShopOrigin, shopOrdersOf } from './shopOrderLink'
import type { OrderDetail } from './types'

type Sale = Pick<OrderDetail, 'salePayTrade'> & { order: ShopOrigin }

interface Refund extends Pick<Trade, 'tradeSn' | 'updateTime'> {
  /** Where it is not told, all that was paid. */
  amount: number
  /** The order of the micro-shop that it had paid for. */
  shopOrderSn?: string
}

/** What of a sale's money has gone back online, or is on its way. A shop order has a trade of its own. */
export async function getRefunds({ order, salePayTrade }: Sale): Promise<Refund[]> {
  const ofShop = await Promise.all(
    shopOrdersOf(order).map(async (shopOrderSn) => {
      const trade = await getTradeOfDocument(shopOrderSn)
      return trade && { ...trade, shopOrderSn }
    }),
  )
  const trades = [...ofShop, salePayTrade].filter((trade) => !!trade)
  return uniqueArray(trades.filter(isGivenBack), 'tradeSn').map(
    ({ amount = Infinity, ...refund }) => ({ ...refund, amount }),
  )
}

export async function getRefunded(sale: Sale): Promise<number> {
  const amounts = (await getRefunds(sale)).map(({ amount }) => amount)
  return amounts.includes(Infinity) ? Infinity : toNumber(sum(amounts))
}
