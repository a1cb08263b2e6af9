/*
 * Answers the questions a sale raises about prices before it is saved: the client's discount and
 * own prices, activity prices, the rules for points, and the coupons that apply. The handlers only
 * read; they turn goods numbers into ids where needed and leave the calculations to the shared
 * modules for clients, discounts and promotions. Not all replies have the usual envelope: the two
 * about a client's discount and prices return their fields directly.
 */
import type { CouponQuery } from '@/features/sales/types'
import { multiply, pricePrecisionOf } from '../books/amounts'
import {
  clientPointDiscount,
  defaultDiscountOf,
  findClient,
  pointRuleOf,
  readClient,
} from '../books/clients'
import { endpoint } from '../frame/area'
import { ok } from '../frame/replies'
import { type Database, IN_LIST } from '../frame/database'
import type { Shape } from '../frame/shapes'
import { activityPrices } from '../lines/discounts'
import { clientPriceRows } from '../lines/offers'
import { applicableCoupons } from './promotions'

/**
 * Reads the client once and derives both discounts from it.
 */
function discountsOf(db: Database, clientId: number) {
  const client = readClient(db, clientId)
  const { id, clientName } = client
  return {
    id,
    clientName,
    discount: defaultDiscountOf(db, client),
    clientPointDiscount: clientPointDiscount(db, client),
  }
}

/**
 * The prices and quantities named here may still be missing from a request, so the handler has its
 * own fallbacks for them.
 */
const COUPON_QUERY_SHAPE: Shape<CouponQuery> = {
  clientId: 'number',
  goodsList: [{ goodsSn: 'text', tradePrice: 'number', quantity: 'number' }],
  couponCode: 'text',
  orderSn: 'text',
}

export const priceEndpoints = [
  endpoint('/admin/inner/client/getClientDiscount.ac', ({ db, input }) =>
    discountsOf(db, Number(input.json<number>('number'))),
  ),

  endpoint('/admin/inner/client/getClientWithPrices.ac', ({ db, input }) => {
    const client = readClient(db, input.requiredNumber('id'))
    // Goods numbers that match nothing yield no row, so the reply can have prices for fewer goods
    // than were asked for.
    const sql = `SELECT id FROM skus WHERE goodsSn ${IN_LIST}`
    const skus = db.all<{ id: number }>(sql, JSON.stringify(input.list('goodsSnArr')))
    const goodsPricesList = clientPriceRows(
      db,
      client,
      skus.map((sku) => sku.id),
    )
    return { goodsPricesList, objClient: { id: client.id, clientName: client.clientName } }
  }),

  endpoint('/admin/inner/marketing/getGoodsActivityPriceList.ac', ({ db, input }) =>
    ok(activityPrices(db, input.number('activityId'), input.list('goodIds').map(Number))),
  ),

  endpoint('/admin/consumerpoint/rate/queryCustomerPointRate.ac', ({ db, input }) => {
    const rule = pointRuleOf(db, findClient(db, input.number('clientId')))
    // Without a rule the reply is a success with an empty object, which means that points play no
    // part for this client.
    if (!rule) return ok({})
    return ok({
      clientPointRule: rule,
      clientPointConfigs: [
        { type: 1, state: rule.discountState },
        { type: 2, state: rule.cashState },
      ],
      clientPointAmount: { point: rule.point, amount: rule.amount },
      consumePointRate: { consumeAmount: rule.consumeAmount, pointIncome: rule.pointIncome },
    })
  }),

  endpoint('/admin/coupon/getGoodsApplyCoupon.ac', ({ db, input }) => {
    const { clientId, goodsList, couponCode, orderSn } = input.jsonWith<CouponQuery>(
      COUPON_QUERY_SHAPE,
      'goodsList',
    )
    // Amounts are worked out with the shop's own precision for prices.
    const places = pricePrecisionOf(db)
    // A goods number that is not found gets id 0 instead of being dropped, and a missing price or
    // quantity counts as 0. A price of 2.5 and a quantity of 3 give an amount of 7.5.
    const lines = goodsList.map(({ goodsSn, tradePrice, quantity }) => ({
      goodsId: db.value<number>('SELECT id FROM skus WHERE goodsSn = ?', goodsSn) ?? 0,
      trueAmount: multiply(tradePrice || 0, quantity || 0, places),
    }))
    // The order's own number goes along with the client and the lines, so that an order being
    // edited can be told from a new one.
    const coupons = applicableCoupons(db, { clientId, ordersSn: orderSn, lines })
    // A code narrows the coupons that apply and can't add one. If it is wrong or doesn't fit these
    // goods, the list is empty and nothing is refused.
    return ok(couponCode ? coupons.filter((coupon) => coupon.couponCode === couponCode) : coupons)
  }),

  endpoint('/admin/coupon/clientAllowUseCoupon.ac', ({ db, input }) => {
    const order = { clientId: input.number('clientId'), ordersSn: input.text('orderSn') }
    // Asks without any goods, and only whether at least one coupon comes back.
    return ok(applicableCoupons(db, { ...order, lines: [] }).length > 0)
  }),
]
