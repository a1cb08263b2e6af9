import { raiseLockVersions } from '../books/catalogue/read'
import { IN_LIST } from '../frame/database'
import { type Area, endpoint } from '../frame/area'
import { ok } from '../frame/replies'
import { postsSchema, publishGoods } from './posts'

const PICTURES = `
  SELECT url FROM skus JOIN goodsMedia USING (spuId)
  WHERE skus.id = ? AND coalesce(goodsId, skus.id) = skus.id AND videoId IS NULL
  ORDER BY goodsId IS NULL, cover DESC, goodsMedia.showOrder`

const endpoints = [
  endpoint('/admin/inner/goods/album/goodsImgs.ac', ({ db, input }) => ({
    rows: db.all(PICTURES, input.requiredNumber('goodsId')),
  })),

  endpoint('/admin/inner/shoppost/batchEnableShopPost.ac', 'goodsManEdit', ({ db, input }) => {
    const goodsSns = input
      .jsonList<{ goodsSn: string }>({ goodsSn: 'text' })
      .map((row) => row.goodsSn)
    const sql = `SELECT DISTINCT spuId FROM skus WHERE goodsSn ${IN_LIST}`
    for (const { spuId } of db.all<{ spuId: number }>(sql, JSON.stringify(goodsSns))) {
      publishGoods(db, spuId)
    }
    return ok()
  }),

  endpoint('/admin/shop/wechat/commodity/checkIsCommodityGoods.ac', ({ db, input }) => {
    const sql = `SELECT id FROM skus WHERE goodsSn ${IN_LIST} AND wechatShopOnsaleStatus = 0`
    const rows = db.all<{ id: number }>(sql, JSON.stringify(input.jsonList<string>('text')))
    return ok(rows.map(({ id }) => id))
  }),

  endpoint(
    '/admin/shop/wechat/commodity/commodityPutOnSale.ac',
    'commodityManEdit',
    ({ db, input }) => {
      const { goodsId = [] } = input.json<{ goodsId?: number[] }>({ goodsId: ['number'] })
      db.run(
        `UPDATE skus SET wechatShopOnsaleStatus = 1 WHERE id ${IN_LIST}`,
        JSON.stringify(goodsId),
      )
      raiseLockVersions(db, goodsId)
      return ok()
    },
  ),
]

/** A goods item is in the album by its post, and on sale in the micro-shop by a mark on its SKUs. */
export const publishingArea: Area = {
  schema: postsSchema,
  resets: [{ goods: ['posts'] }],
  endpoints,
}
