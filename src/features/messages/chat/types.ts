/** What a custom message stands for, as the customers' side of the chat names it. */
export const MESSAGETYPE = {
  ORDERDETAIL: 'orderDetail',
  COMMODITYDETAIL: 'commodityDetail',
} as const

export const CONTENT_TYPE = { text: 101, picture: 102, custom: 110 } as const

export const SEND_STATE = { SENDDING: 1, SENT: 2, FAIL: 3 } as const

export interface ChatPicture {
  url?: string
  width?: number
  height?: number
}

/** A goods item that a customer asks about. */
export interface ChatGoods {
  /** The commodity in the micro-shop. */
  goodsId: string
  goodsSn: string
  isShowGoodsSn: boolean
  name: string
  imageUrl: string
  originalPrice: string
  retailPriceFactory: string
  specs: string
}

/** What is inside a custom message: JSON text, with JSON text as its `data`. */
export interface ChatCustomPayload {
  extension: string
  data: string
}

/** A message of the current chat service, as far as the app reads it. */
export interface ServiceMessage {
  clientMsgID?: string
  sendID?: string
  content?: string | null
  contentType?: number
  createTime?: number
  /** By the names of its sizes. */
  pictureElem?: Record<string, ChatPicture | null>
  status?: number
}

/** A message of the older chat service. Its times count in seconds. */
export interface FormerMessage {
  type?: string
  payload?: {
    text?: string | null
    extension?: string
    data?: string
    /** The first is for the conversation, the third for the picture alone. */
    imageInfoArray?: { imageUrl?: string; width?: number; height?: number }[]
  } | null
  time?: number
  conversationID?: string
  flow?: string
}

/** What a message shows. */
export type ChatContent =
  | { kind: 'text'; text: string }
  | { kind: 'picture'; bubble: ChatPicture; enlarged: ChatPicture }
  | { kind: 'goods'; goods: ChatGoods }
  | { kind: 'order'; orderSn: string }

export interface ChatMessage {
  clientMsgID: string
  /** "in" when the customer has written it. */
  flow: 'in' | 'out'
  /** Milliseconds. */
  createTime: number
  /** Nothing for what cannot be read. */
  content?: ChatContent
  /** Above the message, where some time has passed since the one before. */
  chartTime?: string
  sendState?: number
}

export interface Conversation {
  /** The customer in the current service; empty in the older one. */
  userID: string
  conversationID: string
  nick: string
  /** The last message. */
  content?: ChatContent
  chartTime: string
  unreadCount: number
}
