import type { LinePricing } from '@/domain/lines/rules/policy'
import { saleLinePolicy } from '../../linePolicy'
import { getClientOffers } from '../../pricingApi'
import type { SaleLine } from '../../rules/pricing'

/** Where a quotation's goods take their prices from. */
export const PRICE_WAY = { goods: 1, clientItem: 2, lastSale: 3 } as const
export type PriceWay = (typeof PRICE_WAY)[keyof typeof PRICE_WAY]

/** A price of 0 is one that was never set. What she paid last is the price after its discount. */
const priceBy = (way: PriceWay, line: SaleLine) =>
  (way === PRICE_WAY.lastSale && (line.clientTruePrice || line.clientPrice)) ||
  (way !== PRICE_WAY.goods && line.clientItemPrice) ||
  line.tradePrice

/** Prices by one rule, without the discounts that a sale would add. */
export const quotationPricing = (way: PriceWay, clientId: number): LinePricing => ({
  ...saleLinePolicy().pricing,
  quote: (line) => ({ price: priceBy(way, line), discount: 100 }),
  getOffers: (goods) => getClientOffers({ clientId }, goods),
})
