/*
 * Sets up the resellers' area: its tables, its endpoints for rules and orders, and sample orders
 * whose commissions can be paid out at once. The seed places real orders through `placeOrder` and
 * then marks them completed.
 */
import { MEMBER_ORDER_STATE, PAYMENT_TYPE } from '@/features/shopOrders/types'
import { GOODS } from '../../books/catalogue/seed/fixedGoods'
import { DAY } from '../../books/seed/fixed'
import { MEMBERS } from '../../clients/members'
import type { Area } from '../../frame/area'
import { placeOrder } from '../../shopOrders/place'
import { orderEndpoints } from './orders'
import { ruleEndpoints } from './rules'
import { resellersSchema } from './schema'

const { tissue, candle } = GOODS

/** Completed long ago, so that their commissions are due. Market's buyer has resellers of both levels. */
const DUE = [
  { memberId: MEMBERS.market.id, goods: tissue, unitQuantity: 10, daysAgo: 21 },
  { memberId: MEMBERS.market.id, goods: candle, unitQuantity: 4, daysAgo: 34 },
  { memberId: MEMBERS.neighbour.id, goods: tissue, unitQuantity: 6, daysAgo: 28 },
]

export const resellersArea: Area = {
  schema: resellersSchema,
  seed(db, { shop }) {
    // These two kinds of shop get the tables and endpoints but no sample orders.
    if (shop === 'retail' || shop === 'warehouse') return
    for (const { memberId, goods, unitQuantity, daysAgo } of DUE) {
      const ordersSn = placeOrder(db, {
        memberId,
        paymentType: PAYMENT_TYPE.balance,
        isPaid: true,
        createTime: Date.now() - daysAgo * DAY,
        lines: [{ goodsId: goods.id, unitId: goods.unitId, unitQuantity, price: goods.price }],
      })
      const { completed } = MEMBER_ORDER_STATE
      // Sets the state directly, skipping the steps between paid and completed. Without it the
      // payout endpoints would refuse or pass over these commissions.
      db.run('UPDATE memberOrders SET ownState = ? WHERE ordersSn = ?', completed, ordersSn)
    }
  },
  endpoints: [...ruleEndpoints, ...orderEndpoints],
}
