/*
 * Turns the prices a line carries, and its limit price, into the choices offered for one of its
 * figures, rounded to the policy's price places. Any figure but price and true price gets an empty
 * list.
 */
import { roundHalfUp } from '@/foundation/core/numbers/exact'
import type { Figure } from './entry'
import type { LinePolicy, SalePriceLimitType } from './policy'
import { getSaleLimitPrice } from './pricing'
import type { OrderLine } from './types'

interface PriceChoice {
  text: string
  value: number
  /** It is shown for comparison and cannot be chosen. */
  disabled?: boolean
}

const LIMIT_NAMES: Record<SalePriceLimitType, string> = {
  lowestTradePrice: '最低售价',
  lastFactoryPrice: '限价（最近进价）',
  factoryPrice: '限价（进货价）',
  tradePrice: '限价（销售价）',
  enabledClientItemPrice: '限价（客户分类价）',
}

/** The known prices that a line's price or true price can be set to. */
export function priceChoices(line: OrderLine, figure: Figure, policy: LinePolicy): PriceChoice[] {
  // Without a limit type, or the right to see the limit, this value is undefined and the choice
  // drops out below, so the empty text is never shown.
  const { salePriceLimitType: type, pricePrecision } = policy
  const limit = { text: type ? LIMIT_NAMES[type] : '', value: getSaleLimitPrice(line, policy) }
  const offered: Partial<Record<Figure, (Partial<PriceChoice> & { text: string })[]>> = {
    price: [
      { text: '销售价', value: line.tradePrice },
      { text: '客户分类价', value: line.clientItemPrice },
      { text: '上次售价', value: line.clientPrice },
      { ...limit, disabled: true },
    ],
    truePrice: [
      { text: '上次折后价', value: line.clientTruePrice },
      ...(type === 'lowestTradePrice' ? [limit] : []),
    ],
  }
  // Only undefined is dropped; a price of 0 stays on offer.
  return (offered[figure] ?? []).flatMap(({ value, ...choice }) =>
    value === undefined ? [] : { ...choice, value: roundHalfUp(value, pricePrecision) },
  )
}
