/*
 * Turns the search text and filters of the shop's goods list into one flat record of conditions.
 * noShopGoodsFilters gives the state in which nothing is filtered, and getCondition flattens such
 * a state, with '' for a condition that is not set. The caller works out the category ids and
 * passes them beside the search, since filters.category is not read here.
 */
import type { Brand, Category, Flag } from '@/domain/goods/types'
import type { NumberRange } from '@/foundation/widgets'
import type { DeliveryFeeTemplet, LabelFlag } from '../types'

export const VISIBLE_LEVELS = [
  { value: 0, text: '所有人可见' },
  { value: 1, text: '仅会员可见' },
  { value: 2, text: '仅指定客户分类可见' },
  { value: 3, text: '仅分享可见' },
] as const

/**
 * Has to stay equal to the value of the VISIBLE_LEVELS entry for chosen client categories.
 */
export const ONLY_CATEGORIES = 2

export const GOODS_TYPES = [
  { value: 0, text: '实物商品' },
  { value: 1, text: '虚拟商品' },
] as const

/**
 * Unset is written in different ways: null for a picked record, '' for choices such as isBindVideo
 * where 0 is an answer, and 0 for isFlashSale and goodsState, whose answers are 1 and 2.
 */
export interface ShopGoodsFilters {
  category: Category | null
  bland: Brand | null
  isBindVideo: Flag | ''
  /** 0 means any. */
  isFlashSale: 0 | 1 | 2
  /** Whether the catalogue still has them in use: 1 yes, 2 no, 0 any. */
  goodsState: 0 | 1 | 2
  isVirtual: number | ''
  label: LabelFlag | ''
  visibleLevel: number | ''
  templet: DeliveryFeeTemplet | null
  price: NumberRange
  weightIsNull: Flag | ''
  weight: NumberRange
}

/**
 * A function, so that the price and weight objects are new with each call and no two holders share
 * them.
 */
export const noShopGoodsFilters = (): ShopGoodsFilters => ({
  category: null,
  bland: null,
  isBindVideo: '',
  isFlashSale: 0,
  goodsState: 0,
  isVirtual: '',
  label: '',
  visibleLevel: '',
  templet: null,
  price: {},
  weightIsNull: '',
  weight: {},
})

export interface ShopGoodsSearch {
  /** Sought among names, numbers and barcodes. */
  name: string
  /** '' is for all goods, whether they are in the shop or not. */
  isOnSale: Flag | ''
  filters: ShopGoodsFilters
}

const SEARCHES_EVERYWHERE = 3

/** The conditions of the shop's goods list. `categoryIdsStr` also names the categories below. */
export function getCondition({ name, isOnSale, filters }: ShopGoodsSearch, categoryIdsStr: string) {
  // Zeros are kept or dropped by member: ?? keeps a template id or a weight of 0, while || turns a
  // 0 in isFlashSale, goodsState or a price bound into ''. A price of { min: 0, max: 9 } is sent
  // as '' and 9. The one label becomes three flags, of which at most one is 1.
  const { label, price, weight } = filters
  return {
    operator: SEARCHES_EVERYWHERE,
    ...(name && { commodityName: name, goodsSn: name, barCode: name }),
    categoryIdsStr,
    blandId: filters.bland?.id ?? '',
    isBindVideo: filters.isBindVideo,
    isFlashSaleGoods: filters.isFlashSale || '',
    goodsIsOnSale: filters.goodsState || '',
    isVirtual: filters.isVirtual,
    isBest: label === 'isBest' ? 1 : 0,
    isHot: label === 'isHot' ? 1 : 0,
    isNew: label === 'isNew' ? 1 : 0,
    visibleLevel: filters.visibleLevel,
    deliveryFeeTempletId: filters.templet?.id ?? '',
    isOnSale,
    tradePriceLowRange: price.min || '',
    tradePriceHighRange: price.max || '',
    weightIsNull: filters.weightIsNull,
    minWeight: weight.min ?? '',
    maxWeight: weight.max ?? '',
  }
}
