/*
 * Binds the handlers for goods, prices and shares to their endpoints, and adds the tables and the
 * outside section. The endpoints ask for the right to view; `keepShare` itself asks for the right
 * to edit where it needs that.
 */
import { type Area, endpoint } from '../../frame/area'
import { countByCategory, listClientPrices, listGoods } from './goods'
import { keepShare, sharedPricesSection, sharesSchema } from './shares'

const PATH = '/admin/shop/wechat/commodity'
const VIEW = 'commodityManView'

/** Many goods at once, sent to customers at prices of their own. */
export const batchShareArea: Area = {
  schema: sharesSchema,
  resets: [{ businessRecord: ['commodityQuotations'] }],
  endpoints: [
    endpoint(`${PATH}/getCommodityCategoryCount.ac`, VIEW, countByCategory),
    endpoint(`${PATH}/getCommodityListForShare.ac`, VIEW, listGoods),
    endpoint(`${PATH}/shareCommodityQuotation.ac`, VIEW, keepShare),
    endpoint('/admin/inner/client/item/getClientPriceListJSON.ac', VIEW, listClientPrices),
  ],
  outside: [sharedPricesSection],
}
