import { expect, it } from 'vitest'
import { discountShare } from './receipts'

it.each<[string, number | undefined, Record<string, number>, number]>([
  ['lies on the one order that it settles', 20, { A: 89 }, 20],
  ['is spread over its orders', 20, { A: 60, B: 20 }, 15],
  ['lies on the sales that outweigh a return', 20, { A: 60, B: 20, R: -30 }, 15],
  ['lies on the returns that outweigh a sale', 20, { A: 60, R: -90 }, 0],
  ['may not be known', undefined, { A: 89 }, 0],
])("a receipt's discount %s", (_, discountAmount, settled, share) => {
  const orders = Object.entries(settled).map(([ordersSn, receiptAmount]) => ({
    ordersSn,
    receiptAmount,
  }))
  expect(discountShare({ record: { discountAmount }, orders }, 'A')).toBe(share)
})
