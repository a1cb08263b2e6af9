import { joinAreas } from '../frame/area'
import { couponArea } from './coupons'
import { crowdsArea } from './crowds'
import { discountsArea } from './discounts'
import { pushEventArea } from './pushEvents'

export const marketingArea = joinAreas(discountsArea, couponArea, pushEventArea, crowdsArea)
