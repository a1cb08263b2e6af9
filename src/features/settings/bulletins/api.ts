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
import type { Bulletin, BulletinPicture, HistoryPicture, SavedBulletin } from './types'

const post = <Reply>(path: string, body?: object, options?: RequestOptions) =>
  diraServices.fullPathHttpPost<Reply>(`${ServerConfig.cloudServer}/push/zel${path}`, body, options)

async function getPage<Row>(path: string, page: number) {
  return pageOf(unlessRefused(await post<RowsPage<Row>>(path, { page }, { ignoreError: true })))
}

export const getBulletins = (page: number) =>
  getPage<SavedBulletin>('/bulletinInner/bulletinInnerListJSON.ac', page)

export const getPictureHistory = (page: number) =>
  getPage<HistoryPicture>('/uploadImg/hisImagineListJSON.ac', page)

/** Without `bulletin` it has been deleted. */
export async function getBulletin(id: number) {
  type Reply = Envelope<{ bulletin?: Bulletin | null; images?: BulletinPicture[] | null } | null>
  const reply = await post<Reply>('/bulletinInner/bulletinInnerGet.ac', undefined, {
    params: { id },
  })
  const sent = unlessRefused(reply).object
  return { bulletin: sent?.bulletin ?? undefined, images: sent?.images ?? [] }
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
  const body = { ...bulletin, content: bulletin.content || undefined, imgIds }
  return post<Envelope<Bulletin | null>>(SAVE_PATHS[way], body, { ticket })
}

export async function deleteBulletin(id: number, ticket: SaveTicket): Promise<void> {
  const path = '/bulletinInner/bulletinInnerDelete.ac'
  const reply = await post<Envelope | null>(path, undefined, { params: { id }, ticket })
  if (reply?.statusCode != null) accepted(reply)
}

/** Gives the id of the new relation. */
export async function relatePicture(bulletinId: number, imgId: number): Promise<number> {
  const reply = await post<{ resultObject?: { id: number } | null }>(
    '/bulletinInner/relateAlbum.ac',
    undefined,
    { params: { bulletinId, imgId } },
  )
  if (!reply.resultObject) throw new RequestError('refused', { body: reply })
  return reply.resultObject.id
}

export async function unrelatePicture(albumId: number): Promise<void> {
  const path = '/bulletinInner/deleteImgRelate.ac'
  const reply = await post<{ status?: number }>(path, undefined, { params: { albumId } })
  if (reply.status !== 1) throw new RequestError('refused', { body: reply })
}

/** Answers false for a picture that is in use. */
export async function deleteHistoryPicture(imgId: number): Promise<boolean> {
  const reply = await post<Envelope>('/uploadImg/delHisImagine.ac', undefined, {
    params: { imgId },
  })
  return reply.statusCode === 1
}
