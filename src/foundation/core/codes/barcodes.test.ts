/*
 * Pins the barcode rules with tables of codes, among them the cases where a valid check digit and
 * the retail form disagree.
 */
import { expect, test } from 'vitest'
import {
  getNextEan13Code,
  isEanBarcode,
  isPayCode,
  plainCode,
  validateGBCode,
  withoutPayCodes,
} from './barcodes'

// 6901234567893 fails the check, since 690123456789 sums to 128 and needs a 2, yet has the retail
// form, which looks only at length and first digit.
test.each([
  ['6901234567892', true, true],
  ['6901234567893', false, true],
  ['96385074', true, true],
  ['4006381333931', true, true],
  ['2012345025424', true, false],
  ['690123456789x', false, false],
  ['', false, false],
])('%j is an EAN: %s, of the retail form: %s', (code, isEan, isRetail) => {
  expect([isEanBarcode(code), validateGBCode(code)]).toEqual([isEan, isRetail])
})

test('of a typed code only digits and letters become ASCII', () => {
  expect(plainCode('６９０１－ａＺ（红）')).toBe('6901－aZ（红）')
})

// The first row passes through Number as 1, becomes 2, and is padded to twelve digits again before
// its check digit 4 is added.
test.each([
  ['0000000000017', '0000000000024'],
  ['6901234567892', '6901234567908'],
  ['', ''],
])('%j is followed by %j', (code, next) => {
  expect(getNextEan13Code(code)).toBe(next)
})

// 2512345678901 begins like a payment code but has only 13 digits, where that pattern wants at
// least 16.
test.each([
  ['134567890123456789', true],
  ['287654321098765432', true],
  ['6901234567892', false],
  ['2512345678901', false],
])('tells whether %s is a payment code', (code, expected) => {
  expect(isPayCode(code)).toBe(expected)
  expect(withoutPayCodes(`?barCode=${code}&page=1`).includes(code)).toBe(!expected)
})
