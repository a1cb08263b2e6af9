/*
 * Checks reading goods code, weight and amount out of scale codes by a layout string. The figures
 * are located from the right end, and the goods code is what remains after the leading F digits,
 * so its length may differ from the number of W letters.
 */
import { expect, test } from 'vitest'
import {
  getElectronicWeightCodeAmount,
  getElectronicWeightCodeQuantity,
  isEectronicScaleCode,
  searchEectronicScaleCode,
} from './scaleCodes'

const scale = (bacodeType: string) => ({
  enable: '1',
  bacodeType,
  amountPrecision: 2,
  weightPrecision: 3,
})
const byAmount = scale('FFWWWWWEEEEEC')

test('a scale code needs the setting and its check digit', () => {
  // The setting may be text or a number; only 1 enables it.
  expect(isEectronicScaleCode('2012345025424', byAmount)).toBe(true)
  expect(isEectronicScaleCode('201234502542102106', byAmount)).toBe(true)
  expect(isEectronicScaleCode('2012345025425', byAmount)).toBe(false)
  expect(isEectronicScaleCode('2012345025424', { ...byAmount, enable: 2 })).toBe(false)
  expect(isEectronicScaleCode('2012345025424')).toBe(false)
})

// 25.42 at price 3 is 8.473, rounded to 8.47. A weight wins over an amount and is cut: 0.259 gives
// 0.25. The last code has two digits fewer than its layout, so its goods code is just 123.
test.each([
  ['FFWWWWWEEEEEC', '2012345025424', '12345', 8.47],
  ['FFWWWWWEEEEENNNNNC', '201234502542102106', '12345', 10.21],
  ['FWWWWWWNNNNNEEEEEC', '212345600259025420', '123456', 0.25],
  ['FFWWWWWNNNNNC', '20123015000', '123', 1.5],
])('by %s the code %s is goods %s, quantity %d', (layout, code, goodsCode, quantity) => {
  expect(searchEectronicScaleCode(code, scale(layout))).toBe(goodsCode)
  expect(getElectronicWeightCodeQuantity(code, 3, scale(layout))).toEqual({ quantity })
})

test.each([
  ['FFWWWWWEEEEENNNNNC', '201234502542102106', 25.42],
  ['FWWWWWWNNNNNEEEEEC', '212345600259025420', 25.42],
  ['FFWWWWWEEEEEC', '2012345025424', 25.42],
  ['FFWWWWWNNNNNC', '20123015000', undefined],
])('by %s the code %s sets the amount %s', (layout, code, amount) => {
  expect(getElectronicWeightCodeAmount(code, scale(layout))).toBe(amount)
})

// A zero price is caught before the division; a zero amount divides normally and fails afterwards.
test.each([
  ['2012345025424', 0, '单价为0'],
  ['2012345000000', 3, '数量为0'],
])('%s at the price %d adds no line: %s', (code, price, reason) => {
  expect(getElectronicWeightCodeQuantity(code, price, byAmount)).toEqual({
    quantity: 0,
    message: expect.stringContaining(reason),
  })
})
