/*
 * Runs the category helpers over small flat lists, one well formed and one whose parent links form
 * a circle, to show both the order of results and that the walks end.
 */
import { expect, test } from 'vitest'
import {
  getCategoryChildIds,
  getCategoryParent,
  getGoodCategoryIds,
  treeForCategory,
  widestCategory,
} from './categories'

/**
 * Row 9 stands before its parent 7, so a helper that relied on parents coming first would fail.
 */
const rows = [
  { id: 9, pid: 7 },
  { id: 5, pid: 0 },
  { id: 7, pid: 5 },
  { id: 8, pid: 5 },
]
const ring = [
  { id: 1, pid: 2 },
  { id: 2, pid: 1 },
]

test('the tree keeps the order of the list and marks all below the top level', () => {
  expect(treeForCategory(rows)).toMatchObject([
    { id: 5, isLeaf: false, children: [{ id: 7, isLeaf: true, children: [{ id: 9 }] }, { id: 8 }] },
  ])
})

// In the ring, 1 leads to 2 and 2 back to 1, whose children are already handed out, hence "1,2,1".
test.each<[() => unknown, unknown]>([
  [() => getCategoryChildIds(rows, '5'), '5,7,9,8'],
  [() => getCategoryChildIds(rows, 8), '8'],
  [() => getCategoryChildIds(rows, 0), ''],
  [() => getCategoryChildIds(ring, 1), '1,2,1'],
  [() => getCategoryParent(rows, rows[0])?.id, 5],
  [() => getCategoryParent(ring, ring[0]), undefined],
  [() => getGoodCategoryIds({ categoryIds: [3], categoryId: 4 }), [3]],
  [() => getGoodCategoryIds({ categoryIds: [], categoryId: 4 }), [4]],
  [() => getGoodCategoryIds({ categoryId: '-1' }), []],
])('%s', (work, expected) => {
  expect(work()).toEqual(expected)
})

// Row 4 widens to 2 and stops there, because 2 has the sibling 3. Row 1 stays, as no row has the
// id 0.
test('widens a category to its parents for as long as it is an only child', () => {
  const family = [
    { id: 1, pid: 0 },
    { id: 2, pid: 1 },
    { id: 3, pid: 1 },
    { id: 4, pid: 2 },
  ]
  expect(family.map((one) => widestCategory(family, one).id)).toEqual([1, 2, 3, 2])
})
