import type { Sent } from '@/foundation/core/http/sent'
import type { PhoneNumber } from '@/foundation/core/text/phoneNumbers'

/** What a client picker hands over. `val` 0 is the anonymous client. */
export interface ClientChoice {
  val: number
  text: string
  cellphone?: PhoneNumber
  /** The micro-shop member who buys as this client; 0 when there is none, absent when that is unknown. */
  memberId?: number
}

export interface ClientTag {
  id: number
  name: string
}

export interface CountedTag extends Omit<ClientTag, 'id'> {
  id?: number
  clientCount?: number
}

/** A tag as a client holds it. */
export interface TagRelation {
  tagId: number
  name: string
}

/** The time that a client is given to pay. A day of 99 is the last of its month. */
export interface CreditPeriodRule {
  /** 0 none, 1 as the company's general rule, 2 fixed days, 3 monthly periods. */
  creditPeriodMode: number
  creditPeriodDays?: number | null
  creditPeriodStartDay?: number | null
  creditPeriodMonths?: number | null
  /** Months from the one in which the next period starts to the one of the settlement. */
  creditSettlementMonthType?: number | null
  creditSettlementDay?: number | null
}

/** What a save may change of a client. What the back end has not told is absent, and stays as it is. */
export interface ClientVO extends Partial<CreditPeriodRule> {
  /** Absent from a new client. */
  id?: number
  clientName: string
  contacts?: string
  cellphone?: PhoneNumber
  phone?: PhoneNumber
  email?: string
  birthday?: number | ''
  /** 1 male, 2 female. */
  gender?: number
  clientItem?: number | null
  /** The salesperson she belongs to. */
  userId?: number | null
  storeId?: number | ''
  /** 1 active, any other value stopped. */
  status?: number
  /** The percentage that she pays. */
  discount?: number
  showOrder?: number
  /** Without one of her own, the company's limit holds. */
  clientDebtLimit?: number | null
  provinceId?: number | ''
  cityId?: number | ''
  countyId?: number | ''
  address?: string
  /** The area's names, followed by `address`. */
  addressDetail?: string
  remark?: string
  headImg?: string
  /** Stored with her first save; later changes have a request of their own. */
  clientTagRelationVOList?: TagRelation[]
}

export interface Client extends ClientVO {
  id: number
  clientItemName?: string
  score?: number
  /** The percentage that her points let her pay. */
  clientPointDiscount: number
  /** Not 0 when one of her orders is past its settlement date. */
  clientOverdueStatus?: number
  /** Above 0 she owes, below 0 she has money in hand. */
  balance: number
  initDebtAmount?: number
  initDebtTime?: number
  initDebtRemark?: string
  /** Her tags, where the record tells them so. `getHeldTags` knows them in any case. */
  clientTagIds?: number[]
  /** The micro-shop member who buys as this client. */
  memberId?: number
  creditPeriodInfo?: { dedicatedRuleExists?: boolean; dedicatedRuleMode?: number }
}

/** As a save gives her back. Its reply may leave out the id of a new one. */
export type SavedClient = Omit<Client, 'id'> & { id?: number }

/** A client as she arrives: an empty limit is a text. */
export type ClientReply = Sent<Omit<Client, 'clientDebtLimit'>> & {
  clientDebtLimit?: number | '' | null
  /** The user may not see her numbers: they arrive masked. */
  phoneDesensitizeFlag?: boolean | null
}

type RowFacts = 'id' | 'clientName' | 'cellphone' | 'phone' | 'headImg'

/** Her category and her tags come as ids; `useClientNames` knows what they are called. */
export interface ClientListRow extends Pick<
  Client,
  RowFacts | 'clientItem' | 'status' | 'balance'
> {
  clientId: number
  clientTagIds?: number[]
  serialCardNumber: string
  /** 0 when she may not visit the micro-shop and the goods album. */
  viewShopState?: number
  memberId?: number
  /** Absent until she has bought something. */
  lastBusinessTime?: number
}

