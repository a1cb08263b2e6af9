/*
 * Keeps a client's photo album as links between the client and stored pictures. One endpoint adds
 * pictures, the other takes one out, and `albumOf` reads the links oldest id first.
 */
import { readClient } from '../books/clients'
import { findPicture } from '../files/pictures'
import { endpoint } from '../frame/area'
import type { Database } from '../frame/database'
import { ok, refuse } from '../frame/replies'

export const albumOf = (db: Database, clientId: number | undefined) =>
  db.all<{ clientAlbumId: number; imgUrl: string }>(
    `SELECT clientAlbumId, url AS imgUrl FROM clientAlbum JOIN pictures ON id = imgId
     WHERE clientId = ? ORDER BY clientAlbumId`,
    clientId,
  )

export const albumEndpoints = [
  endpoint('/admin/inner/client/album/saveClientAlbum.ac', 'clientEdit', ({ db, input }) => {
    const client = readClient(db, input.requiredNumber('clientId'))
    for (const imgId of input.list('imgIds')) {
      const picture = findPicture(db, Number(imgId)) ?? refuse('图片不存在或已被删除')
      // A link that breaks a unique constraint of the table is skipped without an error, so it
      // does not stop the pictures after it.
      const sql = 'INSERT OR IGNORE INTO clientAlbum (clientId, imgId) VALUES (?, ?)'
      db.run(sql, client.id, picture.id)
    }
    return ok()
  }),

  endpoint('/admin/inner/client/album/deleteClientAlbum.ac', 'clientEdit', ({ db, input }) => {
    const sql = 'DELETE FROM clientAlbum WHERE clientId = ? AND clientAlbumId = ?'
    // Both ids must match, so an entry of another client's album stays. Nothing matched still
    // answers ok.
    db.run(sql, input.requiredNumber('clientId'), input.requiredNumber('clientAlbumId'))
    return ok()
  }),
]
