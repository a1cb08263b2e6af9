/*
 * Checks the level text, above all that dividing the discount by ten leaves 98.5 as 9.85, without
 * stray digits.
 */
import { expect, it } from 'vitest'
import { levelText } from './levelText'

it.each([
  [{ memberName: 'A', minPoint: 1000, discount: 85 }, 'A会员---1000积分,享8.5折'],
  [{ memberName: '', minPoint: 0, discount: 98.5 }, '会员---0积分,享9.85折'],
  [{ memberName: '', minPoint: 9, discount: 90 }, '会员---9积分,享9折'],
])('%j reads %s', (level, text) => {
  expect(levelText(level)).toBe(text)
})
