/*
 * Hands out the mini program codes for shops, goods and posts, and serves the shop's public item
 * page. Staff requests come in as endpoints with a session, whereas the mounted routes find their
 * shop by the company id in the address. Both ways build a start page path and have it turned into
 * a code.
 */
import type { Context, Hono } from 'hono'
import { type Area, type Call, endpoint, type Shops, shopsIn } from '../../frame/area'
import { ok, refuse } from '../../frame/replies'
import {
  miniProgramCode,
  miniProgramPicture,
  requireOwnMiniProgram,
} from '../../session/miniProgram'
import { commodityEndpoints, companyOf, readShopItem } from './commodities'
import { templateEndpoints } from './templates'

const START = 'pages/start/index'

const codeReply = async (path: string, isOwn: boolean) =>
  Response.json(ok({ base64: await miniProgramCode(path, isOwn) }))

/**
 * Whether the code is for the shop's own mini program is settled at registration; the returned
 * function then runs for each call.
 */
const shopCode = (isOwn: boolean) => (call: Call) => {
  if (isOwn) requireOwnMiniProgram(call.db)
  const salerId = call.input.requiredNumber('salerId')
  return codeReply(`${START}?cid=${companyOf(call.db).id}&salerId=${salerId}`, isOwn)
}

/** The shop's web front knows no session: its addresses name the company. */
function mount(app: Hono, shops: Shops): void {
  function shopOf({ req }: Context) {
    const cid = Number(req.param('cid'))
    // An id that isn't a number becomes NaN, which equals no company's id, so it is refused like
    // an unknown one.
    const { db } = shopsIn(shops).find(({ db }) => companyOf(db).id === cid) ?? refuse('店铺不存在')
    const isOwn = req.param('kind') === 'deposit'
    if (isOwn) requireOwnMiniProgram(db)
    return { db, cid, isOwn }
  }

  // The app's catch-all passes these paths on, as no endpoint bears them. Both prefixes share a
  // handler, since the company id alone picks the shop.
  for (const server of ['', '/ex']) {
    app.post(`${server}/zsm/mall/:cid/getItemInfo.ac`, (context) =>
      Response.json(ok(readShopItem(shopOf(context).db, Number(context.req.query('id'))))),
    )
  }

  app.post(`/zsm/mall/:cid/item/:kind/:commodityId/createWxaQrcodeBase64.ac`, (context) => {
    const { db, cid, isOwn } = shopOf(context)
    const commodityId = Number(context.req.param('commodityId'))
    // Called only for its refusal: no code is made for an item that isn't on sale.
    readShopItem(db, commodityId)
    // A missing header gives NaN, which is refused just as 0 is.
    const salerId = Number(context.req.header('accSalerIdKey')) || refuse('缺少分享人')
    const page = `goPage=goodsDetail&cid=${cid}&goodsId=${commodityId}&salerId=${salerId}`
    return codeReply(`${START}?${page}`, isOwn)
  })

  app.get(`/cvo/zsm/shoppost/:kind/:cid/createwxaqrcode.ac`, async (context) => {
    const { cid, isOwn } = shopOf(context)
    const picture = await miniProgramPicture(`${START}?goPage=shopPost&cid=${cid}`, isOwn)
    return new Response(picture, { headers: { 'Content-Type': 'image/png' } })
  })
}

export const shareArea: Area = {
  endpoints: [
    ...commodityEndpoints,
    ...templateEndpoints,
    endpoint('/push/wxa/shop/zel/createWxaQrcodeBase64.ac', shopCode(true)),
    endpoint('/admin/shop/wechat/wechatShop/createWxaQrcodeBase64.ac', shopCode(false)),
  ],
  mount,
}
