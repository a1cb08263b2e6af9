import { randomInt } from 'node:crypto'
import type { Hono } from 'hono'
import { openEndpoint, type Shops } from '../frame/area'
import { Input } from '../frame/input'
import { OUTSIDE_PATH } from '../frame/outside'
import { ok, refuse } from '../frame/replies'
import { renderHelpPage } from '../session/helpPages'
import { hasSession } from '../session/sessions'

/** The ready-made codes lead to the micro-shop, which is another program. A scan is told so. */
const shopPage = (title: string) =>
  renderHelpPage({
    title,
    introduction: '二维码可以正常识别。',
    sections: { [title]: [`正式环境中，客户扫这个码会打开${title}。试用环境不提供该页面。`] },
  })

/** Its buyers are played on the page of all outsiders. */
const microShopPage = (cid: number) =>
  renderHelpPage({
    title: 'Brindle微商城',
    introduction: '这里是顾客进店的入口。',
    sections: { 试用环境: ['试用环境不提供商城页面。您可以在“店外的世界”扮演顾客，下一张订单。'] },
    link: { text: '去下单', address: `${OUTSIDE_PATH}?cid=${cid}#microShop` },
  })

/** Its address names page and company after the "#", which no server sees. */
const sharedPage = () =>
  renderHelpPage({
    title: 'Brindle微商城',
    introduction: '二维码和链接可以正常识别。',
    sections: {
      试用环境: [
        '正式环境中，客户会看到电子小票、优惠券或会员卡。试用环境不提供这些页面。',
        '您可以在“店外的世界”扮演客户，领取优惠券和会员卡。',
      ],
    },
    link: { text: '去领取', address: `${OUTSIDE_PATH}#claims` },
    script: `document.querySelector('a').search = /[?&]cid=\\d+/.exec(location.hash) || ''`,
  })

export const linkEndpoints = [
  openEndpoint('/brd/static/view', sharedPage),
  openEndpoint('/bms/zel/jump.ac', () => shopPage('商品相册')),
  openEndpoint('/share/s', ({ db, input, origin }) => {
    const longUrl = db.value<string>(
      'SELECT longUrl FROM shortLinks WHERE id = ?',
      input.text('id'),
    )
    return Response.redirect(new URL(longUrl ?? refuse('链接不存在', { status: 404 }), origin))
  }),
]

export function mountLinks(app: Hono, shops: Shops): void {
  // The start page is named by the company, "7" or "7&salerId=3". The others tell it in their query.
  app.get('/brd/:companyId{[0-9][^/]*}', ({ req }) =>
    microShopPage(parseInt(req.param('companyId'))),
  )
  app.get('/brd/:page{user|orderList}', ({ req }) => microShopPage(Number(req.query('cid'))))

  // One service shortens the links of all shops. A stranger cannot make it lead to another site.
  app.on(['GET', 'POST'], '/share/shorten', async ({ req }) => {
    const { origin, searchParams } = new URL(req.url)
    const input = new Input(searchParams, req.header('content-type') ?? '', await req.text())
    const longUrl = input.text('longUrl')
    if (!/^https?:\/\//.test(longUrl) || !URL.canParse(longUrl)) refuse('链接不正确')
    const session = req.header('ZELSessionSID')
    const isKnown = Object.values(shops).some((db) => hasSession(db, session))
    if (!isKnown && new URL(longUrl).origin !== origin) refuse('未登录时只能缩短本站的链接')
    // Counted ids would let one company read the links of all others.
    const id = randomInt(2 ** 40)
    shops.web.insert('shortLinks', { id, longUrl })
    return Response.json(ok(`${origin}/share/s?id=${id}`))
  })
}
