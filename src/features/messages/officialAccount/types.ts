/** 1 answers a new follower, 2 any message, 3 a keyword. */
export type ReplyKind = 1 | 2 | 3

export interface AutoReply {
  id?: number
  type: ReplyKind
  /** The keyword. */
  replayKey?: string
  /** How it is matched: a value of `MATCH_TYPES`. */
  replayMate?: number
  /** The kind of message that is answered. */
  requestType?: string
  replayType?: string
  /** Plain text with "<br/>" for its line breaks, and with links as anchors of a fixed form. */
  replayContent: string
}

export interface ShopPage {
  /** A name or a number, whatever the cloud calls it by. */
  pageType: string | number
  pageName: string
  pagePath: string
}

/** It is published again as it arrived, but for what was changed. */
export interface AccountMenuItem {
  id?: number | null
  name?: string | null
  /** "view" opens `url`, "click" sends `replyContent`, "miniprogram" opens a page of the shop. */
  type?: string | null
  url?: string | null
  replyContent?: string | null
  key?: string | null
  appid?: string | null
  pageType?: ShopPage['pageType'] | null
  children?: AccountMenuItem[] | null
}

export interface FanRow {
  id?: number
  openid: string
  nickname: string
  subscribeTime?: number
  clientId?: number
  clientName: string
}

export interface FanQuery {
  /** One fan, by the client that she is linked to. */
  id?: number | string
  nickname?: string
  /** 1 only those who follow the account now, 0 only those who have left it. */
  subscribe?: number
  /** 1 only those who are linked to a client, 0 only the others. */
  relatedClient?: number
  startTime?: number
  endTime?: number
}
