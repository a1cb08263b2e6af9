/*
 * Runs small hand-made trees through the merging of stored values and through the two lists that a
 * change of industry needs. `treeOf` and `settings` build the input, and `itemsOf` flattens the
 * merged tree for comparison.
 */
import { expect, it } from 'vitest'
import {
  getInitConfigList,
  getSaveSysConfigList,
  itemsOf,
  mergeConfigTree,
  type ConfigSection,
  type ConfigTreeItem,
} from './configTree'

function treeOf(...items: (Partial<ConfigTreeItem> & { configKey: string })[]): ConfigSection[] {
  // The item is spread last, so its own `valueType` replaces 'boolean', as `prefix` needs.
  const configs = items.map((item) => ({ configName: '', valueType: 'boolean', ...item }) as const)
  return [{ name: '', configGroups: [{ groupName: '', type: 1, configs }] }]
}

const prefix = { configKey: 'goodsSngennerator.prefix', valueType: 'string' } as const

// A stored value goes before the default, so '2' turns a boolean off though its default is 1. A
// null falls through to the default, and for the prefix so does the text 'null'.
it.each([
  [{ configKey: 'a', defaultValue: 1 }, '2', false],
  [{ configKey: 'a', defaultValue: 0 }, '1', true],
  [{ configKey: 'a', defaultValue: 1 }, null, true],
  [{ ...prefix, defaultValue: 'A' }, 'null', 'A'],
  [prefix, 'null', ''],
])('takes %j, stored as %j, to be %j', (item, configValue, trueValue) => {
  const merged = mergeConfigTree(treeOf(item), [{ configKey: item.configKey, configValue }])
  expect(itemsOf(merged)).toMatchObject([{ trueValue }])
})

it('does not count an item whose parent is off', () => {
  const tree = treeOf(
    { configKey: 'parent', defaultValue: 0 },
    { configKey: 'child', defaultValue: 1, parentResource: 'parent' },
  )
  const shown = itemsOf(mergeConfigTree(tree, [])).map((item) => item.parentResourceisShow)
  // The child's own value is on by default, yet the parent's 0 hides it.
  expect(shown).toEqual([true, false])
})

const settings = (values: Record<string, number>) =>
  Object.entries(values).map(([configKey, configValue]) => ({ configKey, configValue }))

it("puts an industry's own values in the place of the defaults", () => {
  const defaults = [
    { industryAttribute: '批发', industry: '默认', configlist: settings({ a: 0, b: 0 }) },
    { industryAttribute: '批发', industry: '家纺', configlist: settings({ c: 1, a: 1 }) },
    { industryAttribute: '零售', industry: '家纺', configlist: settings({ b: 1 }) },
  ]
  // `a` keeps its first place but takes the later value 1. The retail row's `b` is ignored.
  expect(getInitConfigList(defaults, '家纺', '批发')).toEqual(settings({ a: 1, b: 0, c: 1 }))
})

it('stores, on a change of industry, what it starts with and takes back what was changed', () => {
  const items = ['untouched', 'changed', 'initial'].map((configKey) => ({
    configKey,
    defaultValue: 0,
  }))
  const tree = mergeConfigTree(treeOf(...items), settings({ changed: 1 }))
  // `untouched` equals its default and is left out, while `changed` goes from 1 back to 0.
  expect(getSaveSysConfigList(tree, settings({ initial: 1 }))).toEqual(
    settings({ changed: 0, initial: 1 }),
  )
})
