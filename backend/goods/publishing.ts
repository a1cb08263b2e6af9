/*
 * Serves the pictures of goods, puts goods items into the album or takes them out, and marks SKUs
 * as on sale in the micro-shop. The album endpoints turn the sent goods numbers into `spuId`s and
 * then call the post functions one goods item at a time. The micro-shop endpoints go through
 * `setListing`, a single UPDATE on `skus` that widens the sent ids to whole goods items. Both
 * sides thus work on goods items even though callers name SKUs.
 */
import { findGoodsBySn, raiseLockVersions } from '../books/catalogue/read'
import { GOODS } from '../books/catalogue/seed/fixedGoods'
import { type Database, IN_LIST } from '../frame/database'
import { type Area, type Call, endpoint } from '../frame/area'
import { ok, refuse } from '../frame/replies'
import { postsSchema, publishGoods, refreshGoodsPost, unpublishGoods } from './posts'

/** The micro-shop has ids of its own, so that a goods id in their place shows as a mistake. */
export const FIRST_COMMODITY = 50_000

/**
 * The `coalesce` lets in pictures without a `goodsId`, which belong to the whole goods item, next
 * to those of this very SKU, and keeps out those of its sister SKUs. `goodsId IS NULL` is 0 for
 * the SKU's own pictures, so they come first.
 */
const PICTURES = `
  SELECT url FROM skus JOIN goodsMedia USING (spuId)
  WHERE skus.id = ? AND coalesce(goodsId, skus.id) = skus.id AND videoId IS NULL
  ORDER BY goodsId IS NULL, cover DESC, goodsMedia.showOrder`

/** One goods number for each goods item that the batch names. */
function goodsOfBatch({ db, input }: Call) {
  const sent = input.jsonList<{ goodsSn: string }>({ goodsSn: 'text' })
  // Two numbers of one goods item come back as one row, so its post is handled once. A number that
  // matches no SKU drops out without an error.
  return db.all<{ spuId: number; goodsSn: string }>(
    `SELECT spuId, goodsSn FROM skus WHERE goodsSn ${IN_LIST} GROUP BY spuId`,
    JSON.stringify(sent.map(({ goodsSn }) => goodsSn)),
  )
}

/** As in every batch, a SKU stands for its whole goods item. */
function setListing({ db, input }: Call, status: 0 | 1): void {
  const { goodsId } = input.json<{ goodsId?: number[] }>({ goodsId: ['number'] })
  // The first condition keeps `RETURNING` to rows that really change, so a repeated request raises
  // no lock version. In `? OR spuId NOT IN` the status itself is the switch: 1 lets all goods
  // items through, while 0 leaves out those in a flash sale. Without ids nothing changes.
  const changed = db.all<{ id: number }>(
    `UPDATE skus SET wechatShopOnsaleStatus = ? WHERE wechatShopOnsaleStatus != ?
       AND spuId IN (SELECT spuId FROM skus WHERE id ${IN_LIST})
       AND (? OR spuId NOT IN (SELECT spuId FROM flashSaleSpus)) RETURNING id`,
    status,
    status,
    JSON.stringify(goodsId ?? []),
    status,
  )
  raiseLockVersions(
    db,
    changed.map(({ id }) => id),
  )
}

/** Every second goods item with a picture, after those that the tests name. */
function seedListings(db: Database): void {
  // Even `spuId`s above the highest fixed one are marked: were that 12, then 14 and 16 could be,
  // but not 13. The tests can so rely on the fixed goods being unlisted at first.
  db.run(
    `UPDATE skus SET wechatShopOnsaleStatus = 1
     WHERE spuId > ? AND spuId % 2 = 0 AND isOnSale AND spuId IN (SELECT spuId FROM goodsMedia)`,
    Math.max(...Object.values(GOODS).map(({ spuId }) => spuId)),
  )
}

/**
 * A picture that several SKUs share has a row for each, and `GROUP BY url` folds them into one.
 * `min(goodsId IS NOT NULL)` is 0 as soon as one of its rows belongs to the whole goods item,
 * which puts it in front.
 */
