import type { Jump } from '../links/targetRules'

/** The places at which the maker shows its offers, with their numbers on the wire. */
export const SLOTS = {
  mainBanner: 1,
  saleReportBanner: 2,
  floatBtn: 3,
  sysPop: 4,
  advertisingPage: 5,
  saleBillBanner: 6,
  myMiniProBanner: 7,
  clientManageBanner: 8,
  payRunningBanner: 9,
  mainPageBanner: 10,
  minePageBanner: 11,
  buyPageBanner: 12,
  messageNotice: 18,
  activityMessage: 19,
} as const

export type SlotName = keyof typeof SLOTS

export interface PopupButton extends Jump {
  name?: string | null
}

/** An item of a slot, as the cloud sends it. Its pictures' addresses lack the scheme. */
export interface SentActivitySite extends Jump {
  id?: number | null
  optActivityPlanId?: number | null
  name?: string | null
  phoneUrl?: string | null
  padUrl?: string | null
  /** 1 keeps a float on the screen after a tap. */
  globalPriority?: number | null
  /** Of an activity message; its time is in milliseconds. */
  bottomTitle?: string | null
  startTime?: number | null
  /** Of a popup: 2 is a text with two buttons, any other a picture. */
  type?: number | string | null
  text?: string | null
  leftButton?: PopupButton | null
  rightButton?: PopupButton | null
}

export interface ActivitySite extends SentActivitySite {
  site: SlotName
  /** The whole address of `phoneUrl`, or the empty text. */
  picture: string
}
