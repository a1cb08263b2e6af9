/*
 * Joins the areas of marketing, such as discounts, coupons and resellers, into the one area that
 * the backend takes in, and adds the list of tools that the app shows.
 */
import { type Area, joinAreas } from '../frame/area'
import { dmsDocument } from '../frame/published'
import { cardArea } from './card'
import { couponArea } from './coupons'
import { crowdsArea } from './crowds'
import { discountsArea } from './discounts'
import { flashSalesArea } from './flashSales'
import { resellersArea } from './resellers'

/** The maker publishes which marketing tools the app offers, in this order. */
const TOOLS = [
  { name: 'PROMOTIONDISCOUNT', hint: '几天内按折扣卖，门店和商城都能用' },
  { name: 'FLASHSALE', hint: '限时限量特价，吸引顾客进商城' },
  { name: 'COUPON', hint: '发给客户，请她再来' },
  { name: 'MEMBERCARD', hint: '会员享折扣，可储值' },
  { name: 'MARKETINGCENTER', hint: '按人群联系老客户' },
  { name: 'WECHATPLATFORM', hint: '通过公众号通知客户' },
  { name: 'SMSERVICE', hint: '群发活动短信' },
  { name: 'INTELLIGENTCARD', hint: '分享自己的名片' },
]

/**
 * Brings endpoints but no schema or seed, since the list is fixed in the code above.
 */
const toolsArea: Area = { endpoints: dmsDocument('marketingTools', TOOLS) }

export const marketingArea = joinAreas(
  toolsArea,
  discountsArea,
  flashSalesArea,
  couponArea,
  cardArea,
  crowdsArea,
  resellersArea,
)
