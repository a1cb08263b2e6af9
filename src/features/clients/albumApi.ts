/*
 * Reads and changes the pictures kept with a client, as one object bound to her id. Listing goes
 * through her whole record and so throws when she is gone, while attaching and removing post
 * directly and throw unless accepted.
 */
import { accepted, diraServices, type Envelope } from '@/foundation/core/http'
import type { StoredPictures } from '@/foundation/services/attachments/types'
import { getClientInfo } from './api'
import { changingClients } from './staleMarks'

async function post(path: string, body: object): Promise<void> {
  accepted(await changingClients(diraServices.post<Envelope>(path, body)))
}

/** The pictures that are attached to a client's record. */
export const clientAlbum = (clientId: number): StoredPictures => ({
  list: async () => (await getClientInfo(clientId)).imgList,
  attach: (imgIds) => post('/admin/inner/client/album/saveClientAlbum.ac', { clientId, imgIds }),
  // Takes the `imgId` of a listed picture, which `getClientInfo` fills from `clientAlbumId`.
  remove: (clientAlbumId) =>
    post('/admin/inner/client/album/deleteClientAlbum.ac', { clientId, clientAlbumId }),
})
