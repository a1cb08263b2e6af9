import { randomUUID } from 'node:crypto'
import type { LibraryPicture } from '@/foundation/services/pictures/types'
import type { Database } from '../frame/database'
import { mediaIdOf } from './media'
import { SVG, toPng } from './raster'
import { withWatermark } from './watermark'

/**
 * A picture's address names no host, because the stand-in answers on another port at every start
 * and serves the app from the same place.
 */
export const STORE_PATH = '/img/store'

export const picturesSchema = `
  CREATE TABLE pictures (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    name TEXT NOT NULL,
    module TEXT NOT NULL,
    url TEXT NOT NULL UNIQUE,
    type TEXT NOT NULL,
    createTime INTEGER NOT NULL,
    bytes BLOB NOT NULL
  );`

interface NewPicture {
  name: string
  /** What it was uploaded for, such as "goodsAlbum". */
  module: string
  /** Its media type. */
  type: string
  bytes: Uint8Array
}

/** Pictures are served without a session, so their names cannot be guessed. */
export const newStoreName = (module: string) => `${module}/${randomUUID()}`

/** Puts a picture into the company's library. */
export function addPicture(
  db: Database,
  { name, module, type, bytes }: NewPicture,
  storeName = newStoreName(module),
): LibraryPicture {
  const url = `${STORE_PATH}/${storeName}`
  const id = db.insert('pictures', { name, module, url, type, bytes, createTime: Date.now() })
  return { id, mediaId: mediaIdOf('image', id), url }
}

export function findPicture(db: Database, id: number): LibraryPicture | undefined {
  const picture = db.get<LibraryPicture>('SELECT id, name, url FROM pictures WHERE id = ?', id)
  return picture && { ...picture, mediaId: mediaIdOf('image', picture.id) }
}

const THUMBNAIL = { style: 'goodalbum', width: 168 }

/**
 * Any style ending is understood, but a photo always comes in the size that was stored. A drawing
 * comes to lists as a small PNG: a browser builds a whole document for every SVG that it shows.
 */
export async function servePicture(
  databases: Database[],
  path: string,
  operation = '',
): Promise<Response> {
  const [url, style] = path.split(/(?:@|%40)(?:!|%21|(?=\d+x\d+-))/)
  const sql = 'SELECT type, bytes FROM pictures WHERE url = ?'
  const [picture] = databases.flatMap((db) =>
    db.all<{ type: string; bytes: ArrayBuffer }>(sql, url),
  )
  if (!picture) return new Response(null, { status: 404 })
  const { type, bytes } = picture
  const marked = withWatermark(Buffer.from(bytes), type, operation)
  const isThumbnail = !marked && type === SVG && style === THUMBNAIL.style
  const body = isThumbnail ? await toPng(Buffer.from(bytes).toString(), THUMBNAIL.width) : bytes
  return new Response(marked ?? body, {
    headers: {
      'Content-Type': marked ? SVG : isThumbnail ? 'image/png' : type,
      'Cache-Control': 'public, max-age=31536000, immutable',
      'Content-Security-Policy': "default-src 'none'; style-src 'unsafe-inline'; img-src data:",
      'X-Content-Type-Options': 'nosniff',
    },
  })
}
