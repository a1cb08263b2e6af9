/** The shop's one member card. */
export interface MemberCard {
  shopName: string
  cardName: string
  useTip: string
  /** 1 while clients can take the card. */
  status?: number
  /** The picture on its face: one of the ready-made faces, or an uploaded one. */
  cardPic: string
  /** The logo's address, without a scheme. */
  shopLog: string
  /** Set once the card has been issued in WeChat too. */
  wxMemberCardId: string
  /** 1 while the card in WeChat is switched on. */
  wxMemberCardStatus: number
  optimisticLockVersion: number
}

/** From so many points on, a member pays this percentage of the price. */
export interface MemberLevel {
  memberName: string
  minPoint: number
  discount: number
}

export interface MemberCardInfo {
  /** Absent until the shop has saved one. */
  card?: MemberCard
  levels: MemberLevel[]
  phone: string
}

/** The client who holds a card number. */
export interface CardHolder {
  clientName: string
  nowUseClientId?: number
}
