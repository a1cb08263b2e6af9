import { createRequire } from 'node:module'
import type { Hono } from 'hono'

interface IconSet {
  icons: Record<string, { body: string }>
}

const GROUNDS = ['#fdf3e7', '#eaf6f1', '#edf2fb', '#fbeef0', '#f4f0fa', '#f5f6e9']

/** A picture of the demonstration shop. `tint` picks the colour behind the drawing. */
export const drawingUrl = (name: string, tint = 0) =>
  `/drawings/${name}.${tint % GROUNDS.length}.svg`

function draw(name: string, tint: number): string | undefined {
  const { icons }: IconSet = createRequire(import.meta.url)(
    '@iconify-json/fluent-emoji-flat/icons.json',
  )
  if (!Object.hasOwn(icons, name)) return undefined
  return `<svg xmlns="http://www.w3.org/2000/svg" width="600" height="600" viewBox="-7 -7 46 46">
    <rect x="-7" y="-7" width="46" height="46" fill="${GROUNDS[tint]}"/>${icons[name]?.body}</svg>`
}

/** A drawing has every size, so an ending that names a style changes nothing. */
export function mountDrawings(app: Hono): void {
  app.get('/drawings/:file', (context) => {
    const [name = '', tint] = context.req.param('file').split('.')
    const picture = draw(name, Number(tint))
    if (!picture) return context.notFound()
    const headers = { 'Content-Type': 'image/svg+xml', 'Cache-Control': 'max-age=86400' }
    return context.body(picture, 200, headers)
  })
}
