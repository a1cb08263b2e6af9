import type { Flag } from '@/domain/lines/rules/types'
import type { Sent } from '@/foundation/core/http/sent'

/** The rules of the two-level scheme. They go back whole, so what is not named here stays. */
export interface ResellerSettings {
  /** In percent of what the buyer pays. As typed; they may also arrive as numbers. */
  oneLevelInterestRates: string
  twoLevelInterestRates: string
  /** 1: the two rates hold for all goods. 0: each goods item has its own. */
  uniformRate?: Flag
  /** 1: a buyer stays with her first referrer. */
  bindForeverRelation?: Flag
  goodsCount?: number
  clientCount?: number
}

/** What can be switched in or out of the scheme. Such a row goes back whole, just as it arrived. */
export type Switchable = Sent<{
  enable: Flag
  optimisticLockVersion: number
}>

/** What a reseller of each level gets for a goods item: a share in percent, or a fixed amount a unit. */
export type Commissions = Sent<{
  oneLevelInterestRates: number
  twoLevelInterestRates: number
  oneLevelInterestAmount: number
  twoLevelInterestAmount: number
}>

export type JxDistributionGood = Switchable &
  Commissions &
  Sent<{ goodsId: number; goodsSn: string; commodityName: string; defaultPic: string }>

export type JxDistributionMemberItem = Switchable & Sent<{ clientItemId: number; name: string }>

export type JxDistributionMember = Switchable &
  Sent<{ clientId: number; clientName: string; cellphone: string }>

export interface GoodsQuery {
  blandId?: number
  /** Joined by commas. */
  categoryIdsStr: string
  isOnSale?: Flag
  searchKey: string
  _search: boolean
  /** "1" for goods that earn a commission, "0" for those that do not. */
  enable: '' | '0' | '1'
}

export interface MemberRuleQuery {
  /** The client category. The key is the cloud's. */
  clinetItemId?: number
  searchKey: string
}

/** A shop order whose buyer came by a reseller. */
export interface DistributionOrder {
  orderId?: number
  ordersSn: string
  originate?: number
  state?: number
  orderStatus?: string
  createTime?: number
  clientName: string
  orderAmount?: number
  oneLevelMemberId?: number | null
  twoLevelMemberId?: number | null
  oneLevelClientName: string
  twoLevelClientName: string
  oneLevelInterestTotalAmount?: number | string | null
  twoLevelInterestTotalAmount?: number | string | null
  oneLevelIsTransferAccount?: boolean
  twoLevelIsTransferAccount?: boolean
  oneLevelTransferRoleType?: string | null
  twoLevelTransferRoleType?: string | null
  lastCancelOrderTime?: number | null
  lastConfirmReceiveTime?: number | null
  completeTime?: number | null
}

export interface DistributionLine {
  goodsSn: string
  goodsName: string
  quantity: number
  /** What was paid for the line. */
  trueAlreadyPaid: number
}

/** What a reseller has earned. */
export interface DistributorRow {
  memberId?: number
  clientName: string
  orderCount?: number
  orderAmount?: number
  interestAmount?: number
  transferredAmount?: number
  untransferredAmount?: number
}
