/*
 * Checks how spec values are chosen, refreshed, preselected, moved, searched and validated. The
 * rules take and return plain data, so `value` and `group` build the whole input, and `idsOf` cuts
 * results down to ids where only membership and order matter.
 */
import { expect, test } from 'vitest'
import type { ChosenSpec, SpecValue } from '../types'
import { addValues, refreshValues, startSpec, valueLimit } from './specChoice'
import { filterGroups, findValueProblem, moveValue } from './specDictionary'

/**
 * `more` is spread last, so a test can override any field, even with undefined. By default
 * `showOrder` equals the id, so within one group the sorted order is the order of the ids.
 */
function value(id: number, more: Partial<SpecValue> = {}): SpecValue {
  const plain = { propertyId: 1, groupId: 1, defaultType: 0, status: 1 } as const
  return { ...plain, id, name: `值${id}`, showOrder: id, ...more }
}
const group = (id: number, values: SpecValue[]) => ({ id, propertyId: 1, name: '分组', values })
const idsOf = (values: SpecValue[]) => values.map(({ id }) => id)

// The limit is 600 divided by the product of the other counts, rounded down: 7 * 9 = 63 gives
// 9.52, so 9. A spec without values is skipped and does not make the product 0, so 0 and 30 give
// 600 / 30 = 20.
test.each([
  [[10, 6], 10],
  [[7, 9], 9],
  [[], 600],
  [[0, 30], 20],
])('beside specs of %j values, a spec may take %i', (counts, limit) => {
  const others = counts.map<ChosenSpec>((length, place) => ({
    propertyId: place + 2,
    propertyName: '规格',
    values: Array.from({ length }, (_, id) => value(id)),
  }))
  // Its two values must not enter the product, because the limit is asked for this very spec.
  const own = { propertyId: 1, propertyName: '颜色', values: [value(1), value(2)] }
  expect(valueLimit([own, ...others], 1)).toBe(limit)
})

test('choosing a whole group stops at the limit and keeps what was added, in order', () => {
  // Value 3 is already chosen, so 1, 2 and 4 are missing and 3 - 1 = 2 places are free. 4 is left
  // out, and sorting moves 3 behind the new ones.
  const { values, isLimited } = addValues(
    [value(3)],
    [1, 2, 3, 4].map((id) => value(id)),
    3,
  )
  expect([idsOf(values), isLimited]).toEqual([[1, 2, 3], true])
})

test('of several default values, the last is preselected', () => {
  const groups = [
    group(1, [value(1, { defaultType: 1 })]),
    group(2, [value(2, { defaultType: 1 }), value(3)]),
  ]
  expect(idsOf(startSpec({ id: 1, name: '颜色', defaultType: 0 }, groups).values)).toEqual([2])
})

test('chosen values follow a rename, a new order and a deletion', () => {
  const now = [value(3), value(1, { name: '大红' })]
  // Without `before`, a chosen value that a filled dictionary lacks counts as deleted, so 2 goes.
  // 4 is listed but was not chosen, and the order is that of the dictionary.
  expect(refreshValues([value(1), value(2), value(3)], [group(1, [...now, value(4)])])).toEqual(now)
})

test('chosen values of a spec without groups stay, also when it gets its first', () => {
  const chosen = [value(1), value(2)]
  expect(refreshValues(chosen, [])).toEqual(chosen)
  // An empty `before` says that neither value was ever listed, so their absence now is no
  // deletion. In the next case 1 was listed and goes, while 2 stays.
  expect(refreshValues(chosen, [group(1, [value(3)])], [])).toEqual(chosen)
  expect(refreshValues(chosen, [], [group(1, [value(1)])])).toEqual([value(2)])
})

// The target is a place in the list after the value is taken out: without 1 the list is 2, 3, 4,
// and place 2 lies between 3 and 4.
test.each([
  [0, 2, [2, 3, 1, 4]],
  [3, 0, [4, 1, 2, 3]],
])('moving a value from %i to %i leaves the order numbers in their places', (from, to, ids) => {
  const moved = moveValue(
    [1, 2, 3, 4].map((id) => value(id, { showOrder: id * 10 })),
    from,
    to,
  )
  expect(idsOf(moved)).toEqual(ids)
  expect(moved.map(({ showOrder }) => showOrder)).toEqual([10, 20, 30, 40])
})

test('the search ignores letter case and hides groups without a match', () => {
  const large = value(1, { name: 'XL' })
  const groups = [group(1, [large, value(2)]), group(2, [value(3)])]
  expect(filterGroups(groups, 'xl')).toEqual([group(1, [large])])
})

// The first row breaks two rules, which fixes that the default check comes before the one for an
// empty name. Group 0 is a valid group; only undefined counts as none.
test.each<[Partial<SpecValue>, string | undefined]>([
  [{ defaultType: 1, status: 0, name: '' }, '默认规格值不可以停用'],
  [{ groupId: undefined }, '规格分组不能为空'],
  [{ name: '' }, '规格值不能为空'],
  [{ name: "5'" }, '规格值不能包含特殊字符'],
  [{ name: '红😀' }, '规格值不能包含特殊字符'],
  [{ groupId: 0 }, undefined],
])('a value with %j: %s', (changes, problem) => {
  expect(findValueProblem(value(1, changes))).toBe(problem)
})
