/*
 * Checks what a goods row becomes for printing: nothing without a commodityId, its own goodsSn
 * without specs, and otherwise defaultGoodsSn with a price range where there is one.
 */
import { expect, it } from 'vitest'
import type { ShopGoodsRow } from '../types'
import { processingPrintData } from './printRows'

/**
 * The two numbers differ, so a result shows which of them was taken.
 */
const row = (change: Partial<ShopGoodsRow>): ShopGoodsRow => ({
  goodsId: 1,
  spuId: 1,
  commodityId: 50_001,
  isOnSale: 1,
  skuEnable: 0,
  goodsSn: 'A',
  defaultGoodsSn: 'B',
  goodsName: '',
  defaultPic: '',
  number: 0,
  visibleLevel: 0,
  commoditySkuList: [{ price: 9 }],
  isBest: 0,
  isHot: 0,
  isNew: 0,
  imgUrl: '',
  spuImgUrl: '',
  categoryId: 0,
  categoryIds: [],
  deliveryFeeTempletId: 0,
  ...change,
})
/**
 * Prices of 9 and 9 give no range, nor does an empty list.
 */
const prices = (...list: number[]) => list.map((price) => ({ price }))

it.each([
  [row({}), [{ goodsSn: 'A' }]],
  [row({ commodityId: undefined }), []],
  [row({ skuEnable: 1, commoditySkuList: prices(9, 9) }), [{ goodsSn: 'B', times: 1 }]],
  [row({ skuEnable: 1, commoditySkuList: [] }), [{ goodsSn: 'B', times: 1 }]],
  [
    row({ skuEnable: 1, commoditySkuList: prices(12, 9, 15) }),
    [{ goodsSn: 'B', times: 1, skuMinTradePrice: 9, skuMaxTradePrice: 15 }],
  ],
])('prints %o as %o', (goods, printed) => {
  expect(processingPrintData([goods])).toEqual(printed)
})
