import { openEndpoint } from '../frame/area'
import { ok, refuse } from '../frame/replies'
import { renderHelpPage } from '../session/helpPages'

/** The ready-made codes lead to the micro-shop, which is another program. A scan is told so. */
export const shopPage = (title: string) =>
  renderHelpPage({
    title,
    introduction: '二维码可以正常识别。',
    sections: { [title]: [`正式环境中，客户扫这个码会打开${title}。试用环境不提供该页面。`] },
  })

export const linkEndpoints = [
  openEndpoint('/brd/static/view', () => shopPage('电子小票')),
  openEndpoint('/bms/zel/jump.ac', () => shopPage('商品相册')),

  // The service that shortens links, which a QR code on narrow paper could not hold.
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
