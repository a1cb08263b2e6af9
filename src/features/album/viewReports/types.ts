import type { TimePeriod } from '@/features/reports/timePeriods'

/** What one of the four reports hands to the next, and whoever opens one to it. */
export interface ViewSearch {
  beginTime?: number
  endTime?: number
  /** Names the days where none are given. */
  timePeriod?: TimePeriod | 'all' | ''
  clientId?: number
  clientName?: string
  shopPostId?: number
  shopPostContent?: string
}

/** The `searchType` of the request. 2 and 3 also serve the figures of one client or one post. */
export const VIEW_SIDE = { time: 1, client: 2, post: 3, detail: 4 } as const

export type ViewSide = keyof typeof VIEW_SIDE

/** The views of a day, a client or a post, or one view by itself. */
export interface ViewRow {
  /** The start of that day, or the moment of that view. */
  viewTime?: number | string
  /** 0 or nothing where nobody known has looked. */
  clientId?: number
  clientName?: string
  shopPostId?: number
  content?: string
  /** The post's first picture. */
  imgUrl?: string
  postViewCount?: number
  viewPostCount?: number
  viewClientCount?: number
}
