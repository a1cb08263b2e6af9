import { randomUUID } from 'node:crypto'
import type { Database } from '../frame/database'
import { STORE_PATH } from './pictures'

export const VIDEO_PATH = `${STORE_PATH}/video`

/** A video is `listed` in the media library once the app has saved its record. */
export const videosSchema = `
  CREATE TABLE videos (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    name TEXT NOT NULL DEFAULT '',
    ossVideoId TEXT NOT NULL UNIQUE,
    url TEXT NOT NULL UNIQUE,
    titleImgUrl TEXT NOT NULL DEFAULT '',
    type INTEGER NOT NULL DEFAULT 1,
    duration REAL NOT NULL DEFAULT 0,
    listed INTEGER NOT NULL DEFAULT 0,
    createTime INTEGER NOT NULL,
    readyTime INTEGER NOT NULL,
    optimisticLockVersion INTEGER NOT NULL DEFAULT 0,
    bytes BLOB NOT NULL
  );`

/** Takes a file into the video service, and gives its id there. */
export function addVideoFile(db: Database, bytes: Uint8Array, transcodingMs = 0) {
  const ossVideoId = randomUUID()
  const createTime = Date.now()
  const id = db.insert('videos', {
    ossVideoId,
    bytes,
    createTime,
    url: `${VIDEO_PATH}/${randomUUID()}`,
    readyTime: createTime + transcodingMs,
  })
  return { id, ossVideoId }
}

/** The file goes out as it came. */
export function serveVideo(databases: Database[], url: string, range?: string): Response {
  const sql = 'SELECT bytes FROM videos WHERE url = ?'
  const [video] = databases.flatMap((db) => db.all<{ bytes: ArrayBuffer }>(sql, url))
  return video ? sendVideo(new Uint8Array(video.bytes), range) : new Response(null, { status: 404 })
}

/** A player asks for a video piece by piece. */
export function sendVideo(bytes: Uint8Array<ArrayBuffer>, range = ''): Response {
  const headers = new Headers({
    'Content-Type': 'video/mp4',
    'Accept-Ranges': 'bytes',
    'X-Content-Type-Options': 'nosniff',
  })
  const [, from, to] = /^bytes=(\d+)-(\d*)$/.exec(range) ?? []
  if (!from) return new Response(bytes, { headers })
  const first = Number(from)
  const last = Math.min(Number(to || Infinity), bytes.length - 1)
  if (first > last) return new Response(null, { status: 416 })
  headers.set('Content-Range', `bytes ${first}-${last}/${bytes.length}`)
  return new Response(bytes.slice(first, last + 1), { status: 206, headers })
}
