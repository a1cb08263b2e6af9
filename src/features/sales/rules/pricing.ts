import { isPicked } from '@/domain/lines/rules/lines'
import type { LinePricing, PriceChoice } from '@/domain/lines/rules/policy'
import { lastPaid } from '@/domain/lines/rules/prices'
import type { Figure, OrderLine } from '@/domain/lines/rules/types'
import { isReturned } from './exchange'

export const GOODSPOINTSTATUS = { ON: 1, OFF: 2 } as const

/** What one unit of a SKU may cost the order's client. */
export interface ClientOffer {
  /** The price of the client's category. */
  clientItemPrice?: number
  /** What she paid last time, before and after discount. */
  clientPrice?: number
  clientTruePrice?: number
  clientPointState?: number
  activityId?: number
  /** The percentage paid under the limited-time discount. 0 makes the goods free. */
  activityDiscount?: number
}

/** The prices that the company may have made the lowest allowed. */
export interface PriceFloors {
  lowestTradePrice?: number
  lastFactoryPrice?: number
  tradeLimitPrice?: number
  factoryLimitPrice?: number
}

/** A line with all that a sale knows of it. Every line can be read as one. */
export type SaleLine = OrderLine & ClientOffer & PriceFloors

/** What prices depend on besides the goods. */
export interface ClientTerms {
  /** 0 for the anonymous client and for one who is not saved yet. */
  clientId: number
  /** Her standing discount. 0 means none. */
  discount?: number
  /** Her points count as a discount, of `clientPointDiscount`. */
  usePointAsDiscount?: boolean
  clientPointDiscount?: number
  /** The limited-time discount that was running when she was chosen. */
  activityId?: number
  /** What she paid last time is only a choice, and no line starts with it. */
  ignoresLastPrice?: boolean
}

export const ANONYMOUS_TERMS: ClientTerms = { clientId: 0 }

/** The field of a line that holds its lowest price, by the company's rule. */
export const LIMIT_PRICE_FIELDS = {
  enabledClientItemPrice: 'clientItemPrice',
  tradePrice: 'tradeLimitPrice',
  factoryPrice: 'factoryLimitPrice',
  lowestTradePrice: 'lowestTradePrice',
  lastFactoryPrice: 'lastFactoryPrice',
} as const

export type SalePriceLimitType = keyof typeof LIMIT_PRICE_FIELDS

export interface PriceLimit {
  /** Missing while the company has no such rule. */
  type?: SalePriceLimitType
  /** Without the right the price is compared, but never shown. */
  maySee: boolean
}

const LIMIT_NAMES: Record<SalePriceLimitType, string> = {
  lowestTradePrice: '最低售价',
  lastFactoryPrice: '限价（最近进价）',
  factoryPrice: '限价（进货价）',
  tradePrice: '限价（销售价）',
  enabledClientItemPrice: '限价（客户分类价）',
}

/** Goods under a limited-time discount neither earn points nor can be paid with them. */
export const takesPoints = (line: SaleLine): boolean =>
  line.clientPointState === GOODSPOINTSTATUS.ON && line.activityDiscount === undefined

/** A price that came with a saved or copied order gives way only to a limited-time discount. */
export const keepsItsPrice = (line: SaleLine): boolean =>
  line.notRefreshPrice === true && isPicked(line) && line.activityDiscount === undefined

/** The limited-time discount ranks first, then the points discount, then the client's own. */
function rankedDiscount(line: SaleLine, client: ClientTerms): number {
  if (line.activityDiscount !== undefined) return line.activityDiscount
  if (client.clientId === 0) return 100
  if (!client.usePointAsDiscount) return client.discount || 100
  return line.clientPointState === GOODSPOINTSTATUS.ON ? client.clientPointDiscount || 100 : 100
}

/** A price of 0 is one that was never set. */
const rankedPrice = (line: SaleLine, { ignoresLastPrice }: ClientTerms) =>
  (!ignoresLastPrice && line.clientPrice) || line.clientItemPrice || line.tradePrice

/** Goods come back for what she has paid for them, where that is known. */
const usualPrice = (line: SaleLine, client: ClientTerms) =>
  isReturned(line) && line.clientTruePrice
    ? lastPaid(line.clientPrice, line.clientTruePrice)
    : { price: rankedPrice(line, client), discount: rankedDiscount(line, client) }

const floorOf = (line: SaleLine, { type }: PriceLimit) => type && line[LIMIT_PRICE_FIELDS[type]]

/** The lowest price that the company allows, if this user may see it. */
export const getSaleLimitPrice = (line: SaleLine, limit: PriceLimit): number | undefined =>
  limit.maySee ? floorOf(line, limit) : undefined

/** What the goods cost the shop, where the company shows that and the user may see it. */
export interface ShownCosts {
  purchasePrice?: boolean
  lastPurchasePrice?: boolean
}

function priceChoices(
  line: SaleLine,
  figure: Figure,
  limit: PriceLimit,
  costs: ShownCosts,
): PriceChoice[] {
  const text = limit.type ? LIMIT_NAMES[limit.type] : ''
  const lowest = { text, value: getSaleLimitPrice(line, limit) }
  const offered: Partial<Record<Figure, PriceChoice[]>> = {
    price: [
      { text: '销售价', value: line.tradePrice },
      { text: '客户分类价', value: line.clientItemPrice },
      { text: '上次售价', value: line.clientPrice },
      ...(costs.purchasePrice ? [{ text: '采购价', value: line.factoryPrice }] : []),
      ...(costs.lastPurchasePrice ? [{ text: '最近采购价', value: line.lastFactoryPrice }] : []),
      { ...lowest, disabled: true },
    ],
    truePrice: [
      { text: '上次折后价', value: line.clientTruePrice },
      ...(limit.type === 'lowestTradePrice' ? [lowest] : []),
    ],
  }
  return offered[figure] ?? []
}

/** How lines that carry this client's offers are priced: "What a client pays" in docs/cloud.md. */
export function clientPricing(
  client: ClientTerms,
  limit: PriceLimit,
  costs: ShownCosts = {},
): LinePricing {
  return {
    quote: (line) => (keepsItsPrice(line) ? undefined : usualPrice(line, client)),
    usual: (line: SaleLine) => [
      ...[line.tradePrice, line.clientItemPrice].flatMap((price) =>
        price ? { price, discount: 100 } : [],
      ),
      usualPrice(line, client),
      usualPrice({ ...line, activityDiscount: undefined }, client),
    ],
    choices: (line, figure) => priceChoices(line, figure, limit, costs),
    // What comes back is not sold, however little is given for it.
    floorOf: (line) => (isReturned(line) ? undefined : floorOf(line, limit)),
    tagOf: (line: SaleLine) => (line.activityDiscount === undefined ? undefined : '限时'),
  }
}
