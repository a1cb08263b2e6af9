/*
 * Gives the client detail her attached pictures and the figures on how she views the shop's album.
 * The pictures are read out of her full record, and both changes to them go through
 * `changingClients`, as her record is altered by them. The view figures come from a separate
 * report and change nothing.
 */
import { accepted, diraServices, type Envelope, unlessRefused } from '@/foundation/core/http'
import { filled } from '@/foundation/core/http/sent'
import type { StoredPictures } from '@/foundation/services/attachments/types'
import { getClientInfo } from '../api'
import { changingClients } from '../staleMarks'

async function post(path: string, body: object): Promise<void> {
  accepted(await changingClients(diraServices.post<Envelope>(path, body)))
}

/** The pictures that are attached to a client's record. */
export const clientAlbum = (clientId: number): StoredPictures => ({
  list: async () => (await getClientInfo(clientId)).imgList,
  attach: (imgIds) => post('/admin/inner/client/album/saveClientAlbum.ac', { clientId, imgIds }),
  // Expects the id under which the list returned the picture, not one of the `imgIds` given to
  // `attach`.
  remove: (clientAlbumId) =>
    post('/admin/inner/client/album/deleteClientAlbum.ac', { clientId, clientAlbumId }),
})

interface AlbumViews {
  postViewCount?: number
  viewPostCount?: number
}

/** How often she has looked at the shop's album, and at how many posts. */
export async function getAlbumViews(search: {
  beginTime: number
  endTime: number
  clientId: number
  clientName: string
}): Promise<AlbumViews> {
  const reply = await diraServices.post<{ rows: AlbumViews[] }>(
    '/admin/inner/shoppost/getShopPostViewInfo.ac',
    { ...search, searchType: 2 },
    { params: { page: 0 }, ignoreError: true },
  )
  // Only the first row is read, as the search names a single client.
  const views = unlessRefused(reply).rows?.[0]
  // No row means that she has viewed nothing, so both counts are 0. In a row that is there, a
  // count not sent stays absent.
  return views ? filled<AlbumViews>({}, views) : { postViewCount: 0, viewPostCount: 0 }
}
