import { confirmSource } from '@/domain/documents/editor/confirmSource'
import type { Check } from '@/domain/documents/editor/types'
import { withSpinner } from '@/foundation/platform'
import { getSoldBefore, settle } from './settledSale'
import type { ReturnParts } from './useReturnParts'

/** The sale may be another by now than when the return was begun. */
export const checkSale =
  ({ header, paying, moneyNow }: Pick<ReturnParts, 'header' | 'paying' | 'moneyNow'>): Check =>
  async ({ isDraft }) => {
    const { sourceSn } = header
    if (isDraft || !sourceSn) return true
    return confirmSource(paying, {
      name: '销售单',
      found: await withSpinner(getSoldBefore(sourceSn)),
      settle: async (sale) =>
        moneyNow(await settle(sourceSn, sale, { countsDoubtful: true }), sale.orderGood),
    })
  }
