/*
 * Checks the choice of goods for sharing: counts by first-level category, the search query, the
 * categories offered and the preselection. The cases centre on values that are missing or empty,
 * since these decide whether a field is sent or a goods item counted.
 */
import { expect, it } from 'vitest'
import {
  categoriesWithGoods,
  countByFirstCategory,
  isPreselected,
  noSelectionFilters,
  selectionQuery,
} from './goodsSelection'

/**
 * Two trees: 5 holds 7 and 9, and 6 holds 20. A parent of 0 marks the first level.
 */
const CATEGORIES = [
  { id: 5, pid: 0 },
  { id: 7, pid: 5 },
  { id: 9, pid: 5 },
  { id: 6, pid: 0 },
  { id: 20, pid: 6 },
]

// 7 and 9 share the root 5 and count once, while 7 and 20 count under both roots. An id that is
// not in the tree counts nowhere.
it.each([
  [{ categoryIds: [7, 9] }, [[5, 1]]],
  [{ categoryIds: [7, 20] }, [[5, 1], [6, 1]]], // prettier-ignore
  [{ categoryIds: [], categoryId: -1 }, [[-1, 1]]],
  [{ categoryIds: [99] }, []],
])('counts goods with %o once under each first-level category', (goods, counts) => {
  const chosen = { spuId: 1, categoryId: 0, ...goods }
  expect([...countByFirstCategory([chosen], CATEGORIES)]).toEqual(counts)
})

it('searches by one text everywhere, and by a lowest price alone', () => {
  const search = { name: 'A1', categoryIdsStr: '-1', filters: noSelectionFilters() }
  const query = selectionQuery({ ...search, filters: { ...search.filters, price: { min: 3 } } }, 2)
  expect(query).toMatchObject({
    page: 2,
    barCode: 'A1',
    goodsSn: 'A1',
    commodityName: 'A1',
    skuBarCode: 'A1',
    skuSn: 'A1',
    categoryIdsStr: 'none',
    tradePriceLowRange: 3,
    tradePriceHighRange: '',
  })
  // Without a text the search fields are left out altogether, not sent empty.
  expect(selectionQuery({ ...search, name: '' }, 1)).not.toHaveProperty('skuSn')
})

it('keeps the categories that hold goods', () => {
  // The ids come as text or number and are compared as numbers. Category 6 names no goods and
  // drops out.
  const counts = [{ categoryId: '5', goodsSns: 'A' }, { categoryId: 6 }]
  expect([...categoriesWithGoods(counts)]).toEqual([5])
})

it('preselects by label or by freight template', () => {
  const row = { isBest: 0, isHot: 1, isNew: 0, deliveryFeeTempletId: 0 } as const
  expect(isPreselected({ isLabel: true, val: 'isHot' }, row)).toBe(true)
  expect(isPreselected({ isLabel: true, val: 'isNew' }, row)).toBe(false)
  // An empty id in the rule and a 0 in the row both mean no template, so they match.
  expect(isPreselected({ id: '' }, row)).toBe(true)
  expect(isPreselected({ id: 4 }, row)).toBe(false)
})
