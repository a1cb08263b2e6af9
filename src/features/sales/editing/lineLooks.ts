/*
 * Decides which marks a sold line carries in the editor. The limit is looked up at each call, so a
 * mark follows the line's current price.
 */
import { lbCurrency } from '@/foundation/core/numbers/money'
import type { LineLooks } from '@/domain/documents/editor/lineMarks'
import { isFreeGift } from '@/domain/lines/rules/lines'
import { isLessLimitPrice } from '@/domain/lines/rules/prices'
import type { LineStore } from '@/domain/lines/store/lineStore'
import { salePriceLimit } from '../linePolicy'
import { getSaleLimitPrice, type SaleLine, takesPoints } from '../rules/pricing'

/** What a sold line shows of its lowest price, points and limited-time discount. */
export const saleLineLooks = (store: LineStore): LineLooks => ({
  // Free gifts are left out first, as their price would otherwise set off the warning.
  marks: (line) =>
    !isFreeGift(line, store.policy) && isLessLimitPrice(line, store)
      ? [
          {
            text: `低于限价${lbCurrency(getSaleLimitPrice(line, salePriceLimit()))}`,
            tone: 'warning',
          },
        ]
      : [],
  takesPoints,
  // A line whose discount differs from the activity's is not shown as limited-time.
  isLimitedTime: (line: SaleLine) => line.discount === line.activityDiscount,
})
