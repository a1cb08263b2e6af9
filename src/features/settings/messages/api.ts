/*
 * Fetches the message types, the latest messages and the pages of one type, and marks messages as
 * read. The requests go through `post`, which puts the cloud server's address before the path. The
 * reading calls pass their reply through `unlessRefused` before mapping it, so the defaults for
 * missing fields apply only to replies that got through. `textOf` gives list rows and messages
 * their plain text in the same way.
 */
import {
  accepted,
  diraServices,
  pageOf,
  unlessRefused,
  type CloudResult,
  type Envelope,
  type RowsPage,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { ServerConfig } from '@/foundation/core/serverConfig'
import type { LastMessageRow, Message, MessageType, MessageTypeRow } from './types'

/**
 * Errors are ignored by default, which suits the reading calls. `markRead` passes false to turn
 * that off.
 */
const post = <Reply>(path: string, body?: object, ignoreError = true) =>
  diraServices.fullPathHttpPost<Reply>(ServerConfig.cloudServer + path, body, { ignoreError })

/** A parsed document runs no script and loads no picture. */
const textOf = ({ contentText, content }: Sent<Pick<Message, 'contentText' | 'content'>>) =>
  contentText || new DOMParser().parseFromString(content ?? '', 'text/html').body.textContent || ''

export async function getMessageTypes(): Promise<MessageType[]> {
  type Reply = Envelope<MessageTypeRow[]>
  const reply = await post<Reply>('/push/zel/messageMap/getMessageTypeList.ac', {})
  return (unlessRefused(reply).object ?? []).map((row) => ({
    msgTypeId: row.msgTypeId ?? undefined,
    msgTypeName: row.msgTypeName ?? '',
    unread: row.unreadMsgCount ?? 0,
  }))
}

/**
 * The rows come under `resultObject` and count in `unReadMessageCount`, where `getMessageTypes`
 * has `object` and `unreadMsgCount`, so the two mappings cannot be merged as they stand.
 */
export async function getLatestMessages(): Promise<MessageType[]> {
  type Reply = CloudResult<LastMessageRow[]>
  const reply = await post<Reply>('/push/zel/message/getLastMessageList.ac')
  return (unlessRefused(reply).resultObject ?? []).map((row) => ({
    msgTypeId: row.msgTypeId ?? undefined,
    msgTypeName: row.msgTypeName ?? '',
    unread: row.unReadMessageCount ?? 0,
    latest: { text: textOf(row), time: row.createTime ?? undefined },
  }))
}

/**
 * Each message keeps its own fields and gains `text`, which stands after the spread so that the
 * computed value wins.
 */
export async function getMessages(msgTypeId: number, page: number) {
  const path = '/push/zel/message/getMessageList.ac'
  const reply = await post<RowsPage<Message>>(path, { msgTypeId, page })
  return pageOf(unlessRefused(reply), (sent) => ({
    ...filled<Message>({}, sent),
    text: textOf(sent),
  }))
}

/** One message, or all of a type. */
export async function markRead(which: { id: number } | { msgTypeId: number }): Promise<void> {
  accepted(await post<Envelope>('/push/zel/message/markRead.ac', which, false))
}
