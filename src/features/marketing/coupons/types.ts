import type { PhoneNumber } from '@/foundation/core/text/phoneNumbers'
import type { Flag } from '@/domain/goods/types'

/** The values are those of the list request. */
export const CouponStatus = { notStarted: 0, running: 1, expired: 2, ended: 5 } as const
export type CouponStatus = (typeof CouponStatus)[keyof typeof CouponStatus]

/** The second is for clients who have bought nothing yet. */
export const CouponType = { normal: 1, newClients: 2 } as const

export const COUPON_TYPES: readonly { value: number; text: string }[] = [
  { value: CouponType.normal, text: '普通优惠券' },
  { value: CouponType.newClients, text: '新用户专享优惠券' },
]

interface CouponTerms {
  type: number
  minConsume: number
  benifitAmount: number
  validBegin: number
  validEnd: number
  /** How many are issued. */
  grantCount: number
  /** 1 where clients of every category may receive it. */
  allMemberItem: Flag
  defaultJoinState: Flag
  isUseWechatShop: Flag
  isUseOfflineStore: Flag
}

/** A coupon as a list has it. */
export interface ListedCoupon extends Partial<CouponTerms> {
  id?: number
  couponName: string
  /** Names a coupon that has no name of its own. */
  activityName?: string
  /** How many have been received. */
  receiveCount?: number
  /** What is copied along with a share. */
  promotionMessage: string
  /** Its rule in words. */
  shareTitle: string
  /** Whether the client may have it for whom it was listed. */
  canReceive?: boolean
}

/** One of the shop's coupons, of which anything can be asked. */
export interface Coupon extends ListedCoupon {
  id: number
}

export interface CouponDraft extends CouponTerms {
  couponName: string
  promotionMessage: string
  /** The categories that may receive it, unless all may. */
  clientItems: number[]
  /** SKUs. None stands for all goods. */
  goodsIds: number[]
}

/** A client who is sent something. */
export interface SendTarget {
  clientId: number
  targetCellphone: string
  targetName: string
}

/** A client as the coupon's client list shows her. */
export interface CouponClient {
  clientId?: number
  clientName: string
  cellphone: PhoneNumber
  clientItem?: number | null
  /** 1 when she has the coupon. */
  isReceive?: Flag
}

export interface CouponCategory {
  /** Empty for the goods without a category. */
  id: number | ''
  name: string
  goodsNum?: number
  /** How many of them are chosen. */
  couponGoodsNum: number
}

/** An official-account notice, as the notice service takes it. */
export interface PushEvent {
  businessType: number
  pushFlag: Flag
  clientRange: number
  activityList: { activityName: string; activityId: number }[]
  clientRangeIdList: number[]
  pushName: string
  nowSend: Flag
  pushTime: number
  delayTime: number
  filterDate: number | null
}

/** A member of a client crowd, as the marketing centre hands her over. */
export interface CrowdClient {
  clientId: number
  clientName: string
  cellphone: PhoneNumber
  clientItem?: number | null
}

/** What a new coupon takes over from another. */
export interface CopiedCoupon {
  couponObj: Coupon
  couponMemberItemIds: number[]
  /** As they are in the shop now. */
  selectGoodsIds: number[]
}
