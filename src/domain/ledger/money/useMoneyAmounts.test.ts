/*
 * Runs `useMoneyAmounts` without a component: settling everything derives 800 from the balance,
 * and clearing stores 0, since undefined would derive 800 again.
 */
import { expect, it } from 'vitest'
import { useMoneyAmounts } from './useMoneyAmounts'

it('what the user deletes is 0, and is not proposed anew under her hands', () => {
  const party = { partyId: () => 1, balance: () => 800 }
  const { say, typeAmount, amounts } = useMoneyAmounts(
    { payOrCharge: 0, receiptOrders: [] },
    party,
    2,
  )
  say({ settles: undefined })
  expect(amounts.value.receiptAmount).toBe(800)
  typeAmount('receiptAmount', undefined)
  expect(amounts.value.receiptAmount).toBe(0)
})
