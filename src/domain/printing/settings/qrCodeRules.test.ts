/*
 * Checks the rules that edit, convert and compare QR code settings, without storage or a back end.
 * The settings are plain objects, and the editing functions change them in place, so the steps of
 * the first test build on each other.
 */
import { expect, test } from 'vitest'
import { ORDER_CODE } from '../layout/qrCodes'
import {
  addAlbumCode,
  addOrderCode,
  emptySetting,
  fromQrcodeShops,
  needsShortLink,
  removeCode,
  initializeQRCode,
  toOrderQrcode,
  toQrcodeShops,
  withPictureOf,
} from './qrCodeRules'

test('the ready-made codes get captions only beside each other', () => {
  // Both lists start empty because emptySetting holds one blank code, which would count as a
  // neighbour and bring out the caption.
  const setting = { ...emptySetting(), text: [], qrCodedescrip: [] }
  addOrderCode(setting)
  expect(setting.qrCodedescrip).toEqual([''])
  // Adding the album also gives the order code the caption it went without while it stood alone.
  addAlbumCode(setting, 'album')
  expect(setting).toMatchObject({
    text: [ORDER_CODE, 'album'],
    qrCodedescrip: ['查看销售单', '扫码看商品'],
  })
  removeCode(setting, 1)
  expect(setting).toMatchObject({ text: [ORDER_CODE], qrCodedescrip: [''] })
})

// The sale seed is enabled and yields its three codes. The other seed is switched off, so
// toOrderQrcode returns an empty object without a codeList.
test.each([true, false])('a setting comes back from the back end as it was saved', (isSale) => {
  const setting = initializeQRCode(isSale, { album: 'album', shop: 'shop' })
  expect(fromQrcodeShops(toQrcodeShops(1, setting))).toEqual(setting)
  expect(toOrderQrcode(setting).codeList?.length).toBe(isSale ? 3 : undefined)
})

test('a picture outlives a rebuild only while it shows the same codes', () => {
  const rebuilt = { ...emptySetting(), enable: true, text: ['a', 'b'] }
  const before = { ...rebuilt, imgUrl: 'codes.jpg' }
  expect(withPictureOf(before, rebuilt).imgUrl).toBe('codes.jpg')
  expect(withPictureOf(before, { ...rebuilt, text: ['a', 'c'] }).imgUrl).toBeNull()
})

// The limit is 60 characters: a link of 61 is shortened, one of exactly 60 is not.
test.each([
  ['https://'.padEnd(61, 'a'), true],
  ['https://'.padEnd(60, 'a'), false],
  ['https://pay.example/'.padEnd(100, 'a'), false],
  ['a'.repeat(70), false],
])('%s needs a short link: %s', (link, expected) => {
  expect(needsShortLink(link, ['pay.example'])).toBe(expected)
})
