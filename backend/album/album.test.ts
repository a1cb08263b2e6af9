/*
 * Checks the shop's album through its endpoints and, where a reply would not show the outcome,
 * straight in the database: the media library, posts with their limits and rights, and the price
 * and freight told of a shared item. Each test starts from testShop() and leans on the seeded
 * goods, posts and accounts, so a change to the seed can break expectations here. albumOfShop adds
 * the two calls that several tests share, listing media and saving a post, both made as the owner.
 */
import { expect, it } from 'vitest'
import type { AlbumMedia, PostInfo, PostRow } from '@/features/album/types'
import type { Envelope, RowsPage } from '@/foundation/core/http/replies'
import { GOODS } from '../books/catalogue/seed/fixedGoods'
import { ownPostOf, publishGoods } from '../goods/posts'
import { FIRST_COMMODITY } from '../goods/publishing'
import { ACCOUNTS } from '../session/accounts'
import { grantOnly } from '../session/rights'
import { testShop } from '../testShop'
import { POSTS } from './seed'
import { readShopItem } from './share/commodities'

const POST = '/admin/inner/shoppost'

function albumOfShop() {
  const shop = testShop()
  const media = (query: object = {}, page = 1) =>
    shop.asOwner<RowsPage<AlbumMedia>>(
      `/file/media/selectMediaList.ac?page=${page}&pageSize=48`,
      query,
    )
  // savePost insists on a postVO, so an empty one goes along unless the test brings its own.
  const save = (post: object) =>
    shop.asOwner<Envelope<PostInfo>>(`${POST}/saveOrUpdatePost.ac`, { postVO: {}, ...post })
  return { ...shop, media, save }
}

it('lists media of two years by ids of their own, and finds them by their goods', async () => {
  const { media, asOwner } = albumOfShop()
  const { rows, total } = await media()
  // Media come newest first and total serves as the number of the last page, so the last row there
  // is the oldest.
  const oldest = (await media({}, total)).rows.at(-1)
  expect([rows.length, total > 1]).toEqual([48, true])
  // A missing row becomes NaN, which is less than nothing, so an empty last page fails here too.
  expect(new Date(oldest?.createTime ?? NaN).getFullYear()).toBeLessThan(new Date().getFullYear())

  const [picture] = (await media({ goodsInfo: GOODS.chips.goodsSn })).rows
  const { goodsAlbumList } = await asOwner<{ goodsAlbumList: { id: number }[] }>(
    `/admin/inner/goods/goodsMedias.ac?goodsId=${GOODS.chips.id}`,
  )
  expect(goodsAlbumList).toMatchObject([{ imgId: picture!.sourceId, mediaId: picture!.id }])
  // The media id, the picture id and the id in the goods album must differ, or mixing them up
  // would go unnoticed.
  expect(new Set([picture!.id, picture!.sourceId, goodsAlbumList[0]!.id]).size).toBe(3)
})

it('deletes all of the named media, or none while one is in use', async () => {
  const { media, asOwner } = albumOfShop()
  const unused = () => media({ isReferGoods: 0, isReferShopPost: 0 })
  const free = (await unused()).rows
  const remove = (...items: AlbumMedia[]) =>
    asOwner(
      `/file/media/deleteMediaList.ac?${items.map(({ id }) => `mediaIds=${id}`).join('&')}`,
      {},
    )
  // Each round names an unused item first and a used one second, so the first is already deleted
  // when the refusal comes. The list must still be the same after all rounds.
  for (const used of [
    { isReferGoods: 1 },
    { isReferGoods: 0, isReferShopPost: 1 },
    { type: 'video' },
  ]) {
    expect((await remove(free[0]!, (await media(used)).rows[0]!)).statusCode).toBe(0)
  }
  expect((await unused()).rows).toEqual(free)
  await remove(...free)
  expect((await unused()).rows).toEqual([])
})

// Each search has to leave exactly one seeded post, as toMatchObject also compares the length of
// an array.
it.each([
  [{ searchContent: '年货' }, POSTS.forWholesale],
  [{ status: 0 }, POSTS.closed],
  [{ videoStatus: 1 }, POSTS.withVideo],
  [{ beginTime: Date.now() - 5 * 3_600_000 }, POSTS.forAll],
])('finds posts by %j', async (search, content) => {
  const reply = await testShop().asOwner<RowsPage<PostRow>>(`${POST}/getShopPostList.ac`, search)
  expect(reply.rows).toMatchObject([{ content }])
})

it('refuses a post beyond its limits', async () => {
  const { save } = albumOfShop()
  const pictures = (length: number) => Array.from({ length }, (_, index) => ({ imgId: index + 1 }))
  // In turn: no media; 9 pictures and a video, which make 10; 299 letters and a line break, which
  // count as 301 of 300; level 2 without a client category.
  const refused = [
    {},
    { postAlbumVOList: pictures(9), shopPostVideoVOList: [{ videoId: 1 }] },
    { postAlbumVOList: pictures(1), postVO: { content: `${'茶'.repeat(299)}\n` } },
    { postAlbumVOList: pictures(1), postVO: { visibleLevel: 2 } },
  ]
  for (const post of refused) expect((await save(post)).statusCode).toBe(0)
  expect((await save({ postAlbumVOList: pictures(9) })).statusCode).toBe(1)
})

it('a goods item has one post, and is published while that is shown', async () => {
  const { db, asOwner, save } = albumOfShop()
  const { id: goodsId, spuId } = GOODS.chips
  const status = () => db.value('SELECT postStatus FROM spus WHERE id = ?', spuId)
  const saved = await save({ postAlbumVOList: [{ imgId: 1 }], postGoodsVOList: [{ goodsId }] })
  const postId = saved.object.postVO.id
  expect(status()).toBe(1)
  await asOwner(`${POST}/closePost.ac?postId=${postId}`)
  expect(status()).toBe(0)
  // Publishing has to bring back the post that was just closed, hence the same postId, and not add
  // a second one.
  publishGoods(db, spuId)
  expect([status(), ownPostOf(db, spuId)?.id]).toEqual([1, postId])
  await asOwner(`${POST}/deletePostInfo.ac?postId=${postId}`)
  expect(status()).toBe(0)
})

it('keeps posts and their figures from whoever lacks the rights', async () => {
  const { db, asSalesperson } = testShop()
  grantOnly(db, ACCOUNTS.salesperson.id, [])
  for (const action of ['getShopPostList', 'closePost', 'getShopPostViewInfo']) {
    expect((await asSalesperson(`${POST}/${action}.ac?postId=1`, {})).content).toContain('权限不足')
  }
})

it('tells customers what the shop asks for the very item: its price and its freight', () => {
  const { db } = testShop()
  const { id: first, spuId } = GOODS.shirt
  // Not the first SKU, so that a price or freight read from the first one would show up as a
  // mismatch.
  const id = first + 1
  db.run('UPDATE skus SET wechatShopOnsaleStatus = 1 WHERE spuId = ?', spuId)
  const commodityId = FIRST_COMMODITY + id
  db.run(
    `INSERT INTO commodityUnits (commodityId, unitId, price)
     SELECT ?, unitId, 77 FROM goodsUnits WHERE goodsId = ? AND main`,
    commodityId,
    id,
  )
  for (const [templetId, told] of [
    [1, 1],
    [null, 0],
  ]) {
    db.run('UPDATE commodities SET deliveryFeeTempletId = ? WHERE goodsId = ?', templetId, id)
    expect(readShopItem(db, commodityId)).toMatchObject({
      commodityVO: { tradePrice: 77 },
      deliveryFeeTempletVO: { id: told },
    })
  }
})
