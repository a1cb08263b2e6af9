import { joinAreas } from '../frame/area'
import { cardArea } from './card'
import { couponArea } from './coupons'
import { crowdsArea } from './crowds'
import { discountsArea } from './discounts'
import { flashSalesArea } from './flashSales'
import { resellersArea } from './resellers'
import { toolsArea } from './tools'

export const marketingArea = joinAreas(
  toolsArea,
  discountsArea,
  flashSalesArea,
  couponArea,
  cardArea,
  crowdsArea,
  resellersArea,
)
