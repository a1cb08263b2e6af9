import { createRequire } from 'node:module'
import path from 'node:path'
import type { Hono } from 'hono'
import { addPicture } from '../../files/pictures'
import { SVG, toPng } from '../../files/raster'
import type { Database } from '../../frame/database'

interface IconSet {
  icons: Record<string, { body: string }>
}

const WIDTH = 600
const GROUNDS = ['#fdf3e7', '#eaf6f1', '#edf2fb', '#fbeef0', '#f4f0fa', '#f5f6e9']

/** A picture of the demonstration shop. `tint` picks the colour behind the drawing. */
export const drawingUrl = (name: string, tint = 0) => `/drawings/${name}.${tint % GROUNDS.length}`

function draw(url: string): string | undefined {
  const [name = '', tint] = url.replace('/drawings/', '').split('.')
  const { icons }: IconSet = createRequire(import.meta.url)(
    '@iconify-json/fluent-emoji-flat/icons.json',
  )
  if (!Object.hasOwn(icons, name)) return undefined
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${WIDTH}" height="${WIDTH}" viewBox="-7 -7 46 46">
    <rect x="-7" y="-7" width="46" height="46" fill="${GROUNDS[Number(tint)]}"/>${icons[name]?.body}</svg>`
}

/** The drawing as a picture of the company's library, to which it is added the first time. */
export function libraryPictureOf(db: Database, url: string): { id: number; url: string } {
  const name = `${path.basename(url)}.svg`
  const bytes = () => Buffer.from(draw(url) ?? '')
  return (
    db.get('SELECT id, url FROM pictures WHERE name = ?', name) ??
    addPicture(db, { name, module: 'goodsAlbum', type: SVG, bytes: bytes() }, `goodsAlbum/${name}`)
  )
}

/** The pictures of the public barcode base, which lie outside the company's library. */
export function mountDrawings(app: Hono): void {
  app.get('/drawings/:file', async (context) => {
    const picture = draw(context.req.param('file'))
    if (!picture) return context.notFound()
    const headers = { 'Content-Type': 'image/png', 'Cache-Control': 'max-age=86400' }
    return context.body(await toPng(picture, WIDTH), 200, headers)
  })
}
