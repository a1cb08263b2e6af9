import { accepted, diraServices, type Envelope, type SaveTicket } from '@/foundation/core/http'
import type { Postil } from '../types'

/** Notes on sale orders and on sale returns alike. */
const type = 31

export async function getPostilList(ordersSn: string): Promise<Postil[]> {
  const path = '/admin/inner/postil/getPostilList.ac'
  return (
    accepted(await diraServices.post<Envelope<Postil[] | undefined>>(path, { ordersSn, type })) ??
    []
  )
}

export async function saveOrUpdatePostil(ordersSn: string, content: string, ticket: SaveTicket) {
  const path = '/admin/inner/postil/saveOrUpdatePostil.ac'
  accepted(await diraServices.post<Envelope<Postil>>(path, { content, ordersSn, type }, { ticket }))
}

export async function deletePostil(id: number): Promise<void> {
  accepted(await diraServices.post<Envelope>('/admin/inner/postil/deletePostil.ac', { id }))
}

/** A tap on the notice opens the screen `path` with `param`. */
export async function sendNoBadgePush(
  msgContent: string,
  userIds: readonly number[],
  opens: { path: string; param: string },
): Promise<void> {
  await diraServices.postEncode('/push/sendNoBadgePush.ac', {
    msgContent,
    title: '你有新的留言，点击查看',
    userIds: userIds.map((id) => `${id},`).join(''),
    extra: JSON.stringify(opens),
  })
}
