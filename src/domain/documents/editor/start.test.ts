/*
 * Checks which kinds of unsaved work are offered before each way of starting an editor.
 */
import { expect, it } from 'vitest'
import { isOffered, startOf } from './start'

/**
 * `order` has no number, so it never matches a saved document. Only `paidPerhaps` is charged,
 * which lets it through before a copy.
 */
const LEFT = {
  order: {},
  paidPerhaps: { isCharged: true, saved: { id: 1, ordersSn: 'XS1' } },
  changes: { saved: { id: 1, ordersSn: 'XS1' } },
}

it.each([
  ['a new document', startOf(), ['order', 'paidPerhaps', 'changes']],
  ['a copy', startOf(undefined, { goodsGroup: [] }), ['paidPerhaps']],
  ['the saved one itself', startOf('XS1'), ['paidPerhaps', 'changes']],
  ['another saved one', startOf('XS2'), []],
])('before %s, the user is asked about what concerns it', (_, start, asked) => {
  const offered = Object.entries(LEFT).filter(([, backup]) => isOffered(backup, start))
  expect(offered.map(([name]) => name)).toEqual(asked)
})
