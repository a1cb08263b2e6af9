import type { PromotedClient } from '@/features/clients/types'
import type { PhoneNumber } from '@/foundation/core/text/phoneNumbers'

/** One condition of a crowd's rules, or of a search among its members. */
export interface Condition {
  field: string
  values: (string | number)[]
}

/** A named set of rules over the company's clients. */
export interface Crowd {
  id: number
  name: string
  remark: string
  /** 1 to 4 for the crowds that home counts, which can be reset. Empty for the user's own. */
  type: number | ''
  /** 1: its rules are the system's, and cannot be changed. */
  defaultCrowdRules?: number
  /** Unknown where the cloud did not tell them. Then a save leaves them as they are. */
  rules?: Condition[]
}

export interface CrowdRow extends Omit<Crowd, 'id' | 'rules'> {
  id?: number
  clientCount?: number
}

export interface CrowdMember extends Partial<PromotedClient> {
  /** Her key within the list. */
  id?: number
  clientName: string
  /** Her category, as a coupon may be for some of them only. */
  clientItem?: number | null
  headImg: string
  cellphone: PhoneNumber
  phone: PhoneNumber
  birthday?: number
  lastBusinessTime?: number
  lastVisitTime?: number
  /** When someone of the company last marked her as read in this crowd. */
  lastReadTime?: number
}

export interface MemberQuery {
  crowdRulesId: number
  filter: Condition[]
  sidx: string
  sord: string
}

/** A member as coupons and text messages to a whole crowd take her. */
export interface BatchMember extends CrowdMember {
  /** Her number receives no text messages. */
  disabled: boolean
  isValidCellPhone: string
}
