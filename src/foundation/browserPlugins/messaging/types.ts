/** No part of the cloud: where a browser finds what stands in for the push and chat services. */
export const FEED_PATH = '/deviceFeed'

export interface Conversation {
  conversationID: string
  userID: string
  showName: string
  unreadCount: number
  /** The last message, as JSON text. */
  latestMsg: string
  latestMsgSendTime: number
}

/** As the chat service hands a message on. */
export interface ChatFeedMessage {
  clientMsgID: string
  sendID: string
  content: string
  contentType: number
  createTime: number
  pictureElem?: object
  status: number
}
