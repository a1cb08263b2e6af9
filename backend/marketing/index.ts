import { joinAreas } from '../frame/area'
import { cardArea } from './card'
import { couponArea } from './coupons'
import { crowdsArea } from './crowds'
import { discountsArea } from './discounts'
import { pushEventArea } from './pushEvents'

export const marketingArea = joinAreas(
  discountsArea,
  couponArea,
  pushEventArea,
  cardArea,
  crowdsArea,
)
