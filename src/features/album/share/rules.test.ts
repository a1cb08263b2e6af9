/*
 * Checks the pure rules on which goods a post names, what a poster may tell of prices and coupons,
 * and how the main picture comes first.
 */
import { expect, it } from 'vitest'
import { offerOf, relationGoodsOf, withMainFirst } from './rules'

/**
 * The empty `imgUrl` matters: it lets the first test see the fallback to the given picture.
 */
const shirt = { id: 7, goodsSn: 'T', name: 'T恤', imgUrl: '', optimisticLockVersion: 2 }

it('relates goods without a main picture by their first one', () => {
  expect(relationGoodsOf(shirt, 'a')).toMatchObject({ goodsId: 7, goodsSn: 'T', imgUrl: 'a' })
})

it('relates goods with specs but no SKU pictures all the same', () => {
  expect(relationGoodsOf(shirt, 'main', [])).toMatchObject({ goodsId: 7, goodsSn: 'T' })
})

it('relates goods with specs by the SKUs that have a cover', () => {
  // The values are stored out of order on purpose: sorted by `vid`, 2 comes before 9, which gives
  // '红/XL'.
  const skuProperty = '[{"vid":9,"vname":"XL"},{"vid":2,"vname":"红"}]'
  // The second entry has no `type` of 1, so it adds neither a second 'T1' nor an item to the list.
  const related = relationGoodsOf(shirt, 'main', [
    { type: 1, goodsId: 7, goodsSn: 'T1', imgUrl: 'a', skuProperty },
    { goodsId: 7, goodsSn: 'T1', imgUrl: 'b', skuProperty },
    { type: 1, goodsId: 8, goodsSn: 'T2', imgUrl: 'c' },
  ])
  expect(related).not.toHaveProperty('goodsId')
  expect(related).toMatchObject({
    goodsSn: 'T1,T2',
    imgUrl: 'main',
    skuRelationGoodsList: [{ goodsName: 'T恤 红/XL' }, { goodsName: 'T恤' }],
  })
})

it.each([
  [true, true, { tradePrice: '***', originalPrice: '***', lstCouponText: '满100减10' }],
  [false, false, { tradePrice: 5, lstCouponText: undefined }],
])('offers goods with hidden prices %s and coupons %s', (hides, isActivitiedCoupon, expected) => {
  const item = {
    commodityVO: { tradePrice: 5, isActivitiedCoupon },
    imgUrl: ['a', 'b'],
    lstCoupon: [{ minConsume: 100, benifitAmount: 10 }],
  }
  const info = { shortShareLink: 's', shopLogo: '', shopName: '店' }
  expect(offerOf(item, info, hides)).toMatchObject({ ...expected, defaultPic: 'a' })
})

// 'cba' shows a swap; moving 'c' to the front would give 'cab'.
it.each([
  ['c', 'cba'],
  ['x', 'abc'],
  [undefined, 'abc'],
])('puts the main picture %s first', (main, order) => {
  expect(withMainFirst([...'abc'], main).join('')).toBe(order)
})
