import type { Database } from '../frame/database'

export type MediaType = 'image' | 'video'

const FIRST_ID = { image: 1_000_000, video: 2_000_000 }

/** A media item has an id of its own, which is never that of its picture or video. */
export const mediaIdOf = (type: MediaType, sourceId: number) => FIRST_ID[type] + sourceId

export const ALBUM_MODULE = 'goodsAlbum'
/** Pictures that were uploaded for the micro-shop's goods are in the library too. */
const SHOP_MODULE = 'commodityAlbumRemote'

export const mediaSchema = `
  CREATE VIEW media AS
  SELECT ${FIRST_ID.image} + id AS id, 'image' AS type, url, id AS sourceId, createTime, name
  FROM pictures WHERE module IN ('${ALBUM_MODULE}', '${SHOP_MODULE}')
  UNION ALL
  SELECT ${FIRST_ID.video} + id, 'video', url, id, createTime, name FROM videos WHERE listed;`

export const findMedia = (db: Database, mediaId: number) =>
  db.get<{ type: MediaType; sourceId: number }>(
    'SELECT type, sourceId FROM media WHERE id = ?',
    mediaId,
  )
