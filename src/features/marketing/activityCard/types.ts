/** What there is to know of an order's client once she has bought. */
export interface AssistantInfo {
  isReceiveMemberCard?: boolean
  lastBusinessTime?: number
  /** The user's own QR code, with which a client adds her in WeChat. */
  contactImg: string
  clientName: string
  /** Above 0 she owes, below 0 she has money in hand. */
  balance?: number
  score?: number
  couponCount?: number
}
