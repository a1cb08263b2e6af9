/*
 * Tests publishing through the endpoints for posts and for the shop. Each test opens its own shop,
 * changes media or rights, and reads the outcome from the database.
 */
import { expect, it } from 'vitest'
import { GOODS } from '../books/catalogue/seed/fixedGoods'
import { testShop } from '../testShop'
import { ownPostOf } from './posts'

const { chips, shirt } = GOODS
const POSTS = '/admin/inner/shoppost'
const SHOP = '/admin/shop/wechat/commodity'

it('updates a post with the present pictures, and does not reopen a closed one', async () => {
  const { db, asOwner } = testShop()
  const batch = [{ goodsSn: chips.goodsSn }]
  const refresh = () => asOwner(`${POSTS}/refreshPost.ac`, { postGoodsVO: batch[0] })
  // There is no post yet, and a refresh must not create one.
  expect((await refresh()).statusCode).toBe(0)

  await asOwner(`${POSTS}/batchEnableShopPost.ac`, batch)
  const imgId = db.value<number>('SELECT imgId FROM goodsMedia WHERE spuId = ?', shirt.spuId)
  // Chips borrow a picture of the shirt, so that the refreshed post can be told from the first.
  // Media rows that now share it give one picture in the post, as duplicates are dropped.
  db.run('UPDATE goodsMedia SET imgId = ? WHERE spuId = ?', imgId, chips.spuId)
  await refresh()
  const postId = ownPostOf(db, chips.spuId)?.id
  expect(db.all('SELECT imgId FROM postPictures WHERE postId = ?', postId)).toEqual([{ imgId }])

  await asOwner(`${POSTS}/batchDisableShopPost.ac`, batch)
  await asOwner(`${POSTS}/batchRefreshPost.ac`, batch)
  // The same id with status 0 shows that the refresh neither reopened nor replaced the post.
  expect(ownPostOf(db, chips.spuId)).toMatchObject({ id: postId, status: 0 })
})

it('publishes goods with a video alone, and none without media', async () => {
  const { db, asOwner } = testShop()
  const publish = () =>
    asOwner(`${POSTS}/batchEnableShopPost.ac`, [{ goodsSn: chips.goodsSn }]).then(() =>
      ownPostOf(db, chips.spuId),
    )
  db.run('DELETE FROM goodsMedia WHERE spuId = ?', chips.spuId)
  expect(await publish()).toBeUndefined()
  const videoId = db.value<number>('SELECT id FROM videos')
  // A row with a video and no picture is enough for a post.
  db.insert('goodsMedia', { spuId: chips.spuId, videoId })
  expect(await publish()).toMatchObject({ status: 1 })
})

it('takes a whole goods item off sale, for who has the right', async () => {
  const { db, asOwner, asSalesperson } = testShop()
  const batch = { goodsId: [shirt.id] }
  // Each listed SKU adds 1, so the sum is the number of SKUs in the shop. The batch names one SKU,
  // yet all of them must follow.
  const listed = () =>
    db.value('SELECT sum(wechatShopOnsaleStatus) FROM skus WHERE spuId = ?', shirt.spuId)
  await asOwner(`${SHOP}/commodityPutOnSale.ac`, batch)
  await asSalesperson(`${SHOP}/commodityPutOffSale.ac`, batch)
  // The salesperson's request must have changed nothing.
  expect(listed()).toBe(shirt.skuIds.length)
  await asOwner(`${SHOP}/commodityPutOffSale.ac`, batch)
  expect(listed()).toBe(0)
})
