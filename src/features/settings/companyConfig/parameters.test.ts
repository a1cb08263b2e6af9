/*
 * Checks the rules between the stored list of texts and the values that the settings page edits:
 * reading, writing back, finding faults and shaping the credit rule. The cases are mostly tables,
 * each row giving the input and the expected result.
 */
import { expect, it } from 'vitest'
import {
  findBatchFault,
  findGoodsFault,
  hasStoreOutChanged,
  type Parameters,
  sampleBatchSn,
  toEntries,
  toGeneralRule,
  toParameters,
} from './parameters'

const entries = (values: Record<string, string>) =>
  Object.entries(values).map(([configKey, configValue]) => ({ configKey, configValue }))

it('writes each "off" its own way, and leaves alone what was not changed', () => {
  const stored = entries({
    snlistEnable: '1',
    salesDefaultCustomer: 'newerChoice',
    orderLimitNum: '7',
  })
  const before = toParameters(stored)
  const edited = { ...before, snlistEnable: false, saleNegativeStore: false }
  const sent = Object.fromEntries(
    toEntries(edited, before, stored).map((entry) => [entry.configKey, entry.configValue]),
  )
  // `snlistEnable` and `saleNegativeStore` are edited to off. `showStoreOutPrice` and `skuEnable`
  // were neither stored nor edited, and still go out with their usual values. 'newerChoice'
  // returns exactly as stored.
  expect(sent).toMatchObject({
    snlistEnable: '2',
    saleNegativeStore: '2',
    showStoreOutPrice: '2',
    skuEnable: '0',
    salesDefaultCustomer: 'newerChoice',
  })
  // `orderLimitNum` is not among the keys that the page edits, so a save must not send it.
  expect(sent).not.toHaveProperty('orderLimitNum')
  // Never stored and not changed, so it is left out and goes on following the company's trade.
  expect(sent).not.toHaveProperty('activityAssistant')
})

// Kind 2 turns the assistant on only while nothing is stored; the stored '0' in the last row wins
// over it.
it.each([
  [1, {}, false],
  [2, {}, true],
  [2, { activityAssistant: '0' }, false],
])('a company of the kind %d that stored %j has the assistant: %s', (kind, stored, isOn) => {
  expect(toParameters(entries(stored), kind).activityAssistant).toBe(isOn)
})

const numbered = (prefix: string, length: string, enable = true) => ({
  'goodsSngennerator.enable': enable,
  'goodsSngennerator.prefix': prefix,
  'goodsSngennerator.length': length,
})

// Equal limits such as 0 and 0 already fail. '08' fails for its leading zero, and 128 is the last
// length that passes. A fault in the numbering is ignored when numbering is off or not shown.
it.each<[Partial<Parameters>, string | undefined, showsGoodsSn?: boolean]>([
  [{ warnNumberLow: 0, warnNumberTop: 0 }, '库存预警上限必须大于下限！'],
  [{ warnNumberTop: 3 }, undefined],
  [{ warnNumberLow: -1 }, '库存预警下限不能小于0！'],
  [{ warnNumberTop: 100_001 }, '库存预警上限不能大于100000！'],
  [numbered('A-', '5'), '前缀必须由字母或数字组成！'],
  [numbered('A-', '5', false), undefined],
  [numbered('', '08'), '数字长度必须是小于等于128的正整数！'],
  [numbered('', '129'), '数字长度必须是小于等于128的正整数！'],
  [numbered('', '128'), undefined],
  [numbered('', ''), undefined, false],
])('checks %o', (values, fault, showsGoodsSn = true) => {
  expect(findGoodsFault({ ...toParameters([]), ...values }, showsGoodsSn)).toBe(fault)
})

// The length includes the prefix: 'PC' with 6 leaves four digits, hence 0001, and with 2 leaves
// none. A sample is built even for a format that has a fault.
it.each([
  ['PC', 6, undefined, 'PC0001'],
  ['PC', 2, undefined, 'PC'],
  [undefined, 1, undefined, '1'],
  ['批', 3, '前缀输入内容只能为字母或数字', '批01'],
  ['PC', undefined, '请输入前缀长度', 'PC'],
  ['PC', 0, '前缀长度不能为0', 'PC'],
])('knows the batch format %s of %s signs', (prefix, length, fault, sample) => {
  const format = { enable: 2, prefix, length }
  expect([findBatchFault(format), sampleBatchSn(format)]).toEqual([fault, sample])
})

it('sends only what a credit rule uses, and none while credit periods are off', () => {
  const rule = { creditPeriodMode: 2, creditPeriodDays: 30, creditPeriodMonths: null }
  // The months are dropped, because a rule by fixed days does not use them.
  expect(toGeneralRule(rule, true)).toEqual({
    creditPeriodMode: 2,
    creditPeriodDays: 30,
    clientId: 0,
  })
  expect(toGeneralRule(rule, false)).toEqual({ creditPeriodMode: 0, clientId: 0 })
})

// A switch that was never stored counts as off, so '0' is no change but '1' is. A list that lacks
// it afterwards never asks.
it.each([
  ['0', '1', true],
  ['1', '1', false],
  [undefined, '0', false],
  [undefined, '1', true],
  ['1', undefined, false],
])('store-out from %s to %s asks for a sign-in: %s', (before, after, asks) => {
  const list = (value?: string) => entries(value ? { woutOrWinStore: value } : {})
  expect(hasStoreOutChanged(list(before), list(after))).toBe(asks)
})
