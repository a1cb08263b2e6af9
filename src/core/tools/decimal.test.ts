/*
 * Pins down the decimal helpers with a table of calls and exact results, then checks which input
 * makes them throw. The families differ on purpose-built edge cases: `accAdd` turns 'abc' into
 * NaN, while `decimalAdd` throws on it.
 */
import { expect, test } from 'vitest'
import {
  accAdd,
  accDiv,
  accMul,
  accRem,
  accSub,
  calcDetailDiscount,
  calcDetailTruePrice,
  decimalAdd,
  decimalDiv,
  decimalMod,
  decimalMul,
  decimalOp,
  decimalSub,
  getFullValidNum,
  getValidNum,
  setQuantityDecimal,
  unitRate,
} from './decimal'

// Zero places are not treated alike: `accAdd(1.234, 1, 0)` still gives 2.23, whereas
// `decimalAdd(1.2345, 0, 0)` gives 1. `getValidNum` drops the sign and cuts, so -12.345 becomes
// 12.34; `getFullValidNum` keeps the sign.
test.each<[() => unknown, unknown]>([
  [() => accAdd(0.1, 0.2), 0.3],
  [() => accAdd(1.234, 1, 0), 2.23],
  [() => accSub('1.234', null, 3), 1.234],
  [() => accAdd('abc', 1), NaN],
  [() => accMul(0.1, 3), 0.3],
  [() => accMul(null, -5), 0],
  [() => accDiv(0.3, 0.1), 3],
  [() => accDiv(1, 3), 1 / 3],
  [() => accDiv(0, 0), 0],
  [() => accDiv(-5, 0), -Infinity],
  [() => accDiv('abc', 2), 0],
  [() => accRem(-5.5, 2), -1.5],
  [() => accRem(5, 0), NaN],
  [() => decimalAdd(1.005, 0), 1.01],
  [() => decimalAdd(1.2345, 0, 0), 1],
  [() => decimalAdd(NaN, 2.5), 2.5],
  [() => decimalSub(-2.345, ''), -2.35],
  [() => decimalSub(5, 1.23456, '', true), 3.76544],
  [() => decimalMul(1.25, 1.5), 1.875],
  [() => decimalMul(1.25, 1.5, 2), 1.88],
  [() => decimalDiv(2, 3, 2), 0.67],
  [() => decimalMod(-7, 3), -1],
  [() => decimalOp('+', '', 1.5, 2.25, '1'), '4.75'],
  [() => decimalOp('-', 2, 10, 3.333), '6.67'],
  [() => decimalOp('/', null, 1, 3), '0'],
  [() => getValidNum(-12.345), 12.34],
  [() => getValidNum('5.678kg', null, 0), 5.67],
  [() => getValidNum('kg', ''), ''],
  [() => getValidNum(0, 7), 0],
  [() => getValidNum(undefined), 0],
  [() => getFullValidNum(-12.345), -12.34],
  [() => setQuantityDecimal(4.35), 4.35],
  [() => setQuantityDecimal(1.99, 0), 1],
  [() => unitRate(1.1, 12, true), 13.2],
  [() => unitRate(30, 12), 2.5],
  [() => unitRate(30, undefined), 30],
  [() => calcDetailTruePrice(19.9, 85), 16.92],
  [() => calcDetailDiscount(2, 3), 66.67],
  [() => calcDetailDiscount(5, 0), 100],
])('%s gives %s', (calculate, expected) => {
  // `toBe` compares with `Object.is`, so NaN matches NaN and a result of -0 would fail where 0 is
  // expected.
  expect(calculate()).toBe(expected)
})

test('the decimal operations refuse a text that is no number', () => {
  expect(() => decimalAdd('abc', 1)).toThrow('abc')
  // An undefined operand throws here, although an empty text counts as 0 in the table.
  expect(() => decimalOp('+', 2, 1, undefined)).toThrow()
})
