import { calcDetailTruePrice } from '@/foundation/core/numbers/decimal'
import { roundHalfUp } from '@/foundation/core/numbers/exact'
import { isFreeGift, isPicked } from './lines'
import type { LinePolicy } from './policy'
import { type ClientTerms, GOODSPOINTSTATUS, type OrderLine, type PriceOffer } from './types'

export const ANONYMOUS_TERMS: ClientTerms = { clientId: 0 }

/** The limited-time discount ranks first, then the points discount, then the client's own. */
function rankedDiscount(offer: PriceOffer, client: ClientTerms): number {
  if (offer.activityDiscount !== undefined) return offer.activityDiscount
  if (client.clientId === 0) return 100
  if (!client.usePointAsDiscount) return client.discount || 100
  return offer.clientPointState === GOODSPOINTSTATUS.ON ? client.clientPointDiscount || 100 : 100
}

/** A client expects to pay what she paid last time. A price of 0 is one that was never set. */
const rankedPrice = (offer: PriceOffer) =>
  offer.clientPrice || offer.clientItemPrice || offer.tradePrice

/** The line with the prices on offer to this client. What it costs stays as it is. */
export function withOffer(line: OrderLine, offer: PriceOffer, client: ClientTerms): OrderLine {
  const own = client.clientId > 0 ? offer : undefined
  return {
    ...line,
    tradePrice: offer.tradePrice,
    activityId: offer.activityId,
    activityDiscount: offer.activityDiscount ?? undefined,
    clientItemPrice: own?.clientItemPrice,
    clientPrice: own?.clientPrice,
    clientTruePrice: own?.clientTruePrice,
    clientPointState: own?.clientPointState ?? GOODSPOINTSTATUS.OFF,
  }
}

/** A price that came with a saved or copied order gives way only to a limited-time discount. */
export const keepsItsPrice = (line: OrderLine): boolean =>
  line.notRefreshPrice === true && isPicked(line) && line.activityDiscount === undefined

/** Sets price, discount and true price from the prices on offer that the line carries. */
export function priceLine(line: OrderLine, client: ClientTerms, policy: LinePolicy): OrderLine {
  if (keepsItsPrice(line)) return line
  const price = roundHalfUp(rankedPrice(line), policy.pricePrecision)
  const discount = rankedDiscount(line, client)
  const truePrice = calcDetailTruePrice(price, discount, policy.pricePrecision)
  return { ...line, price, discount, truePrice, notRefreshPrice: false }
}

/** The field of a line that holds its lowest price, by the company's rule. */
export const LIMIT_PRICE_FIELDS = {
  enabledClientItemPrice: 'clientItemPrice',
  tradePrice: 'tradeLimitPrice',
  factoryPrice: 'factoryLimitPrice',
  lowestTradePrice: 'lowestTradePrice',
  lastFactoryPrice: 'lastFactoryPrice',
} as const

const floorOf = (line: OrderLine, { salePriceLimitType: type }: LinePolicy): number | undefined =>
  type && line[LIMIT_PRICE_FIELDS[type]]

/** The lowest price that the company allows, if this user may see it. */
export function getSaleLimitPrice(line: OrderLine, policy: LinePolicy): number | undefined {
  return policy.maySeeLimitPrice ? floorOf(line, policy) : undefined
}

export function isLessLimitPrice(line: OrderLine, policy: LinePolicy): boolean {
  const floor = floorOf(line, policy)
  if (floor === undefined || isFreeGift(line, policy)) return false
  return line.truePrice < roundHalfUp(floor, policy.pricePrecision)
}
