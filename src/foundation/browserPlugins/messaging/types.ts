/** No part of the cloud: where a browser finds what stands in for the push and chat services. */
export const FEED_PATH = '/deviceFeed'

export interface Conversation {
  conversationID: string
  showName: string
  unreadCount: number
  /** The last message, as JSON text. */
  latestMsg: string
}
