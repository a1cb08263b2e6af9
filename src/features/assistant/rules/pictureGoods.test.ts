/*
 * Tests the price text, the sorting of search results and the upload notice.
 */
import { expect, it } from 'vitest'
import { getGoodsPrice, sortResults, uploadNotice } from './pictureGoods'

// A lowest price of 0 still makes a range, while equal ends fall back to the trade price.
it.each([
  [{ tradePrice: 12, skuMinTradePrice: 10, skuMaxTradePrice: 25 }, '¥10.00~25.00'],
  [{ tradePrice: 12, skuMinTradePrice: 0, skuMaxTradePrice: 25 }, '¥0.00~25.00'],
  [{ tradePrice: 12, skuMinTradePrice: 10, skuMaxTradePrice: 10 }, '¥12.00'],
  [{ tradePrice: 12 }, '¥12.00'],
])('writes the price of %o', (goods, text) => {
  expect(getGoodsPrice(goods)).toBe(text)
})

/**
 * Chosen so that wrong comparisons show: as text, 100 would come before 9, and a capital B sorts
 * before a small a.
 */
const found = [
  { spuName: 'b', tradePrice: 9 },
  { spuName: 'B', tradePrice: 10 },
  { spuName: 'a', tradePrice: 100 },
]

it.each([
  ['', '', 'bBa'],
  ['spuName', 'asc', 'Bab'],
  ['spuName', 'desc', 'baB'],
  ['tradePrice', 'desc', 'aBb'],
] as const)('sorts by "%s" %s', (sidx, sord, names) => {
  expect(
    sortResults(found, { sidx, sord })
      .map(({ spuName }) => spuName)
      .join(''),
  ).toBe(names)
})

// Covers some, all and none of the goods lacking a picture.
it.each([
  [10, 3, /^3个商品因缺少图片上传失败，7个商品图片正在上传中/],
  [2, 2, /^2个商品因缺少图片上传失败$/],
  [2, 0, /^2个商品图片正在上传中/],
])('tells of an upload of %i goods, %i without a picture', (count, lacking, text) => {
  expect(uploadNotice(count, lacking)).toMatch(text)
})
