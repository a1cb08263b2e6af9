/*
 * Feeds differingAmount the money stored on a return and what its source bears out by now, then
 * flattens the finding into one string of name, stored amount and expected amount. Rows expecting
 * undefined are the tolerated differences.
 */
import { expect, it } from 'vitest'
import { differingAmount } from './sourceNow'

type Money = Parameters<typeof differingAmount>

// Paying 50 on 49.5 passes, as the smaller of paid and due is what must stay within `most`.
// Without `usual`, which then counts as 0, paying back nothing is accepted.
it.each<[string, ...Money, string | undefined]>([
  [
    'pays back what it should',
    { due: 50, paidBack: 40 },
    { due: 50, most: 40, usual: 40 },
    undefined,
  ],
  [
    'pays back too much',
    { due: 50, paidBack: 50 },
    { due: 50, most: 40, usual: 40 },
    '实退 50 → 40',
  ],
  [
    'was rounded up',
    { due: 49.5, paidBack: 50 },
    { due: 49.5, most: 49.5, usual: 49.5 },
    undefined,
  ],
  ['leaves a credit', { due: 50, paidBack: 0 }, { due: 50, most: 50, usual: 50 }, '实退 0 → 50'],
  ['leaves one on purpose', { due: 50, paidBack: 0 }, { due: 50, most: 50 }, undefined],
  ['lowers a debt by too much', { due: 50, paidBack: 0 }, { due: 40, most: 0 }, '应退金额 50 → 40'],
  [
    'is an exchange that she is to pay for by now',
    { due: 7.2, paidBack: 7.2 },
    { due: -7.8, most: 0, usual: 0 },
    '应退金额 7.2 → -7.8',
  ],
  ['gives less on purpose', { due: 40, paidBack: 40 }, { due: 50, most: 50 }, undefined],
  [
    'collects too little',
    { isDueToShop: true, due: 7, paidBack: 0 },
    { due: 20, most: 20 },
    '应收金额 7 → 20',
  ],
  [
    'is an exchange on credit',
    { isDueToShop: true, due: 7, paidBack: 0 },
    { due: 7, most: 7, usual: 7 },
    undefined,
  ],
])('a return that %s: %j, by now %j, differs in %s', (_, money, now, expected) => {
  const differing = differingAmount(money, now)
  const { name, is, shouldBe } = differing ?? {}
  // With no finding this stays undefined instead of becoming a string.
  expect(differing && `${name} ${is} → ${shouldBe}`).toBe(expected)
})
