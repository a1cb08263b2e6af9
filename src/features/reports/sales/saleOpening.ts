/*
 * Works out the period and the filters a sale report starts with, from the opening's params and
 * from what was left in the cache. `filtersOf` merges both sources into partial filters, and
 * `saleOpening` lays the params' own `filters` over them, so those win.
 */
import type { Opening } from '@/domain/reporting/report'
import { handedStore } from '../filters/handedStore'
import { type HandedPeriod, handedPeriod } from '../timePeriods'
import type { SaleReportParams } from './additions'
import type { SaleFilters } from './types'

/** What callers leave in the cache before they open the report. */
export interface SaleCondition extends HandedPeriod {
  storeHouse?: { val?: number; text?: string }
  orderStatusObj?: { val?: number | string }
  businessTypeObj?: { val?: number }
  sourceTerminal?: { val?: number }
}

function filtersOf(
  { client, salerInfo, storeId, storeName, goodsSn }: SaleReportParams,
  { storeHouse, orderStatusObj, businessTypeObj, sourceTerminal }: SaleCondition,
): Partial<SaleFilters> {
  // A falsy value adds no key: an order status of 0 sets no `state`, while '3' gives `state: 3`.
  return {
    ...(client && { client }),
    ...(salerInfo && { saler: salerInfo }),
    ...handedStore(storeId, storeName),
    ...(goodsSn && { searchKey: goodsSn }),
    ...(storeHouse?.val && { storehouse: { id: storeHouse.val, name: storeHouse.text ?? '' } }),
    ...(orderStatusObj?.val && { state: Number(orderStatusObj.val) }),
    ...(businessTypeObj?.val && { businessType: businessTypeObj.val }),
    ...(sourceTerminal?.val && { source: sourceTerminal.val }),
  }
}

/** A client's history is all of it, unless a period is handed over. */
export function saleOpening(
  params: SaleReportParams,
  condition: SaleCondition = {},
): Opening<SaleFilters> {
  // The first period found wins, and the params come before the cache. With none, a client gets
  // the empty period `{}`.
  const handed = params.period ?? handedPeriod(params) ?? handedPeriod(condition)
  return {
    period: handed ?? (params.client && {}),
    filters: { ...filtersOf(params, condition), ...params.filters },
  }
}
