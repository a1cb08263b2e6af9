/*
 * Sums sales rows into one entry for each colour and a grand total, in the order in which the
 * colours first appear.
 */
import { cut, sumBy, toBig, toNumber } from '@/foundation/core/numbers/exact'
import type { ColourSales } from '../../api/statistics'

/** What comes back counts against what was sold. */
export function colourTotals(rows: readonly ColourSales[], places: number) {
  // Both numbers are cut before the subtraction, which is done exactly: as floats 0.3 - 0.1 falls
  // just below 0.2 and would be cut to 0.19.
  const quantityOf = ({ quantity, rejectQuantity }: ColourSales) =>
    toBig(cut(quantity, places)).minus(cut(rejectQuantity, places))
  const colours = [...new Set(rows.map(({ colorName }) => colorName))].map((name) => {
    const own = rows.filter(({ colorName }) => colorName === name)
    return {
      name,
      quantity: cut(sumBy(own, quantityOf), places),
      amount: toNumber(sumBy(own, ({ amount }) => amount)),
    }
  })
  return {
    colours,
    quantity: cut(sumBy(rows, quantityOf), places),
    amount: toNumber(sumBy(rows, ({ amount }) => amount)),
  }
}
