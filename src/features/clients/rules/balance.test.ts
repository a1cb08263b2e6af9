/*
 * Checks both sides of zero: 0.01 is still a debt, while 0 already counts as a balance.
 */
import { expect, it } from 'vitest'
import { balanceTexts } from './balance'

it.each([
  [0.01, '收款', '总欠款'],
  [0, '充值', '当前余额'],
  [-200, '充值', '当前余额'],
])('offers at a balance of %d: %s', (balance, receiptContent, balanceContent) => {
  expect(balanceTexts(balance)).toMatchObject({ receiptContent, balanceContent })
})
