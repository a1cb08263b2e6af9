/*
 * Reads, saves, publishes and deletes bulletins on the back end, and relates pictures to them.
 * Replies come in several shapes, so each function decides for itself what counts as a refusal. A
 * save hands its reply back unjudged, and the caller has to look at the status.
 */
import {
  accepted,
  diraServices,
  pageOf,
  RequestError,
  unlessRefused,
  type Envelope,
  type RequestOptions,
  type RowsPage,
  type SaveTicket,
} from '@/foundation/core/http'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { filled } from '@/foundation/core/http/sent'
import type { Bulletin, BulletinPicture, HistoryPicture } from './types'

/**
 * The server address is read at each call, not once when the module loads.
 */
const post = <Reply>(path: string, body?: object, options?: RequestOptions) =>
  diraServices.fullPathHttpPost<Reply>(`${ServerConfig.cloudServer}/push/zel${path}`, body, options)

const QUIET = { ignoreError: true }

export async function getBulletins(page: number) {
  const path = '/bulletinInner/bulletinInnerListJSON.ac'
  const reply = await post<RowsPage<Bulletin>>(path, { page }, QUIET)
  // A row that comes without a name gets an empty one, so that `name` can be used as a string.
  return pageOf(unlessRefused(reply), (sent) => filled<Bulletin>({ name: '' }, sent))
}

export async function getPictureHistory(page: number) {
  const reply = await post<RowsPage<HistoryPicture>>(
    '/uploadImg/hisImagineListJSON.ac',
    { page },
    QUIET,
  )
  return pageOf(unlessRefused(reply), (sent) => filled<HistoryPicture>({ url: '' }, sent))
}

/** Without `bulletin` it has been deleted. */
export async function getBulletin(id: number) {
  type Reply = Envelope<{ bulletin: Bulletin; images: BulletinPicture[] }>
  const reply = await post<Reply>('/bulletinInner/bulletinInnerGet.ac', undefined, {
    params: { id },
  })
  // A reply without an object leaves both undefined. Missing `images` stay undefined, which a save
  // tells apart from an empty list, and a picture without an `imgId` is dropped, as it could not
  // be related or removed.
  const { bulletin, images } = unlessRefused(reply).object ?? {}
  return {
    bulletin: bulletin ? filled<Bulletin>({ id, name: '' }, bulletin) : undefined,
    images: images?.flatMap(({ imgId, ...sent }) =>
      imgId ? filled<BulletinPicture>({ imgId, url: '' }, sent) : [],
    ),
  }
}

const SAVE_PATHS = {
  save: '/bulletinInner/bulletinInnerSaveOrUpdate.ac',
  publish: '/bulletinInner/publishBulletin.ac',
}

export type SaveWay = keyof typeof SAVE_PATHS

export function sendBulletin(
  way: SaveWay,
  bulletin: Bulletin,
  imgIds: number[],
  ticket: SaveTicket,
) {
  // Empty content goes as undefined, not as an empty string. `imgIds` is the whole list of
  // pictures, not just the new ones.
  const body = { ...bulletin, content: bulletin.content || undefined, imgIds }
  return post<Envelope<Bulletin>>(SAVE_PATHS[way], body, { ticket })
}

export async function deleteBulletin(id: number, ticket: SaveTicket): Promise<void> {
  const path = '/bulletinInner/bulletinInnerDelete.ac'
  const reply = await post<Envelope>(path, undefined, { params: { id }, ticket })
  // Here a reply without any status passes as done; one that has a status must be an accepted one.
  if (reply.statusCode != null) accepted(reply)
}

/** Gives the id of the new relation. */
export async function relatePicture(bulletinId: number, imgId: number) {
  const reply = await post<{ resultObject: { id: number } }>(
    '/bulletinInner/relateAlbum.ac',
    undefined,
    { params: { bulletinId, imgId } },
  )
  // Without a `resultObject` nothing was related. With one that names no id, the answer is
  // undefined, and the picture then counts as not yet related.
  if (!reply.resultObject) throw new RequestError('refused', { body: reply })
  return reply.resultObject.id ?? undefined
}

export async function unrelatePicture(albumId: number): Promise<void> {
  const path = '/bulletinInner/deleteImgRelate.ac'
  const reply = await post<{ status?: number }>(path, undefined, { params: { albumId } })
  // This reply carries `status` in place of `statusCode`, and only 1 means that the relation is
  // gone.
  if (reply.status !== 1) throw new RequestError('refused', { body: reply })
}

/** Answers false for a picture that is in use. */
export async function deleteHistoryPicture(imgId: number): Promise<boolean> {
  const reply = await post<Envelope>('/uploadImg/delHisImagine.ac', undefined, {
    params: { imgId },
  })
  return reply.statusCode === 1
}
