/*
 * Checks the tick rules on one small tree of rights: what a tap changes, when a group counts as
 * partly ticked, and what comes out when two people edit the same role.
 */
import { expect, it } from 'vitest'
import { keepBothTicks } from '@/foundation/platform'
import { idsIn, isPartlyTicked, toggled, wholeRights } from './rightTicks'
import type { RightNode } from './types'

const node = (id: number, ...children: RightNode[]): RightNode => ({ id, name: '', children })
/**
 * The ids 209, 900, 901 and 902 must match the constants in rightTicks, since toggled treats those
 * nodes specially; the other numbers are arbitrary.
 */
const group = node(
  1,
  node(10, node(11), node(12), node(13)),
  node(209, node(21), node(22)),
  node(900, node(901), node(902)),
)

/**
 * Walks from the group down to the id, so for 13 the path is 1, 10, 13; the last is the tapped
 * node and the rest are its ancestors.
 */
function tap(ticks: number[], id: number) {
  const path = [group]
  for (let at = group; at.id !== id; path.push(at))
    at = at.children.find((child) => idsIn([child]).includes(id))!
  return [...toggled(new Set(ticks), path.pop()!, path)].sort((a, b) => a - b)
}

it.each([
  ['a sub-right ticks its right and group', [], 13, [1, 10, 13]],
  ['a right ticks its sub-rights', [], 10, [1, 10, 11, 12, 13]],
  ['unticking leaves the ancestors', [1, 10, 11, 13], 10, [1]],
  ['the second sub-right ticks the first', [], 12, [1, 10, 11, 12]],
  ['the first stays while the second is ticked', [1, 10, 11, 12], 11, [1, 10, 11, 12]],
  ['under the transfer order the second stands alone', [], 22, [1, 22, 209]],
  ['without seeing the parameters one cannot change them', [1, 900, 901, 902], 901, [1, 900]],
])('%s', (_, before, id, after) => expect(tap(before, id)).toEqual(after))

// Ticks 1 and 11 give false because 11 is a sub-right: its right, 10, is not ticked.
it.each([
  [[1, 10], true],
  [idsIn([group]).filter((id) => id !== 22), true],
  [idsIn([group]), false],
  [[1, 11], false],
])('with %j the group is partly ticked: %s', (ticks, isPartly) =>
  expect(isPartlyTicked(new Set(ticks), group)).toBe(isPartly),
)

it.each([
  ['a right that a colleague took stays taken', [1, 10, 11], [1, 10, 11], [1], [1]],
  ['a right that she gave stays given', [1, 10], [1, 10, 11], [1, 10, 13], [1, 10, 11, 13]],
  ['what she ticked brings what is above it', [1, 10], [1, 10, 13], [1], [1, 10, 13]],
  ['what she unticked takes along what is below', [1, 10], [1], [1, 10, 11], [1]],
])('of two people who change a role: %s', async (_, opened, edited, stored, merged) => {
  const laid = await keepBothTicks({}, stored, opened, edited)
  // The expected lists stand in tree order, as wholeRights adds ids depth first.
  const ticks = wholeRights([group], new Set(stored), new Set(laid))
  expect([...ticks]).toEqual(merged)
})
