import type { AreaFields } from '@/foundation/core/places/areaFields'

export interface CardPicture {
  /** Absent until the card has been saved with it. */
  id?: number
  imgUrl: string
}

/** A user's own business card. Members that we do not know go back with each save. */
export interface UserCard extends AreaFields {
  id?: number
  cid?: number
  userId: number
  companyName: string
  companyLogo: string
  userName: string
  cellphone: string
  /** The fixed line. */
  telephone?: string
  /** A further number. */
  communicateNo?: string
  address: string
  profile: string
  subsidiaryList: CardPicture[]
}

/** What a first card is filled from. */
export interface UserInfo {
  userVO: { id: number; realName: string; cellphone: string }
  companyVO: { comName: string; logo: string; address: string; phone: string }
}

/** The company's own mini program, or the maker's public one. */
export type MiniProgramKind = 'deposit' | 'common'
