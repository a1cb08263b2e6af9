import { lbCurrency, lbCurrencyPlus, lbMoney, movedMoney } from '@/foundation/core/numbers/money'

/** An amount that is taken off the total. Below 0 it is added. */
export function deductionText(amount = 0, hasCents = false): string {
  if (amount === 0) return ''
  if (amount > 0) return (hasCents ? lbMoney : lbCurrency)(-amount)
  return (hasCents ? movedMoney : lbCurrencyPlus)(-amount)
}
