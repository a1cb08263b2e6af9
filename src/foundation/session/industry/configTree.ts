export type SettingValue = string | number | boolean | null

export interface Setting {
  configKey?: string | null
  configValue?: SettingValue
  defaultValue?: SettingValue
}

export interface ConfigTreeItem extends Setting {
  configKey: string
  configName: string
  valueType: 'boolean' | 'string' | 'number' | 'checklist'
  /** The key of an earlier item of the group, which must be on for this one to count. */
  parentResource?: string
  checkListItems?: { value: SettingValue; text: string }[]
  /** Older versions of the app may not change it. */
  minVersion?: string
  /** The value in force, once the company's values have been merged in. */
  trueValue?: SettingValue
  parentResourceisShow?: boolean
}

export interface ConfigGroup {
  groupName: string
  /** 1 shows as on when its first item is, 2 always. */
  type: 1 | 2
  groupDescription?: string
  configs: ConfigTreeItem[]
}

export interface ConfigSection {
  name: string
  configGroups: ConfigGroup[]
}

/** The settings with which a company of an industry starts. */
export interface IndustryDefaults {
  industryAttribute: string
  /** "默认" holds for every industry of the attribute. */
  industry: string
  configlist: Setting[]
}

const PREFIX_KEY = 'goodsSngennerator.prefix'

/** Older clients stored a missing prefix as one of these texts. */
const NO_PREFIX = ['', 'null', 'undefined']

function valueInForce(item: ConfigTreeItem, { configValue, defaultValue }: Setting) {
  const candidates = [configValue, defaultValue, item.defaultValue]
  if (item.configKey === PREFIX_KEY) {
    return candidates.find((value) => !NO_PREFIX.includes(String(value))) ?? ''
  }
  const value = candidates.find((candidate) => candidate != null)
  return item.valueType === 'boolean' ? ['1', 'true'].includes(String(value)) : value
}

function mergeGroup(items: ConfigTreeItem[], stored: readonly Setting[]): ConfigTreeItem[] {
  const merged = items.map((item) => {
    const own = stored.find(({ configKey }) => configKey === item.configKey)
    return { ...item, trueValue: valueInForce(item, own ?? item) }
  })
  const isOn = (key: string) => merged.some((item) => item.configKey === key && item.trueValue)
  return merged.map((item) => ({
    ...item,
    parentResourceisShow: !item.parentResource || isOn(item.parentResource),
  }))
}

/** A copy of the tree in which every item has the value that holds for the company. */
export function mergeConfigTree(
  tree: ConfigSection[],
  stored: readonly Setting[],
): ConfigSection[] {
  return tree.map((section) => ({
    ...section,
    configGroups: section.configGroups.map((group) => ({
      ...group,
      configs: mergeGroup(group.configs, stored),
    })),
  }))
}

export function itemsOf(tree: ConfigSection[]): ConfigTreeItem[] {
  return tree.flatMap((section) => section.configGroups).flatMap((group) => group.configs)
}

/** The attribute's defaults, with the industry's own values in their place or after them. */
export function getInitConfigList(
  defaults: IndustryDefaults[],
  industry: string,
  industryAttribute: string,
): Setting[] {
  const listOf = (name: string) =>
    defaults.findLast((row) => row.industryAttribute === industryAttribute && row.industry === name)
      ?.configlist ?? []
  const settings = [...listOf('默认'), ...listOf(industry)]
  return [...new Map(settings.map((setting) => [setting.configKey, setting])).values()]
}

/** What a company must store when it changes to an industry that starts with `initial`. */
export function getSaveSysConfigList(tree: ConfigSection[], initial: Setting[]): Setting[] {
  const asText = (value?: SettingValue) =>
    String(typeof value === 'boolean' ? Number(value) : (value ?? ''))
  return itemsOf(tree).flatMap(({ configKey, trueValue, defaultValue }) => {
    const start = initial.find((setting) => setting.configKey === configKey)
    if (asText(start ? start.configValue : trueValue) === asText(defaultValue)) return []
    return { configKey, configValue: start?.configValue ?? defaultValue ?? '' }
  })
}
