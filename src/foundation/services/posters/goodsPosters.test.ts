/*
 * Checks which words the two goods posters print, by searching the shapes as JSON. A layout that
 * offers `arrange` is first laid out for a picture 750 high.
 */
import { expect, it } from 'vitest'
import { shareFlashSaleMainQrCode, shareShopMainQrCode } from './goodsPosters'

it.each([
  ['free shipping', { id: 0 }, true],
  ['a freight template', { id: 3 }, false],
  ['no word of the freight', undefined, false],
])('promises free shipping only where it is known: %s', (_, deliveryFeeTempletVO, isPromised) => {
  for (const poster of [shareShopMainQrCode, shareFlashSaleMainQrCode]) {
    const layout = poster({ defaultPic: 'a.png', deliveryFeeTempletVO })
    const shapes = 'arrange' in layout ? layout.arrange(750).shapes : layout.shapes
    expect(JSON.stringify(shapes).includes('包邮')).toBe(isPromised)
  }
})

it('tells of no retail price where a flash sale has none', () => {
  // The missing retail price counts as 0, which yields no note; the saving of -39 adds none
  // either.
  const layout = shareFlashSaleMainQrCode({ lowestFlashGoodsPrice: 39 })
  const { shapes } = 'arrange' in layout ? layout.arrange(750) : layout
  expect(JSON.stringify(shapes)).not.toContain('零售价')
})
