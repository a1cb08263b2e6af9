import { diraServices, unlessRefused } from '@/foundation/core/http'
import { BUYING_VIEW, type BuyingPage, type BuyingQuery, type BuyingView } from './buyingTypes'

const REPORTS = {
  [BUYING_VIEW.goods]: '/admin/inner/report/sale/saleGroupByGoodListJSON.ac',
  [BUYING_VIEW.detail]: '/admin/inner/report/sale/saleDetailListJSON.ac',
  [BUYING_VIEW.order]: '/admin/inner/report/sale/saleGroupByOrderListJSON.ac',
}

export async function getClientSalesStatisticsList(
  view: BuyingView,
  page: number,
  query: BuyingQuery,
) {
  const reply = await diraServices.postEncode<BuyingPage>(REPORTS[view], { ...query, page })
  return unlessRefused(reply)
}
