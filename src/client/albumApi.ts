/*
 * Reads and changes the pictures on a client's record. Both changes go through one helper, which
 * passes the request through `changingClients` before `accepted` judges the reply.
 */
import { accepted, diraServices, type Envelope } from '@/core/http'
import type { StoredPictures } from '@/sale/types'
import { getClientInfo } from './api'
import { changingClients } from './staleMarks'

async function post(action: string, body: object): Promise<void> {
  const request = diraServices.post<Envelope>(`/admin/inner/client/album/${action}.ac`, body)
  accepted(await changingClients(request))
}

/** The pictures that are attached to a client's record. */
export const clientAlbum = (clientId: number): StoredPictures => ({
  // The pictures come out of the full client info.
  list: async () => (await getClientInfo(clientId)).imgList,
  attach: (imgIds) => post('saveClientAlbum', { clientId, imgIds }),
  remove: (clientAlbumId) => post('deleteClientAlbum', { clientId, clientAlbumId }),
})