export type ClientRowReply = Sent<Omit<ClientListRow, 'lastBusinessTime'>> &
  Pick<ClientReply, 'phoneDesensitizeFlag'> & {
    lastBusinessTime?: number | string | null
  }

/** Only a row of the full list tells her category and her balance. */
export interface ClientOption extends ClientChoice {
  clientTagIds?: number[] | null
  clientItem?: number | null
  balance?: number
}

/** The keyword is sent in each of the four fields that it is matched against. */
export interface ClientListQuery {
  page: number
  pageSize?: number
  clientName?: string
  cellphone?: string
  clientNamePy?: string
  serialCardNumber?: string
  clientItem?: number
  /** Words of the address. */
  area?: string
  /** She holds at least one of them. */
  clientTagIds?: number[]
  /** 0 asks for clients without a salesperson. */
  userId?: number
  storeId?: number
  /** 1 active, 2 stopped. */
  status?: number
  /** 1 may visit the micro-shop, 2 may not. */
  viewShopState?: number
  /** 1 is a member of the micro-shop, 2 is not. */
  isShopMember?: number
  /** 1 was added by the shop, 2 came by the micro-shop. */
  registerSource?: number
  /** 1 is linked to a fan of the official account, 2 is not. */
  isComponentUser?: number
  /** 1 owes, 2 has money in hand, 3 neither. */
  showDebtType?: number
  createTimeBegin?: number
  createTimeEnd?: number
  sidx?: 'showOrder' | 'clientName' | 'balance' | 'lastBusinessTime' | 'createTime' | 'score'
  sord?: 'asc' | 'desc'
}

export interface NewVisit {
  clientId: number
  content: string
  imgIds: number[]
  /** 1 at her place, 2 from afar. */
  visitType: number
  /** Where the user stood, if she had it recorded. */
  longitude?: number
  latitude?: number
  address?: string
}

export interface ClientVisit extends Omit<NewVisit, 'clientId' | 'imgIds'> {
  visitUserName: string
  visitTime: number
  imgList: { url: string }[]
}

export type VisitReply = Sent<ClientVisit>

/** How text messages address a client. */
export interface SmsTarget {
  id?: number
  smCall?: string
  birthday?: number | ''
}

export interface PointLevel {
  minPoint: number
  /** The percentage paid from that many points on. */
  discount: number
  /** The category into which a recalculation moves those who have reached the level. */
  clientItem?: number | null
}

/** What a points rule says of the discount of its clients. */
export interface PointDiscountTerms {
  /** Their points decide it, by `clientItemPoints`. */
  discountState?: number
  /** With both of these on, all of them get `defaultDiscount`. */
  defaultDiscountState?: number
  uniformDiscountState?: number
  defaultDiscount?: number
}

export interface ClientPointRule extends PointDiscountTerms {
  id: number
  /** The client categories that it covers. */
  clientItemPointRules: { clientItem: number }[]
  /** Every whole `consumeAmount` of an order earns `pointIncome` points. */
  consumeAmount?: number
  pointIncome?: number
  /** When on, `point` points pay `amount`. */
  cashState?: number
  point?: number
  amount?: number
  /** The highest level first. */
  clientItemPoints?: PointLevel[]
}

export interface CategoryPointRule {
  pointRule?: PointDiscountTerms
  clientItemPoints?: PointLevel[]
}

/** A goods category with those below it. The row of goods without one has the id -1. */
export interface PointCategory {
  id?: number
  name: string
  spuCount?: number
  /** How many of its goods earn points under the rule. */
  spuClientPointGoodsNum?: number
}

export interface PointGoods {
  goodId?: number
  name: string
  goodsSn?: string
  imgUrl?: string
  tradePrice?: number
  /** 1 when it earns points under the rule. */
  clientPointState?: number
}

export interface ClientBalance {
  /** Above 0 she owes, below 0 she has money in hand. */
  banlance: number
  score: number
}

/** The member of a client crowd for whom a screen was opened, to send her something. */
export interface PromotedClient {
  clientId: number
}

export interface SmsClient {
  id: number
  clientName: string
  cellphone: PhoneNumber
}
