/*
 * Holds the rules for a group of settings, without any state or calls of its own.
 * `findTypingFault` judges one text by its format, `findGroupFault` compares the fields of a group
 * with each other, and `changedSettings` picks what has to be sent. Values may be switches,
 * numbers or text, so most comparisons first turn them into text with `textOf`.
 */
import type {
  ConfigGroup,
  ConfigTreeItem,
  Setting,
  SettingValue,
} from '@/foundation/session/industry/configTree'
import {
  isLettersAndDigits,
  LONGEST_GOODS_SN,
  MOST_WARNED_STOCK,
} from '../companyConfig/parameters'

const valueOf = (items: ConfigTreeItem[], key: string) =>
  items.find(({ configKey }) => configKey === key)?.trueValue
/**
 * Missing and null values become an empty text, while 0 becomes "0" and so still counts as given.
 */
const textOf = (items: ConfigTreeItem[], key: string) => String(valueOf(items, key) ?? '')

/**
 * Type 2 is active in any case, type 1 follows the value of its first setting, and a type 1 group
 * without settings is inactive.
 */
export const isActive = ({ type, configs }: ConfigGroup) =>
  type === 2 || (type === 1 && Boolean(configs[0]?.trueValue))

/**
 * A parent that is not in the same list hides its item just as one that is switched off does.
 */
export const shownItems = (items: ConfigTreeItem[]) =>
  items.filter(({ parentResource }) => !parentResource || valueOf(items, parentResource))

/**
 * Compares digits as numbers, so "10.2" is newer than "9.8", which plain text order would reverse.
 * Without a minimum version the answer is false.
 */
export const needsNewerApp = ({ minVersion = '' }: ConfigTreeItem, version: string) =>
  minVersion.localeCompare(version, 'en', { numeric: true }) > 0

/** What keeps the group from being saved; empty when nothing does. */
export function findGroupFault(items: ConfigTreeItem[]): string {
  // Kept back until the end, so a fault in the stock limits is reported before an overlong number.
  let tooLong = ''
  if (valueOf(items, 'goodsSngennerator.enable')) {
    const prefix = textOf(items, 'goodsSngennerator.prefix')
    const length = textOf(items, 'goodsSngennerator.length')
    if (!isLettersAndDigits(prefix)) return '货号前缀必须为字母或数字'
    // Refuses an empty text, "0" and leading zeros, so the sum below works with a positive whole
    // number.
    if (!/^[1-9]\d*$/.test(length)) return '数字长度范围为1-128'
    if (prefix.length + Number(length) > LONGEST_GOODS_SN)
      tooLong = '货号过长，货号的最大长度为128个字符。'
  }
  const top = textOf(items, 'warnNumberTop')
  const low = textOf(items, 'warnNumberLow')
  if (Number(top) > MOST_WARNED_STOCK) return '库存预警上限不能大于100000！'
  // Compared as numbers, since as text "9" would be above "10". With either limit empty there is
  // nothing to compare.
  return top && low && Number(top) < Number(low) ? '库存预警上限必须大于下限！' : tooLong
}

/**
 * Accepts an empty text, "5.", ".5" and "5.25", so a number can be typed from left to right, but
 * not a lone point.
 */
const FIGURE = { pattern: /^(\d+\.?\d*|\.\d+)?$/, fault: '请输入正确的格式' }
const COUNT = { pattern: /^([1-9]\d*)?$/, fault: '请输入正整数' }

/**
 * Keys with a format of their own. `returnGoodValidDay` takes 1 to 89 and is the only one that
 * refuses an empty text.
 */
const FORMATS: Record<string, typeof FIGURE> = {
  'goodsSngennerator.length': { pattern: /^\d*$/, fault: '请输入正整数' },
  returnGoodValidDay: { pattern: /^([1-9]|[1-8]\d)$/, fault: '请输入正整数且小于90' },
  warnNumberTop: FIGURE,
  warnNumberLow: FIGURE,
  // With a limit of 0, no order could take a line and no goods a unit.
  orderLimitNum: COUNT,
  unitNumberLimitObjConfigValue: COUNT,
}

export function findTypingFault(
  { configKey, valueType }: Pick<ConfigTreeItem, 'configKey' | 'valueType'>,
  text: string,
) {
  // The key's own format goes before the one for numbers. A setting with neither has no fault,
  // whatever is typed.
  const format = FORMATS[configKey] ?? (valueType === 'number' ? FIGURE : undefined)
  return format?.pattern.test(text) ? undefined : format?.fault
}

export const valuesOf = (items: ConfigTreeItem[]): Record<string, SettingValue | undefined> =>
  Object.fromEntries(items.map(({ configKey, trueValue }) => [configKey, trueValue]))

/** Switches travel as 1 and 0. */
export function changedSettings(edited: ConfigTreeItem[], before: ConfigTreeItem[]): Setting[] {
  // Compared as text, so 5 and "5" are no change. A key that is missing from `before` counts as
  // empty there.
  return edited
    .filter(({ configKey }) => textOf(edited, configKey) !== textOf(before, configKey))
    .map(({ configKey, trueValue }) => ({
      configKey,
      configValue: typeof trueValue === 'boolean' ? Number(trueValue) : trueValue,
    }))
}
