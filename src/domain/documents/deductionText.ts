import { lbCurrency, lbCurrencyPlus } from '@/foundation/core/numbers/money'

/** An amount that is taken off the total. Below 0 it is added. */
export function deductionText(amount = 0): string {
  if (amount === 0) return ''
  return amount > 0 ? lbCurrency(-amount) : lbCurrencyPlus(-amount)
}
