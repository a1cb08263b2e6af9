/*
 * Checks the texts about a client's last purchase, her debt limit and her credit period, above all
 * at the edges where one text gives way to another.
 */
import { expect, it } from 'vitest'
import type { Client } from '../types'
import {
  clientDedicatedCreditPeriodSummaryText,
  getClientDebtLimitInform,
  formatMsgTime,
  lastPurchaseText,
} from './clientTexts'

/**
 * A date and time without an offset is read as local time, so the cases do not depend on the time
 * zone.
 */
const at = (text: string) => new Date(text).getTime()

// With `now` a minute past midnight on 1 April, 23:59 the evening before is two minutes ago and
// yet one day. 1 January is 90 midnights back and the first to be long ago; a later day reads as
// today.
it.each([
  [undefined, '未购买过', false, '未购买过'],
  [at('2025-04-01T18:00'), '今天', false, '今天'],
  [at('2025-04-09T08:00'), '今天', false, '今天'],
  [at('2025-03-31T23:59'), '1天前', false, '1天（2025-3-31）'],
  [at('2025-01-02T00:00'), '89天前', false, '89天（2025-1-2）'],
  [at('2025-01-01T23:59'), '90天前', true, '90天（2025-1-1）'],
])('counts the midnights since a purchase at %s', (time, text, isLongAgo, withDate) => {
  const now = at('2025-04-01T00:01')
  expect(formatMsgTime(time, now)).toEqual({ text, isLongAgo })
  expect(lastPurchaseText(time, now)).toBe(withDate)
})

// A limit of 0 is one of her own and hides the company's.
it.each([
  [0, 500, '¥0.00'],
  [null, 0, '默认系统配置中的额度:¥0.00'],
  [null, undefined, '未设置'],
])('shows her limit %s beside the company’s %s', (own, ofCompany, text) => {
  expect(getClientDebtLimitInform(own, ofCompany)).toBe(text)
})

it.each<[boolean, number, Partial<Client>, string]>([
  [false, 2, { creditPeriodMode: 2, creditPeriodDays: 30 }, '未设置'],
  [true, 1, { creditPeriodMode: 2, creditPeriodDays: 30 }, '未设置'],
  [true, 2, { creditPeriodMode: 2, creditPeriodDays: 30 }, '单据日期后30天'],
  [true, 2, { creditPeriodMode: 2 }, '未设置'],
  [true, 0, { creditPeriodMode: 0 }, '关闭'],
])(
  'names only a credit period of her own (%s, %s)',
  (dedicatedRuleExists, dedicatedRuleMode, rule, text) => {
    const creditPeriodInfo = { dedicatedRuleExists, dedicatedRuleMode }
    expect(clientDedicatedCreditPeriodSummaryText({ ...rule, creditPeriodInfo })).toBe(text)
  },
)
