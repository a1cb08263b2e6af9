import { markStale } from '@/foundation/platform'

/** A document has moved goods and money: whatever shows stock, debts or accounts is behind. */
export function markBooksStale(): void {
  markStale('documents')
  markStale('stock')
  markStale('balances')
}
