/*
 * Answers what the app and the shop's web front ask about one goods item on sale: its share links,
 * its public page, its discounts and its posts. A goods item belongs to an spu, and being on sale
 * is marked on each sku, so most answers first look up the listed skus of that spu. Outside, a sku
 * goes by a commodity id, which is its own id raised by FIRST_COMMODITY; share links add the
 * offset and the public page takes it off again.
 */
import type { AlbumSummary, Discounts, ShareInfo, ShopItem } from '@/features/album/share/types'
import { findGoods, findGoodsBySn } from '../../books/catalogue/read'
import { type Call, endpoint } from '../../frame/area'
import type { Database } from '../../frame/database'
import { ok, refuse } from '../../frame/replies'
import { ownPostOf } from '../../goods/posts'
import { FIRST_COMMODITY } from '../../goods/publishing'
import { freightOf } from '../freight'
import { readPost } from '../posts/read'

const COMMODITY = '/admin/shop/wechat/commodity'

/**
 * A missing goods item ends the request here, so callers can use the result without a check.
 */
const goodsOf = ({ db, input }: Call) =>
  findGoods(db, input.requiredNumber('goodsId')) ?? refuse('商品不存在')

/**
 * The order counts: callers fall back on the first entry when the sku they want isn't listed.
 */
const listedSkus = (db: Database, spuId: number) =>
  db.all<{ id: number }>(
    'SELECT id FROM goods WHERE spuId = ? AND wechatShopOnsaleStatus = 1 ORDER BY position',
    spuId,
  )

export const companyOf = (db: Database) =>
  db.get<{ id: number; comName: string; logo: string }>('SELECT id, comName, logo FROM company') ??
  refuse('公司不存在')

function readShareInfo(call: Call) {
  const { db, origin, user } = call
  const { id: goodsId, spuId, originalName, imgUrl } = goodsOf(call)
  const { id: cid, comName, logo } = companyOf(db)
  const listed = listedSkus(db, spuId)
  // A sku that is off sale is shared through the first listed one of its spu. With none listed,
  // the reply carries no link and no commodity id.
  const shown = listed.find(({ id }) => id === goodsId) ?? listed[0]
  const commodityId = FIRST_COMMODITY + (shown?.id ?? 0)
  const shop = `${origin}/brd/${cid}`
  return ok<Partial<ShareInfo>>({
    goodsId,
    shopName: comName,
    shopLogo: logo,
    shareImg: imgUrl,
    shareImgRaw: imgUrl,
    shareTitle: originalName,
    description: `${comName}向您推荐，点击查看详情并在线订货`,
    isPutOnSale: Number(listed.some(({ id }) => id === goodsId)),
    isSpuPutOnSale: Number(listed.length > 0),
    ...(shown && {
      commodityId,
      shareLink: `${shop}?goPage=goodsDetail&goodsId=${commodityId}&salerId=${user.id}`,
      shortShareLink: `${shop}?g=${commodityId}&s=${user.id}`,
    }),
  })
}

/**
 * Pictures of the spu as a whole sort first, since the IS NOT NULL test yields 0 for them. Those
 * of single goods follow, each with its cover ahead.
 */
const PICTURES = `
  SELECT url FROM goodsMedia WHERE spuId = ? AND videoId IS NULL
  ORDER BY goodsId IS NOT NULL, goodsId, cover DESC, showOrder`

/** What a customer is shown. It needs no session, so it holds no cost and no stock. */
export function readShopItem(db: Database, commodityId: number): ShopItem {
  // Undoes the offset: FIRST_COMMODITY + 12 is goods 12 again.
  const goodsId = commodityId - FIRST_COMMODITY
  const spuId = db.value<number>('SELECT spuId FROM skus WHERE id = ?', goodsId)
  const listed = spuId ? listedSkus(db, spuId) : []
  const sku = listed.find(({ id }) => id === goodsId) ?? listed[0]
  if (!sku || !spuId) refuse('商品不存在或已下架')
  // The set keeps the first of equal addresses, so the order holds and the first picture can serve
  // as the default.
  const imgUrl = [...new Set(db.all<{ url: string }>(PICTURES, spuId).map(({ url }) => url))]
  const name = db.value<string>('SELECT name FROM spus WHERE id = ?', spuId)
  const offer = db.get<{ price: number | null; deliveryFeeTempletId: number | null }>(
    'SELECT price, deliveryFeeTempletId FROM shopCommodities WHERE goodsId = ?',
    sku.id,
  )
  const commodityVO = { name, defaultPic: imgUrl[0], tradePrice: offer?.price ?? 0 }
  return {
    commodityVO: { ...commodityVO, isActivitiedCoupon: false },
    imgUrl,
    lstCoupon: [],
    deliveryFeeTempletVO: freightOf(db, offer?.deliveryFeeTempletId),
  }
}

/**
 * One active rule that doesn't exclude the goods item is enough to yield a row.
 */
const TAKES_POINTS = `
  SELECT 1 FROM pointRules
  WHERE cashState = 1 AND id NOT IN (SELECT pointRuleId FROM goodsWithoutPoints WHERE goodsId = ?)`

/**
 * Unlike sum, total gives 0 rather than null when no post matches.
 */
const ALBUM_SUMMARY = `
  SELECT count(*) AS postCount,
    total((SELECT count(*) FROM postViews WHERE postId = posts.id)) AS postViewCount
  FROM posts WHERE id IN (SELECT postId FROM postGoods JOIN skus ON skus.id = goodsId WHERE goodsSn = ?)`

export const commodityEndpoints = [
  endpoint(`${COMMODITY}/getGoodsShareInfo.ac`, readShareInfo),

  // It raises no lock version: an open editor takes the new state over and saves on.
  endpoint(`${COMMODITY}/putGoodsOnSale.ac`, 'commodityManEdit', (call) => {
    // Puts every sku of the spu on sale, not only the one asked about.
    call.db.run('UPDATE skus SET wechatShopOnsaleStatus = 1 WHERE spuId = ?', goodsOf(call).spuId)
    return ok()
  }),

  endpoint(`${COMMODITY}/getGoodsDiscountInfo.ac`, (call) =>
    ok<Discounts>({
      hasMemberDiscount: false,
      hasPointDiscount: !!call.db.value(TAKES_POINTS, goodsOf(call).id),
    }),
  ),

  endpoint('/admin/inner/goods/album/getGoodsShopPostInfo.ac', ({ db, input }) =>
    ok(db.get<AlbumSummary>(ALBUM_SUMMARY, input.text('goodsSn'))),
  ),

  endpoint('/admin/inner/shoppost/getGoodsPostInfo.ac', ({ db, input }) => {
    const goods = findGoodsBySn(db, input.text('goodsSn')) ?? refuse('商品不存在')
    const post = ownPostOf(db, goods.spuId)
    // No post and a post whose status isn't 1 look the same to the caller: an empty object.
    if (post?.status !== 1) return ok({})
    const { id, content, imgUrl } = readPost(db, post.id).postVO
    return ok({ postVO: { id, content, imgUrl }, postGoodsVO: { goodsName: goods.name } })
  }),
]
