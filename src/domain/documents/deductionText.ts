import {
  hasCents,
  lbAmount,
  lbCurrencyPlus,
  lbMoney,
  movedMoney,
} from '@/foundation/core/numbers/money'

/** An amount that is taken off the total. Below 0 it is added. */
export function deductionText(amount = 0, isMoney = false): string {
  if (amount === 0) return ''
  if (amount > 0) return (isMoney ? lbMoney : lbAmount)(-amount)
  return (isMoney || hasCents(amount) ? movedMoney : lbCurrencyPlus)(-amount)
}
