/*
 * Puts the area of the member orders together from the endpoint lists, seeds, schema and hooks of
 * its sibling modules, then joins it with the marketplace area into the one area that is exported.
 * Two small reads, a single order and the counts by state, are wired up right here.
 */
import { type Area, endpoint, joinAreas } from '../frame/area'
import { ok } from '../frame/replies'
import { actionEndpoints } from './actions'
import { afterSalesEndpoints, tradeKeeper } from './afterSales/index'
import { requestEndpoints } from './afterSales/afterSalesRequests'
import { seedAfterSales } from './afterSales/afterSalesSeed'
import { agreementPage } from './agreement'
import { batchEndpoints } from './batches'
import { buyerSection } from './buyer'
import { figureEndpoints } from './figures'
import { countByState, listShopOrders } from './list'
import { marketplaceArea } from './marketplace'
import { checkPayout, onReturnRevoked } from './money'
import { readShopOrder, toShopOrders } from './read'
import { shopOrdersSchema } from './schema'
import { seedShopOrders } from './seed'

const PATH = '/admin/shop/wechat/memberOrders'

const memberOrdersArea: Area = {
  schema: shopOrdersSchema,
  resets: [{ businessRecord: ['memberOrders'] }],
  // Orders come before the after-sales requests, because a request's row carries the id of its
  // order.
  seed(db, options) {
    seedShopOrders(db, options)
    seedAfterSales(db)
  },
  outside: [buyerSection],
  tradeKeeper,
  checkPayout,
  onReturnRevoked,
  endpoints: [
    endpoint(`${PATH}/memberOrdersListJSON.ac`, 'shopOrderView', listShopOrders),
    endpoint(`${PATH}/memberOrdersGet.ac`, 'shopOrderView', ({ db, input }) => {
      // toShopOrders works on a list of rows, so the single row goes in as a list of one and the
      // first result is taken out.
      const [order] = toShopOrders(db, [readShopOrder(db, input.text('ordersSn'))])
      return ok(order)
    }),
    endpoint(`${PATH}/getOrderCountByState.ac`, 'shopOrderView', ({ db }) => ok(countByState(db))),
    agreementPage,
    ...figureEndpoints,
    ...actionEndpoints,
    ...batchEndpoints,
    ...afterSalesEndpoints,
    ...requestEndpoints,
  ],
}

export const shopOrdersArea = joinAreas(memberOrdersArea, marketplaceArea)
