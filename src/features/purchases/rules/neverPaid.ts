import { debtChangeOf, isMoneyRecord } from '@/domain/ledger/rules/ledger'
import type { LedgerRecord } from '@/domain/ledger/types'
import { add, sumBy } from '@/foundation/core/numbers/exact'

interface Dealings {
  /** The supplier's ledger, the latest first. */
  ledger: readonly LedgerRecord[]
  /** What he is owed now. Below 0 he holds money in advance. */
  balance: number
  /** The numbers of the purchase's returns. */
  returns: readonly string[]
}

/**
 * What was never paid in money for a purchase, and what payments have let off it. A payment names no purchase: it pays
 * the oldest debt first, and what he held before covers the purchase before any payment does.
 */
export function neverPaidFor(purchaseSn: string, { ledger, balance, returns }: Dealings) {
  const place = ledger.findIndex(({ businessSn }) => businessSn === purchaseSn)
  const bought = ledger[place]
  if (!bought) return undefined
  const changes = sumBy(ledger.slice(0, place + 1), debtChangeOf)
  let owedBefore = add(balance, changes.neg())
  let open = debtChangeOf(bought)
  let paid = bought.realAmount
  let letOff = 0

  /** Tells what of an amount was for the purchase. */
  function settle(amount: number): number {
    const forOlder = Math.min(amount, Math.max(owedBefore, 0))
    const notCovered = Math.max(add(open, Math.min(owedBefore, 0)), 0)
    const forPurchase = Math.min(add(amount, -forOlder), notCovered)
    owedBefore = add(owedBefore, -forOlder)
    open = add(open, -forPurchase)
    return forPurchase
  }

  for (const record of ledger.slice(0, place).reverse()) {
    if (returns.includes(record.businessSn)) open = add(open, debtChangeOf(record))
    else if (isMoneyRecord(record)) {
      paid = add(paid, settle(record.realAmount))
      letOff = add(letOff, settle(-record.needAmount))
    }
  }
  return { neverPaid: add(bought.needAmount, -paid, -letOff), letOff }
}
