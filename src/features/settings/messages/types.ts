/**
 * Describes messages and message types, both as rows of the cloud's replies and as the
 * `MessageType` into which the two kinds of type row are mapped.
 */
export interface Message {
  id?: number
  name?: string
  isRead?: number
  contentText?: string | null
  /** HTML, from outside. */
  content?: string | null
  createTime?: number
  msgUrl?: string | null
  publicUserName?: string | null
}

export interface MessageTypeRow {
  msgTypeId: number
  msgTypeName: string
  unreadMsgCount: number
}

export type LastMessageRow = Pick<Message, 'contentText' | 'content' | 'createTime'> & {
  msgTypeId: number
  msgTypeName: string
  unReadMessageCount: number
}

/** A type as both message centres list it. */
export interface MessageType {
  /**
   * The mapping turns a null id into undefined, so a listed type may have none.
   */
  msgTypeId?: number
  msgTypeName: string
  unread: number
  latest?: { text: string; time?: number }
}
