/*
 * Works out the period and filters with which the purchase report starts, from the parameters of
 * the navigation and a condition handed over beside them.
 */
import type { Opening } from '@/domain/reporting/report'
import { handedStore } from '../filters/handedStore'
import { type HandedPeriod, handedPeriod } from '../timePeriods'
import type { PurchaseReportParams } from './additions'
import type { PurchaseFilters } from './types'

/** What callers leave in the cache before they open the report. */
interface PurchaseCondition extends HandedPeriod {
  storeHouse?: { val?: number; text?: string }
}

export function purchaseOpening(
  params: PurchaseReportParams,
  condition: PurchaseCondition = {},
): Opening<PurchaseFilters> {
  const { storeHouse } = condition
  // The period takes the first source that is not null or undefined. Filters go the other way:
  // later spreads win, so a `searchKey` in `params.filters` replaces the one from `goodsSn`. A
  // `storeHouse` whose `val` is 0 or missing adds nothing.
  return {
    period: params.period ?? handedPeriod(params) ?? handedPeriod(condition),
    filters: {
      ...handedStore(params.storeId, params.storeName),
      ...(storeHouse?.val && { storehouse: { id: storeHouse.val, name: storeHouse.text ?? '' } }),
      ...(params.goodsSn && { searchKey: params.goodsSn }),
      ...params.filters,
    },
  }
}
