import { openEndpoint } from '../frame/area'
import { ok, refuse } from '../frame/replies'

/** The service that shortens links, which a QR code on narrow paper could not hold. */
export const linkEndpoints = [
  openEndpoint('/share/shorten', ({ db, input, origin }) => {
    const longUrl = input.text('longUrl')
    if (!/^https?:\/\//.test(longUrl) || !URL.canParse(longUrl)) refuse('链接不正确')
    return ok(`${origin}/share/s?id=${db.insert('shortLinks', { longUrl })}`)
  }),
  openEndpoint('/share/s', ({ db, input }) => {
    const longUrl = db.value<string>(
      'SELECT longUrl FROM shortLinks WHERE id = ?',
      input.text('id'),
    )
    return Response.redirect(longUrl ?? refuse('链接不存在', { status: 404 }))
  }),
]
