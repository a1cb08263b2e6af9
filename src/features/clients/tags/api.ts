/*
 * Reads and changes client tags at the back end. Every request goes through `post`, which settles
 * the message of a reply before `accepted` judges it, and both readers of tags share `readTags`.
 * Calls that alter what clients hold are wrapped in `changingClients`, and those that create or
 * rename a tag carry a save ticket.
 */
import {
  accepted,
  diraServices,
  type Envelope,
  pageOf,
  type RowsPage,
  type SaveTicket,
} from '@/foundation/core/http'
import { withIds } from '@/foundation/core/http/identified'
import { filled } from '@/foundation/core/http/sent'
import { changingClients } from '../staleMarks'
import type { ClientTag, CountedTag } from '../types'

const PAGE_SIZE = 18

async function post<Payload = unknown>(path: string, body: object, ticket?: SaveTicket) {
  const reply = await diraServices.post<Envelope<Payload>>(path, body, { ticket })
  // These actions give the reason of a refusal in `object`.
  const reason = typeof reply.object === 'string' && reply.object
  // Text in `object` takes the place of `content`; an empty text falls back to it. Any other
  // `object` stays in the reply as the payload.
  return accepted({ ...reply, content: reason || reply.content })
}

const readTags = async (path: string, search: object) =>
  pageOf(await post<RowsPage<CountedTag>>(path, search), (tag) =>
    filled<CountedTag>({ name: '' }, tag),
  )

/** Those that can be chosen. Without a page size, the back end chooses one. */
export async function getAllTags(pageSize?: number, page = 1): Promise<ClientTag[]> {
  // A null name asks for tags of any name, and no count of clients is requested.
  const search = { page, pageSize, name: null, selectClientCount: false }
  const path = '/admin/inner/client/selectClientTagInfoList.ac'
  const { rows, total } = await readTags(path, search)
  const tags = withIds(rows)
  // `total` counts pages, not tags: with a total of 3, pages 1 to 3 are fetched one after another
  // and joined in order. The page size is passed on, as a different one would shift the page
  // borders.
  return page < total ? [...tags, ...(await getAllTags(pageSize, page + 1))] : tags
}

export const getTagsToChoose = () => getAllTags(PAGE_SIZE)

/**
 * An empty search text goes out as null, the value `getAllTags` uses for no filter.
 */
export const getClientTagInfoList = (page: number, name: string) =>
  readTags('/admin/inner/client/tag/getClientTagInfoList.ac', {
    page,
    pageSize: PAGE_SIZE,
    name: name || null,
    selectClientCount: true,
  })

export const clientTagNameIsUnique = (tag: Partial<ClientTag>) =>
  post<boolean>('/admin/inner/client/tag/clientTagNameIsUnique.ac', tag)

export const clientTagSave = (name: string, ticket: SaveTicket) =>
  post<unknown>('/admin/inner/client/tag/clientTagSave.ac', { name }, ticket)

/**
 * A client's record repeats the names of her tags, so a rename touches clients as well.
 * `clientTagSave` needs no such wrapping, as nobody holds a new tag yet.
 */
export const clientTagUpdate = (tag: ClientTag, ticket: SaveTicket) =>
  changingClients(post<unknown>('/admin/inner/client/tag/clientTagUpdate.ac', tag, ticket))

export const clientTagDelete = (id: number) =>
  changingClients(post<unknown>('/admin/inner/client/tag/clientTagDelete.ac', { id }))

/** The tags replace all that she holds. */
export function updateClientTagRelation(clientId: number, tags: readonly ClientTag[]) {
  // The relation names the tag by `tagId`, the key `getHeldTags` reads back. An empty `tags` sends
  // an empty list, which leaves her with none.
  const clientTagRelationVOList = tags.map((tag) => ({ ...tag, tagId: tag.id }))
  const body = { clientId, clientTagRelationVOList }
  return changingClients(post<unknown>('/admin/inner/client/tag/updateClientTagRelation.ac', body))
}
