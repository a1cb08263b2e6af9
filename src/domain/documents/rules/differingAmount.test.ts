/*
 * Runs a return's money against what it should be by now, and compares the difference, if any, as
 * one line of text. Amounts are written as name, present value and right value.
 */
import { expect, it } from 'vitest'
import { differingAmount } from './differingAmount'

type Money = Parameters<typeof differingAmount>[0]

const ON_PURPOSE = true

// A payout above what is due is capped before it is compared: with 49.5 due, 50 paid counts as
// 49.5 and passes. The flag for purpose excuses only paying too little. A negative due means that
// the client pays, so -7 against -20 is reported with signs turned, as 7 → 20.
it.each<[string, Money, Money, string | undefined, onPurpose?: boolean]>([
  ['pays back what it should', { due: 50, paidOut: 40 }, { due: 50, paidOut: 40 }, undefined],
  ['pays back too much', { due: 50, paidOut: 50 }, { due: 50, paidOut: 40 }, '实退 50 → 40'],
  ['was rounded up', { due: 49.5, paidOut: 50 }, { due: 49.5, paidOut: 49.5 }, undefined],
  ['leaves a credit', { due: 50, paidOut: 0 }, { due: 50, paidOut: 50 }, '实退 0 → 50'],
  [
    'leaves one on purpose',
    { due: 50, paidOut: 0 },
    { due: 50, paidOut: 50 },
    undefined,
    ON_PURPOSE,
  ],
  [
    'lowers a debt by too much',
    { due: 50, paidOut: 0 },
    { due: 40, paidOut: 0 },
    '应退金额 50 → 40',
  ],
  [
    'is an exchange that she is to pay for by now',
    { due: 7.2, paidOut: 7.2 },
    { due: -7.8, paidOut: 0 },
    '应退金额 7.2 → -7.8',
  ],
  [
    'gives less on purpose',
    { due: 40, paidOut: 40 },
    { due: 50, paidOut: 50 },
    undefined,
    ON_PURPOSE,
  ],
  ['collects too little', { due: -7, paidOut: 0 }, { due: -20, paidOut: 0 }, '应收金额 7 → 20'],
  ['is an exchange on credit', { due: -7, paidOut: 0 }, { due: -7, paidOut: 0 }, undefined],
])('a return that %s: %j, by now %j, differs in %s', (_, money, now, expected, isOnPurpose) => {
  const differing = differingAmount(money, now, isOnPurpose)
  const { name, is, shouldBe } = differing ?? {}
  // Where nothing differs, undefined itself is compared, not a text made of undefined parts.
  expect(differing && `${name} ${is} → ${shouldBe}`).toBe(expected)
})