const SPU_PICTURES = `
  SELECT url FROM goodsMedia WHERE spuId = ? AND videoId IS NULL
  GROUP BY url ORDER BY min(goodsId IS NOT NULL), max(cover) DESC, min(showOrder)`

const endpoints = [
  endpoint('/admin/inner/goods/album/spuImgs.ac', ({ db, input }) => ({
    rows: db.all(SPU_PICTURES, input.requiredNumber('spuId')),
  })),

  endpoint('/admin/inner/goods/album/goodsImgs.ac', ({ db, input }) => ({
    rows: db.all(PICTURES, input.requiredNumber('goodsId')),
  })),

  endpoint('/admin/inner/shoppost/batchEnableShopPost.ac', 'goodsManEdit', (call) => {
    for (const { spuId } of goodsOfBatch(call)) publishGoods(call.db, spuId)
    return ok()
  }),

  endpoint('/admin/inner/shoppost/batchDisableShopPost.ac', 'goodsManEdit', (call) => {
    for (const { spuId } of goodsOfBatch(call)) unpublishGoods(call.db, spuId)
    return ok()
  }),

  endpoint('/admin/inner/shoppost/batchRefreshPost.ac', 'goodsManEdit', (call) => {
    // A false result means that there was no post to refresh. The reply names one number for such
    // a goods item, even if several of its SKUs were sent.
    const missed = goodsOfBatch(call).filter(({ spuId }) => !refreshGoodsPost(call.db, spuId))
    return ok({ nofindGoodsSn: missed.map(({ goodsSn }) => goodsSn) })
  }),

  endpoint('/admin/inner/shoppost/refreshPost.ac', 'goodsManEdit', ({ db, input }) => {
    type Sent = { postGoodsVO?: { goodsSn?: string } }
    const { postGoodsVO } = input.json<Sent>({ postGoodsVO: { goodsSn: 'text' } })
    // `refuse` ends the request here, so `spuId` is known on the next line.
    const { spuId } = findGoodsBySn(db, postGoodsVO?.goodsSn ?? '') ?? refuse('商品不存在')
    return refreshGoodsPost(db, spuId) ? ok() : refuse('该商品从未发布过相册')
  }),

  endpoint('/admin/shop/wechat/commodity/checkIsCommodityGoods.ac', ({ db, input }) => {
    // The ids that come back are those not on sale in the micro-shop. A number that is unknown is
    // missing from the reply just like one that is on sale.
    const sql = `SELECT id FROM skus WHERE goodsSn ${IN_LIST} AND wechatShopOnsaleStatus = 0`
    const rows = db.all<{ id: number }>(sql, JSON.stringify(input.jsonList<string>('text')))
    return ok(rows.map(({ id }) => id))
  }),

  endpoint('/admin/shop/wechat/commodity/commodityPutOnSale.ac', 'commodityManEdit', (call) => {
    setListing(call, 1)
    return ok(undefined, '')
  }),

  endpoint('/admin/shop/wechat/commodity/commodityPutOffSale.ac', 'commodityManEdit', (call) => {
    const { goodsId = [] } = call.input.json<{ goodsId?: number[] }>({ goodsId: ['number'] })
    // These are the asked SKUs that `setListing` passes over because of a flash sale. The join
    // must stay in step with its condition, or the reply would name the wrong goods.
    const held = call.db.all<{ goodsSn: string }>(
      `SELECT goodsSn FROM skus JOIN flashSaleSpus USING (spuId) WHERE id ${IN_LIST}`,
      JSON.stringify(goodsId),
    )
    setListing(call, 0)
    return ok({ flashSaleGoodsSnList: held.map(({ goodsSn }) => goodsSn) })
  }),
]

/** A goods item is in the album by its post, and on sale in the micro-shop by a mark on its SKUs. */
export const publishingArea: Area = {
  schema: postsSchema,
  resets: [{ goods: ['posts'] }],
  seed: seedListings,
  endpoints,
}
