/*
 * Checks that generated numbers and barcodes fill gaps without replacing or repeating what is
 * held, which characters a number may have, and how a media list is split for saving.
 */
import { describe, expect, it } from 'vitest'
import { barCodesOf, fillBarCodes, fillGoodsSns, isValidGoodsSn } from './goodsCodes'
import { newSku } from './goodsDraft'
import { handleImgAndVieos } from './goodsRecord'
import { newUnitRow } from '../unitChain'
import { withBarCode } from '../unitPrices'

describe('generated codes', () => {
  it.each([
    [',,', true, 'C,B,A'],
    [',,', false, 'A,B,C'],
    [',typed,', true, 'C,typed,B'],
    [',A,', false, 'B,A,C'],
  ])('numbers fill only the gaps of "%s" (new: %s)', (held, isNew, expected) => {
    // `",typed,"` gives three SKUs. For a new item the free numbers run C, B, A, so the gaps take
    // C and B, and A is left over.
    const skus = held.split(',').map((goodsSn) => ({ ...newSku(), goodsSn }))
    const filled = fillGoodsSns(skus, ['A', 'B', 'C'], isNew)
    expect(filled.map((sku) => sku.goodsSn).join()).toBe(expected)
  })

  it('barcodes fill only the gaps, and skip a code that is held', () => {
    const rows = [newUnitRow(0), newUnitRow(1)]
    // The second SKU holds 2, so 1, 3 and 4 are free: the first SKU takes 1 and 3, and 4 is not
    // used.
    const holding = { ...newSku(), units: withBarCode(withBarCode({}, 0, '2'), 1, 'scanned') }
    const filled = fillBarCodes([newSku(), holding], rows, ['1', '2', '3', '4'])
    expect(barCodesOf(filled, rows)).toEqual(['1', '3', '2', 'scanned'])
  })

  it.each([
    ['货-1/a', true],
    ['a"b', false],
    ["a'b", false],
    ['a😀', false],
  ])('the number %s is valid: %s', (goodsSn, isValid) => {
    expect(isValidGoodsSn(goodsSn)).toBe(isValid)
  })
})

it('saves a leading video apart from the pictures', () => {
  // The reply need not tell how long it is.
  const video = { id: 5, imgId: 9, url: 'frame', sourceId: 8, titleImgUrl: 'frame' }
  // `titleImgUrl` alone marks the first item as a video; its `sourceId` becomes the `videoId`.
  expect(handleImgAndVieos([video, { id: -1, imgId: 7, url: 'a', type: 1 }])).toEqual({
    videos: [{ videoId: 8, mediaId: 5 }],
    imgs: [{ id: -1, imgId: 7, imgUrl: 'a' }],
    previewImg: { imgId: 7, imgUrl: 'a' },
  })
})
