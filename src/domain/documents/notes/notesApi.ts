/*
 * Reads, saves and deletes the notes on an order, and sends colleagues a notice of one. The two
 * writes reword a failed transport through `failInOwnWords`; reading and the notice leave errors
 * as they come.
 */
import { getStaffNames } from '@/domain/company/api'
import {
  accepted,
  diraServices,
  type Envelope,
  RequestError,
  type SaveTicket,
} from '@/foundation/core/http'
import { filled } from '@/foundation/core/http/sent'
import type { Postil } from '../types'

/** Notes on sale orders and on sale returns alike. */
const type = 31

const TRANSPORT_FAILURES = ['noReply', 'badReply', 'failed']

/**
 * Changes the message on the error itself and throws it on, so its class and `kind` stay readable
 * for the caller. Errors of another kind keep their own words.
 */
function failInOwnWords(error: unknown): never {
  if (error instanceof RequestError && TRANSPORT_FAILURES.includes(error.kind)) {
    error.message = '服务器开了个小差！'
  }
  throw error
}

type PostilReply = Omit<Postil, 'handlerName'>

export async function getPostilList(ordersSn: string): Promise<Postil[]> {
  const path = '/admin/inner/postil/getPostilList.ac'
  const [reply, staffNames] = await Promise.all([
    diraServices.post<Envelope<PostilReply[]>>(path, { ordersSn, type }),
    getStaffNames(),
  ])
  // A reply without a list gives an empty one. A note without a known handler gets an empty name,
  // not a missing one.
  return (accepted(reply) ?? []).map((sent) => ({
    ...filled<PostilReply>({ content: '' }, sent),
    handlerName: staffNames.get(sent.handlerId ?? 0) ?? '',
  }))
}

/** Gives the text as it was saved, where the reply has it. */
export async function saveOrUpdatePostil(ordersSn: string, content: string, ticket: SaveTicket) {
  const reply = await diraServices
    .post<Envelope<PostilReply>>(
      '/admin/inner/postil/saveOrUpdatePostil.ac',
      { content, ordersSn, type },
      { ticket, ignoreError: true },
    )
    .catch(failInOwnWords)
  return accepted(reply)?.content
}

export async function deletePostil(id: number): Promise<void> {
  // The `catch` stands inside `accepted`, so what `accepted` itself throws is not reworded.
  accepted(
    await diraServices
      .post<Envelope>('/admin/inner/postil/deletePostil.ac', { id }, { ignoreError: true })
      .catch(failInOwnWords),
  )
}

/** A tap on the notice opens the screen `path` with `param`. */
export async function sendNoBadgePush(
  msgContent: string,
  userIds: readonly number[],
  opens: { path: string; param: string },
): Promise<void> {
  // The ids go out as one string with a comma after each, the last too: 3 and 8 become "3,8,".
  await diraServices.postEncode('/push/sendNoBadgePush.ac', {
    msgContent,
    title: '你有新的留言，点击查看',
    userIds: userIds.map((id) => `${id},`).join(''),
    extra: JSON.stringify(opens),
  })
}
