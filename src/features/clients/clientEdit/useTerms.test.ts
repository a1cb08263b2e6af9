/*
 * Checks that a client whose own mode is 0 reads as under the company's 30-day rule until a
 * dedicated rule exists, and that hers is then shown instead.
 */
import { expect, it } from 'vitest'
import { effectScope } from 'vue'
import { useTerms } from './useTerms'

it.each([
  [false, '通用账期'],
  [true, '关闭'],
])('with a rule of her own: %s, the credit period reads %s', (dedicatedRuleExists, text) => {
  const client = {
    clientName: '甲',
    creditPeriodMode: 0,
    creditPeriodInfo: { dedicatedRuleExists, dedicatedRuleMode: 0 },
  }
  const generalRule = { creditPeriodMode: 2, creditPeriodDays: 30 }
  const terms = effectScope().run(() =>
    useTerms(client, { generalRule, noEditDefaultDiscount: false }),
  )
  expect(terms?.creditPeriod.value.text).toBe(text)
})
