/*
 * Pins the texts and sums that quantities turn into, above all that surplus decimals are cut and
 * not rounded, and that nothing shows as "-0".
 */
import { expect, test } from 'vitest'
import { floatingPointSum, lbNumberPrecision, toMultiUnit, unitInfoGoodsFilter } from './quantities'

const units = [
  { unitName: '个', rate: 1, main: 1 },
  { unitName: '箱', rate: 12, main: 0 },
  { unitName: '托', rate: 120, main: 0 },
]

// 132.109 is first cut to 132.1; 120 of that make 1托, 12 make 1箱, and 0.1个 is left.
test.each([
  [30, '2箱6个'],
  ['24', '2箱'],
  [-30, '-2箱6个'],
  [132.109, '1托1箱0.1个'],
  [0, '0个'],
  [-0.001, '0个'],
  ['', '无'],
])('%j is spelled %s', (quantity, text) => {
  expect(toMultiUnit(quantity, '个', units)).toBe(text)
})

// Missing units give the bare number, while an empty list still gives the main unit's name. The
// sum is 0.809 before the cut.
test.each<[() => unknown, unknown]>([
  [() => toMultiUnit(3, '个', undefined), '3'],
  [() => toMultiUnit(3, '个', []), '3个'],
  [() => lbNumberPrecision(1.999), '1.99'],
  [() => lbNumberPrecision(-0.9, 0), '0'],
  [() => lbNumberPrecision(null, 2, '--'), '--'],
  [() => floatingPointSum([0.1, 0.7, 0.009]), 0.8],
  [() => unitInfoGoodsFilter(units), '个、箱、托(1:12:120)'],
  [() => unitInfoGoodsFilter(units.slice(0, 1)), '个'],
])('%s gives %j', (show, expected) => {
  expect(show()).toBe(expected)
})
