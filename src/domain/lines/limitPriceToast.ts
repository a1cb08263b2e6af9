/*
 * Judges the picked lines that are no gifts in two groups, those below the lowest price and those
 * whose known price is 0, and joins what it finds into a single toast. Without pricing in the
 * store it shows nothing and answers false.
 */
import { toastShow } from '@/foundation/platform'
import { isFreeGift, isPicked, knownPrice } from './rules/lines'
import type { LineStore } from './store/lineStore'
import { isLessLimitPrice } from './rules/prices'
import type { OrderLine } from './rules/types'

function namesOf(lines: OrderLine[]): string {
  const names = [...new Set(lines.map((line) => line.name))]
  // Two lines of one name count once: names A, A and B give “A”等2种商品.
  return names.length > 1 ? `“${names[0]}”等${names.length}种商品` : `“${names[0]}”`
}

/** Warns of lines that cost nothing or less than the lowest price, and tells whether it did. */
export function limitPriceToast(store: LineStore, lines = store.lines): boolean {
  const { policy } = store
  if (!store.pricing) return false
  const charged = lines.filter((line) => isPicked(line) && !isFreeGift(line, policy))
  const free = charged.filter((line) => knownPrice(line) === 0)
  const cheap = charged.filter((line) => line.truePrice > 0 && isLessLimitPrice(line, store))
  const warnings = [
    cheap.length > 0 && `${namesOf(cheap)}低于最低售价`,
    free.length > 0 && `${namesOf(free)}折后价为0`,
  ].filter(Boolean)
  if (warnings.length > 0) toastShow(warnings.join('，'), { position: 'center' })
  return warnings.length > 0
}
