/*
 * Checks what getCondition makes of a text and of filters. The cases lay a few filters over the
 * empty set and compare just the members they name, so other members of the condition may change
 * without breaking them.
 */
import { expect, it } from 'vitest'
import { getCondition, noShopGoodsFilters, type ShopGoodsFilters } from './shopGoodsQuery'

const conditionOf = (name: string, filters: Partial<ShopGoodsFilters> = {}) =>
  getCondition({ name, isOnSale: '', filters: { ...noShopGoodsFilters(), ...filters } }, '5,7')

it('searches by one text everywhere, and without a text by none', () => {
  expect(conditionOf('纸')).toMatchObject({ commodityName: '纸', goodsSn: '纸', barCode: '纸' })
  // toMatchObject cannot show that a member is absent, so the keys are looked at: an empty name
  // has to leave goodsSn out, not send it as ''.
  expect(Object.keys(conditionOf(''))).not.toContain('goodsSn')
})

it.each([
  [
    { isFlashSale: 0, goodsState: 0 },
    { isFlashSaleGoods: '', goodsIsOnSale: '' },
  ],
  [
    { isBindVideo: 0, isVirtual: 0 },
    { isBindVideo: 0, isVirtual: 0 },
  ],
  [{ label: 'isHot' }, { isBest: 0, isHot: 1, isNew: 0 }],
  [{ price: { min: 0, max: 9 } }, { tradePriceLowRange: '', tradePriceHighRange: 9 }],
  [
    { templet: { id: 0, templetName: '包邮', isDefault: 0, templateType: 0 } },
    { deliveryFeeTempletId: 0 },
  ],
  [{}, { deliveryFeeTempletId: '', visibleLevel: '', categoryIdsStr: '5,7' }],
] as const)('sends %o as %o', (filters, sent) => {
  expect(conditionOf('', filters)).toMatchObject(sent)
})
