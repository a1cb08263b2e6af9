/*
 * Tests the profile rules without a screen or a back end: what blocks saving, which cards show,
 * how businesses and ages are handled, and which sub-categories belong to a category.
 */
import { expect, it } from 'vitest'
import {
  ageProblem,
  agesOf,
  childrenOf,
  newProfile,
  problemOf,
  showCard,
  toggledBusiness,
} from './agentProfile'

/**
 * Takes any object, so that a test can put in values that the type forbids, such as an empty
 * shopLocationId.
 */
const profile = (changes: object = {}) => ({ ...newProfile(), ...changes })
/**
 * The least that must be added to a new profile before it may be saved.
 */
const answered = { assistantIndustryIdList: [5], firstCategoryId: 8 }

it.each([
  [{ ...answered, shopLocationId: '' }, '请选择本店定位'],
  [{}, '请选择主营类型'],
  [{ ...answered, firstCategoryId: '' }, '请选择经营类目（大类）'],
  [{ ...answered, goodsClientFeatureIdList: [1, 2] }, '货品擅长客群只支持单选，请重新选择'],
  [answered, undefined],
])('a profile with %o may be saved: %s', (changes, problem) =>
  expect(problemOf(profile(changes))).toBe(problem),
)

/**
 * A new profile starts with location 1, which alone counts as begun. Only with 0 does the first
 * card stand alone.
 */
const UNTOLD = { shopLocationId: 0 }
// A rail without a length shows no more cards than a new profile does, while one with a length
// opens cards 4 and 5.
it.each([
  [UNTOLD, [1]],
  [{ ...UNTOLD, cityCodeList: ['330000'] }, [1, 2, 3]],
  [{}, [1, 2, 3]],
  [{ clothesLineLengthList: [{}] }, [1, 2, 3]],
  [{ clothesLineLengthList: [{ lengthNum: 2 }] }, [1, 2, 3, 4, 5]],
  [{ goodsApplyAgeId: 3 }, [1, 2, 3, 4]],
  [{ introduce: '老店' }, [1, 2, 3, 5]],
])('with %o it shows the cards %o', (changes, cards) =>
  expect([1, 2, 3, 4, 5].filter((card) => showCard(card, profile(changes)))).toEqual(cards),
)

it('keeps one main business', () => {
  expect(toggledBusiness([1], 1)).toEqual([1])
  expect(toggledBusiness([1, 2], 1)).toEqual([2])
  expect(toggledBusiness([1], 2)).toEqual([1, 2])
})

// Both ends of the range, 0 and 99, are allowed. The pair 5 and 0 consists of valid ages, so it
// fails on the order alone.
it.each([
  ['5', '5', undefined],
  ['0', '99', undefined],
  ['5', '0', '最小年龄不能大于最大年龄'],
  ['150', '0', '请输入0-99'],
  ['1.5', '9', '请输入0-99'],
])('from %s to %s: %s', (minAge, maxAge, problem) =>
  expect(ageProblem(minAge, maxAge)).toBe(problem),
)

it('takes a range of ages apart again', () => {
  expect(agesOf('18岁-25岁')).toEqual(['18', '25'])
  expect(agesOf('')).toEqual(['', ''])
})

it('shows a category the sub-categories published with it and those put there', () => {
  const tag = (id: number, parentId?: number) => ({
    id,
    parentId,
    name: `小类${id}`,
    type: 5,
    isCustom: !parentId,
  })
  // Tag 1 is published under 8 and tag 2 under 9; 3 and 4 have no parent and belong only where the
  // relation puts them.
  const tags = [tag(1, 8), tag(2, 9), tag(3), tag(4)]
  const relation = { firstCategoryId: 8, categoryRelation: { 8: [3], 9: [4] } }
  expect(childrenOf(tags, profile(relation)).map(({ id }) => id)).toEqual([1, 3])
  expect(childrenOf(tags, profile())).toEqual([])
})
