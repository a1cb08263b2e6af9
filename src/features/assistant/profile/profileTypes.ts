import type { Sent } from '@/foundation/core/http/sent'

/** A piece of clothes rail in the shop. */
export interface ClothesLine {
  lengthNum?: number
}

/** What the assistant knows of the company's shop. Members that the app does not know stay in it. */
export interface AgentProfile {
  openClientAnalysisDiagnosis: boolean
  openGoodsAnalysisDiagnosis: boolean
  shopLocationId: number
  /** Of province, city and county, in this order. */
  cityCodeList: string[]
  clothesLineLengthList: ClothesLine[]
  /** The main business types. */
  assistantIndustryIdList: number[]
  firstCategoryId: number | ''
  secondCategoryIdList: number[]
  /** One at most. */
  goodsClientFeatureIdList: number[]
  roleId: number | ''
  goodsApplyAgeId: number | ''
  introduce: string
  shopArea: string
  comAddress: string
  assistantIndustryId?: number
  /** The ids of the sub-categories that the company has put under each business category. */
  categoryRelation?: Record<string, number[]>
}

export const TagType = {
  firstCategory: 4,
  secondCategory: 5,
  clientFeature: 6,
  role: 7,
  shopLocation: 8,
  mainBusiness: 9,
  applyAge: 10,
} as const

export interface AiTag {
  /** Empty while it is being created. */
  id: number | ''
  name: string
  /** The company made it. Only these may get another name. */
  isCustom: boolean
  type: number
  optimisticLockVersion?: number
  /** The business category under which a published sub-category stands. */
  parentId?: number
  /** 0: a main business of this type has no sub-categories. */
  hasSecondCategory?: number
}

export type SentTagGroup = Sent<{
  type: number
  tagList: Omit<AiTag, 'isCustom' | 'type'>[]
}>
