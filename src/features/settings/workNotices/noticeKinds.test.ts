/*
 * Checks how typed days are limited and cut to whole numbers, and how titles are looked up.
 */
import { expect, it } from 'vitest'
import { checkedDays, noticeTitle } from './noticeKinds'

it.each([
  [-5, 0, '天数不能少于0'],
  [100_000, 99_999, '天数不能大于99999'],
  [12.7, 12, undefined],
  [null, null, undefined],
])('%s days become %s', (typed, days, problem) => {
  // `toEqual` ignores undefined properties, so a result without `problem` matches too.
  expect(checkedDays(typed)).toEqual({ days, problem })
})

it('titles a kind only among the notices that it belongs to', () => {
  expect(noticeTitle(2, 7)).toBe('客户流失通知')
  expect(noticeTitle(1, 7)).toBe('')
})
