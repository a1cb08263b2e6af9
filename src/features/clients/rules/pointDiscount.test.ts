/*
 * Checks which discount a points rule gives: the one by level wins, and the uniform one needs two
 * switches.
 */
import { expect, it } from 'vitest'
import { levelDiscount, ruleDiscount } from './pointDiscount'
import { toLevels } from './pointRule'

const pointRule = {
  discountState: 1,
  defaultDiscountState: 1,
  uniformDiscountState: 1,
  defaultDiscount: 88,
}
/**
 * `toLevels` puts 1000 before 500, which `levelDiscount` relies on: in the typed order, 1200
 * points would stop at 500 and get 95.
 */
const clientItemPoints = toLevels([
  { minPoint: 500, discount: 95 },
  { minPoint: 1000, discount: 90 },
])

it.each([
  [100, 100],
  [500, 95],
  [1200, 90],
])('gives %i points the discount %i, before any uniform one', (score, matchDiscount) => {
  expect(ruleDiscount(pointRule, levelDiscount(clientItemPoints, score))).toMatchObject({
    matchDiscount,
  })
})

it('has a uniform discount only with both its switches on', () => {
  const uniform = { ...pointRule, discountState: 0 }
  expect(ruleDiscount(uniform, 100)?.matchDiscount).toBe(88)
  expect(ruleDiscount({ ...uniform, uniformDiscountState: 0 }, 100)).toBeUndefined()
})
