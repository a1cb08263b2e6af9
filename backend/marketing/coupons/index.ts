/*
 * Joins the endpoints of the coupon modules into one area and adds the claims section to what
 * clients see outside.
 */
import type { Area } from '../../frame/area'
import { claimsSection } from './claims'
import { givingEndpoints } from './giving'
import { couponGoodsEndpoints } from './goods'
import { promotingEndpoints } from './promoting'
import { recordEndpoints } from './records'

export const couponArea: Area = {
  endpoints: [
    ...recordEndpoints,
    ...givingEndpoints,
    ...couponGoodsEndpoints,
    ...promotingEndpoints,
  ],
  outside: [claimsSection],
}
