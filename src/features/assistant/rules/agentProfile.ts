/*
 * Holds the rules of the assistant's profile as plain functions that read their arguments and
 * change none of them. They give the starting values, the first problem that blocks saving, the
 * cards to show, the result of a tap and the names behind the ids. The settings screen feeds them
 * its form and its loaded tags and stores what they return.
 */
import { type AgentProfile, type AiTag, TagType } from '../profile/profileTypes'

/** That of a company which has never saved one. */
export const newProfile = (): AgentProfile => ({
  openClientAnalysisDiagnosis: true,
  openGoodsAnalysisDiagnosis: true,
  shopLocationId: 1,
  cityCodeList: [],
  clothesLineLengthList: [],
  assistantIndustryIdList: [],
  firstCategoryId: '',
  secondCategoryIdList: [],
  goodsClientFeatureIdList: [],
  roleId: '',
  goodsApplyAgeId: '',
  introduce: '',
  shopArea: '',
  comAddress: '',
})

/**
 * Gives only the first problem, in the order of the checks. A location of 0 passes, since just the
 * type is tested; an empty or missing one does not.
 */
export function problemOf(profile: AgentProfile): string | undefined {
  if (typeof profile.shopLocationId !== 'number') return '请选择本店定位'
  if (profile.assistantIndustryIdList.length === 0) return '请选择主营类型'
  if (!profile.firstCategoryId) return '请选择经营类目（大类）'
  if (profile.goodsClientFeatureIdList.length > 1) return '货品擅长客群只支持单选，请重新选择'
  return undefined
}

/** A new shop is asked card by card: each shows once one of those before it has been answered. */
export function showCard(card: number, profile: AgentProfile): boolean {
  const { clothesLineLengthList, shopArea, goodsApplyAgeId, roleId } = profile
  const hasBuyers = profile.goodsClientFeatureIdList.length > 0 || !!goodsApplyAgeId
  // A rail counts only with a length other than 0, so [{}] is no size although it does count as
  // begun below.
  const hasSize = clothesLineLengthList.some(({ lengthNum }) => lengthNum) || !!shopArea
  const isBegun =
    !!profile.shopLocationId ||
    !!profile.comAddress ||
    profile.cityCodeList.length > 0 ||
    profile.assistantIndustryIdList.length > 0 ||
    !!profile.firstCategoryId ||
    profile.secondCategoryIdList.length > 0 ||
    clothesLineLengthList.length > 0 ||
    !!roleId
  // Later cards ask for more: with only goodsApplyAgeId 3 added to a new profile, hasBuyers opens
  // card 4, but card 5 stays hidden until there is a size, a role or an introduction.
  switch (card) {
    case 2:
    case 3:
      return isBegun || hasBuyers || hasSize
    case 4:
      return hasBuyers || hasSize
    case 5:
      return hasSize || !!roleId || !!profile.introduce
    // Card 1 has no condition, so the questions can start.
    default:
      return true
  }
}

/** A tap adds an id or takes it out. */
export const toggled = (ids: readonly number[], id: number) =>
  ids.includes(id) ? ids.filter((one) => one !== id) : [...ids, id]

/** At least one main business stays chosen. */
export function toggledBusiness(ids: readonly number[], id: number): number[] {
  // Taking 1 out of [1] would leave nothing, so [1] comes back as a copy; taking it out of [1, 2]
  // gives [2].
  const changed = toggled(ids, id)
  return changed.length > 0 ? changed : [...ids]
}

/**
 * Only an explicit 0 rules sub-categories out; a main business that says nothing about them takes
 * them.
 */
export const takesSecondCategory = (tags: readonly AiTag[], chosen: readonly number[]) =>
  tags.some(
    ({ id, type, hasSecondCategory }) =>
      type === TagType.mainBusiness && hasSecondCategory !== 0 && chosen.includes(Number(id)),
  )

/** The sub-categories of a business category: those published with it, and those put there. */
export function childrenOf(
  tags: readonly AiTag[],
  { firstCategoryId, categoryRelation = {} }: AgentProfile,
): AiTag[] {
  if (!firstCategoryId) return []
  // The keys of the relation are texts, but a number finds its entry as well, because property
  // names are turned into text.
  const related = categoryRelation[firstCategoryId] ?? []
  // Filtering the tags keeps their order and gives a tag once, even if it is both published under
  // the category and related to it. Related ids without a tag are left out.
  return tags.filter(
    ({ id, type, parentId }) =>
      type === TagType.secondCategory &&
      (parentId === firstCategoryId || related.includes(Number(id))),
  )
}

/**
 * The form that agesOf takes apart again: 18 and 25 give 18岁-25岁.
 */
export const ageRangeName = (minAge: string, maxAge: string) => `${minAge}岁-${maxAge}岁`

/** What the two fields of an age range start with. */
export function agesOf(name: string): [minAge: string, maxAge: string] {
  // A name without a hyphen is no range, so both fields start empty.
  const [first, second] = name.split('-')
  if (first === undefined || second === undefined) return ['', '']
  return [first.split('岁')[0] ?? '', second.split('岁')[0] ?? '']
}

/** Why two typed ages make no range. */
export function ageProblem(minAge: string, maxAge: string): string | undefined {
  // One or two digits, with spaces around them allowed. This turns away 150, 1.5 and an empty
  // field.
  const isAge = (text: string) => /^\d{1,2}$/.test(text.trim())
  if (!isAge(minAge) || !isAge(maxAge)) return '请输入0-99'
  // Compared as numbers, because as text 9 would come after 10.
  return Number(minAge) > Number(maxAge) ? '最小年龄不能大于最大年龄' : undefined
}

export interface ProfileNames {
  shopLocationName?: string
  assistantIndustryName?: string
  firstCategoryName?: string
  roleName?: string
  goodsApplyAgeName?: string
  assistantIndustryNameList: string[]
  secondCategoryNameList: string[]
  goodsClientFeatureNameList: string[]
}

/** What the ids of a profile are called. */
export function namesOf(profile: AgentProfile, tags: readonly AiTag[]): ProfileNames {
  // Names follow the order of the tags, not that of the ids, and an id without a tag is dropped
  // silently, so the result can be shorter than ids.
  const names = (type: number, ids: readonly (number | '' | undefined)[]) =>
    tags.filter((tag) => tag.type === type && ids.includes(tag.id)).map(({ name }) => name)
  // An empty id or 0 looks up nothing and gives undefined, so it cannot match a tag whose own id
  // is empty.
  const name = (type: number, id?: number | '') => names(type, id ? [id] : [])[0]
  return {
    shopLocationName: name(TagType.shopLocation, profile.shopLocationId),
    assistantIndustryName: name(TagType.mainBusiness, profile.assistantIndustryId),
    firstCategoryName: name(TagType.firstCategory, profile.firstCategoryId),
    roleName: name(TagType.role, profile.roleId),
    goodsApplyAgeName: name(TagType.applyAge, profile.goodsApplyAgeId),
    assistantIndustryNameList: names(TagType.mainBusiness, profile.assistantIndustryIdList),
    secondCategoryNameList: names(TagType.secondCategory, profile.secondCategoryIdList),
    goodsClientFeatureNameList: names(TagType.clientFeature, profile.goodsClientFeatureIdList),
  }
}
