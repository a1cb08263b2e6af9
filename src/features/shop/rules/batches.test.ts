/*
 * Fixes the numbers and texts of batch changes to goods: how a typed minimum is read, what is told
 * after setting it, and what is asked before synchronising.
 */
import { expect, it } from 'vitest'
import { getMinimumMsg, typedMinimum } from './minimum'
import { overwriteQuestion } from './synchronising'

// Other characters are dropped, and the value is capped at 100000. Text without digits gives
// undefined, which differs from a typed 0.
it.each([
  ['12a3', 123],
  ['100001', 100_000],
  ['0', 0],
  ['-', undefined],
])('reads the minimum "%s" as %s', (typed, minimum) => {
  expect(typedMinimum(typed)).toBe(minimum)
})

it.each([
  [0, 0, '设置成功'],
  [0, 2, '其中 4 件单品的起订量调整成功，但有 2 件单品还未上架无法调整起订量'],
  [1, 0, '其中 5 件单品的起订量调整成功，但有 1 件单品正在参加秒杀活动无法调整起订量'],
  [1, 2, '但有 1 件单品正在参加秒杀活动调整起订量，2 件单品还未上架，无法调整起订量'],
])('tells of %d SKUs in a flash sale and %d never listed', (inFlashSale, neverListed, told) => {
  // Of 6 SKUs, 2 never listed leave 4 adjusted, and 1 in a flash sale leaves 5.
  const counts = { totalCount: 3, pickGoodsNum: 3, pickGoodsSkuNum: 6 }
  const message = getMinimumMsg({
    ...counts,
    flashSaleGoodsNum: inFlashSale,
    neverOnSaleNum: neverListed,
  })
  expect(message).toContain(told)
})

// An empty synType stands for all five parts.
it.each([
  ['', '基本信息,单品价格,规格参数,商品相册,图文详情，您的'],
  ['weight', '店铺商品的商品重量，您的'],
  ['detailInfo,skuInfo', '店铺商品的规格参数，图文详情，您的'],
])('before "%s" is synchronised everywhere, names it', (synType, named) => {
  expect(overwriteQuestion(synType)).toContain(named)
})
