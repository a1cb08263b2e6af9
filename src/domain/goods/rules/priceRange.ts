/*
 * Formats prices for display, cutting both ends before comparing them: at two places 59.001 and
 * 59.004 show as one price.
 */
import { lbCurrency } from '@/foundation/core/numbers/money'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { cut } from '@/foundation/core/numbers/exact'

/** "¥59.00", or "¥59.00~69.00" when the prices differ within the company's precision. */
export function priceRangeText(min?: number, max = min): string {
  // A missing minimum gives empty text even with a maximum.
  if (min === undefined) return ''
  const [lowest, highest] = [min, max].map((price) => cut(price, ServerConfig.pricePrecision))
  return lbCurrency(lowest) + (lowest === highest ? '' : `~${lbCurrency(highest, '')}`)
}
