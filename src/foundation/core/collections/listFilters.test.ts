/*
 * Checks the filters behind choice lists, category trees, spec values and order lines, each with
 * the smallest list that shows its rule.
 */
import { expect, test } from 'vitest'
import {
  categoryTreeFilterById,
  filterSpecValueByName,
  mulSpecListFilter,
  multilineGoodsFilter,
  typeFormat,
} from './listFilters'

test('a code is named whether it comes as a number or as a text', () => {
  const choices = [{ val: '2', text: '现金' }]
  expect([typeFormat(2, choices), typeFormat(3, choices)]).toEqual(['现金', ''])
})

test('a category is shown with its whole top-level branch', () => {
  const tree = [{ id: 1 }, { id: 2, children: [{ id: 3, children: [{ id: 4 }] }] }]
  // Category 4 lies two levels below 2, so the whole node 2 is returned, the very object of the
  // tree.
  expect(categoryTreeFilterById(tree, 4)).toEqual([tree[1]])
  expect(categoryTreeFilterById(tree, '')).toEqual(tree)
})

test('a search keeps the matching spec values of the groups that have any', () => {
  // The search ignores letter case, and a group without specs drops out like one without a match.
  const groups = [{ specs: [{ name: 'XL' }, { name: 'M' }] }, { specs: [{ name: '红' }] }, {}]
  expect(filterSpecValueByName(groups, 'xl')).toEqual([{ specs: [{ name: 'XL' }] }])
})

test('goods on several lines are listed by their first', () => {
  const lines = ['A', 'B', 'A'].map((goodsSn, place) => ({ goodsSn, place }))
  expect(multilineGoodsFilter(lines)).toEqual(lines.slice(0, 2))
})

test('sizes are ordered as numbers', () => {
  // Ids 0 and 1 carry the sizes 10 and 2. Compared as text, "10" would come before "2" and the
  // result would be 0, 1.
  const skus = ['10', '2', '5'].map((size, id) => ({ id, propertyValueName: ['红', size] }))
  expect(mulSpecListFilter(skus, 'id', [0, 1]).map((sku) => sku.id)).toEqual([1, 0])
})
