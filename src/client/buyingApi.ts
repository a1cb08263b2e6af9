/*
 * Fetches one page of a client's sales report, with the view choosing which of three endpoints
 * answers.
 */
import { diraServices, unlessRefused } from '@/core/http'
import { BUYING_VIEW, type BuyingPage, type BuyingQuery, type BuyingView } from './buyingTypes'

const REPORTS = {
  [BUYING_VIEW.goods]: 'saleGroupByGoodListJSON',
  [BUYING_VIEW.detail]: 'saleDetailListJSON',
  [BUYING_VIEW.order]: 'saleGroupByOrderListJSON',
}

export async function getClientSalesStatisticsList(
  view: BuyingView,
  page: number,
  query: BuyingQuery,
) {
  // `page` is spread last, so it wins over a `page` in the query.
  const reply = await diraServices.postEncode<BuyingPage>(
    `/admin/inner/report/sale/${REPORTS[view]}.ac`,
    { ...query, page },
  )
  return unlessRefused(reply)
}
