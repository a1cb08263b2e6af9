/*
 * Checks how much of a receipt's discount falls to order A, for receipts that mix sales and
 * returns.
 */
import { expect, it } from 'vitest'
import { discountShare } from './receipts'

// Shares go by amount: 20 × 60 / (60 + 20) = 15, with the return R left out. In the fourth case
// the orders sum to -30, but the 50 received decides that the discount lies on the sales.
it.each<[string, number | undefined, number, Record<string, number>, number]>([
  ['lies on the one order that it settles', 20, 69, { A: 89 }, 20],
  ['is spread over its orders', 20, 60, { A: 60, B: 20 }, 15],
  ['lies on the sales that outweigh a return', 20, 30, { A: 60, B: 20, R: -30 }, 15],
  ['lies on the sales where an opening debt outweighs a return', 20, 50, { A: 60, R: -90 }, 20],
  ['lies on the returns where money goes back', 20, -10, { A: 60, R: -90 }, 0],
  ['may not be known', undefined, 89, { A: 89 }, 0],
])("a receipt's discount %s", (_, discountAmount, realAmount, settled, share) => {
  const orders = Object.entries(settled).map(([ordersSn, receiptAmount]) => ({
    ordersSn,
    receiptAmount,
  }))
  expect(discountShare({ record: { realAmount, discountAmount }, orders }, 'A')).toBe(share)
})
