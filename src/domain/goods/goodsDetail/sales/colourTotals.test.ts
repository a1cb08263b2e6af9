/*
 * Checks that colourTotals groups by colour, subtracts returns and cuts quantities row by row,
 * with decimals that would betray plain floating-point sums.
 */
import { expect, it } from 'vitest'
import { colourTotals } from './colourTotals'

it('counts returns against sales, to the last digit', () => {
  const sold = (colorName: string, quantity: number, rejectQuantity: number, amount: number) => ({
    colorName,
    quantity,
    rejectQuantity,
    amount,
  })
  // Red gives 0.3 - 0.1 = 0.2 and 10 - 2.00 = 8, together 8.2.
  const rows = [sold('红', 0.3, 0.1, 1.1), sold('蓝', 5, 0, 2.2), sold('红', 10, 2.009, 3.3)]
  expect(colourTotals(rows, 2)).toEqual({
    colours: [
      { name: '红', quantity: 8.2, amount: 4.4 },
      { name: '蓝', quantity: 5, amount: 2.2 },
    ],
    quantity: 13.2,
    amount: 6.6,
  })
})
