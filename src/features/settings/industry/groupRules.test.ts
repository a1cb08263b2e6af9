/*
 * Checks the messages of both fault finders, `findGroupFault` with whole groups and
 * `findTypingFault` with single texts. Most cases sit right at a limit or mix numbers with text.
 */
import { expect, it } from 'vitest'
import type { ConfigTreeItem } from '@/foundation/session/industry/configTree'
import { findGroupFault, findTypingFault } from './groupRules'

/**
 * Numbering is switched on, since prefix and length are not looked at otherwise.
 */
const numbered = (prefix: string, length: string) => ({
  'goodsSngennerator.enable': true,
  'goodsSngennerator.prefix': prefix,
  'goodsSngennerator.length': length,
})

// "06" fails for its leading zero, though 6 is in range. "ABC" with 126 digits makes 129
// characters, one too many. The text "5" equals the number 5, and an upper limit of 0 still counts
// as given.
it.each([
  [numbered('HX', '6'), ''],
  [numbered('HX', '06'), '数字长度范围为1-128'],
  [numbered('ABC', '126'), '货号过长，货号的最大长度为128个字符。'],
  [{ warnNumberTop: '5', warnNumberLow: 5 }, ''],
  [{ warnNumberTop: 0, warnNumberLow: '5' }, '库存预警上限必须大于下限！'],
  [{ warnNumberTop: '100001' }, '库存预警上限不能大于100000！'],
])('checks the group %o', (values, fault) => {
  const items = Object.entries(values).map(([configKey, trueValue]): ConfigTreeItem => ({
    configKey,
    trueValue,
    configName: '',
    valueType: 'string',
  }))
  expect(findGroupFault(items)).toBe(fault)
})

// 89 and 90 lie on both sides of the limit, and an empty stock limit is allowed.
it.each([
  ['returnGoodValidDay', '89', undefined],
  ['returnGoodValidDay', '90', '请输入正整数且小于90'],
  ['goodsSngennerator.length', '4a', '请输入正整数'],
  ['orderLimitNum', '0', '请输入正整数'],
  ['warnNumberLow', '', undefined],
  ['warnNumberLow', '1.2.3', '请输入正确的格式'],
])('checks %s typed as "%s"', (configKey, text, fault) => {
  expect(findTypingFault({ configKey, valueType: 'number' }, text)).toBe(fault)
})
