import { diraServices, RequestError, type Envelope } from '@/core/http'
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
  const reply = await diraServices.postEncode<BuyingPage | Envelope>(
    `/admin/inner/report/sale/${REPORTS[view]}.ac`,
    { ...query, page },
  )
  if ('rows' in reply) return reply
  throw new RequestError('refused', { message: reply.content })
}
