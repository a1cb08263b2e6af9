/** 1 tells the staff of what happens in the business, 2 tells of clients those who look after them. */
export type NoticeModel = 1 | 2

/** Who hears of it: chosen roles, chosen staff, or each client's own salesperson. */
export const NoticeRange = { roles: 1, staff: 2, ownSaler: 3 } as const

export interface WorkNotice {
  noticeId?: number
  noticeType: number
  noticeSwitch: number
  noticeChannelTypes: number[]
  /** Nothing while it has not been chosen. */
  noticeRange: number | null
  /** Of the roles or the staff, by the range. */
  roleOrUserIds: number[]
}

export interface StaffNotice extends WorkNotice {
  voiceSwitch: number
}

/** Where nothing is chosen, it holds for all categories, salespersons or sources. */
export interface ClientNotice extends WorkNotice {
  clientItemIds: number[]
  sellerIds: number[]
  /** Where the client came from: 1 the shop added her, 2 the micro-shop. */
  registerSources: number[]
  dayThreshold: number | null
}

export type AnyNotice = StaffNotice & ClientNotice

export interface ListedNotice {
  noticeType?: number | null
  noticeSwitch?: number | null
}
