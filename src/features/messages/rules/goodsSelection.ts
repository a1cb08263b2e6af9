/*
 * Supports picking goods to share: it builds the query for the list, counts the chosen goods by
 * first-level category and decides which rows start out selected. The functions are pure and keep
 * no state, so filters, categories and chosen goods are passed in on each call. Unclassified goods
 * have the id -1 in the counts, and the query translates the same id into the word its request
 * uses.
 */
import {
  getCategoryParent,
  getGoodCategoryIds,
  type TreeRow,
} from '@/foundation/core/collections/categories'
import type { Flag } from '@/domain/goods/types'
import type { ShopGoodsFilters } from '@/features/shop/rules/shopGoodsQuery'
import type { LabelFlag, ShopGoodsRow } from '@/features/shop/types'
import type { CategoryCount, PreselectionRule, ShareableGoods } from '../batchShare/types'

const UNCLASSIFIED = -1
const SEARCHES_EVERYWHERE = 3

export interface SelectionFilters extends Pick<
  ShopGoodsFilters,
  'bland' | 'templet' | 'label' | 'visibleLevel' | 'isFlashSale' | 'isBindVideo' | 'price'
> {
  isOnSale: Flag | ''
}

/**
 * A function rather than a constant, so each caller gets an object of its own, including the
 * nested price range.
 */
export const noSelectionFilters = (): SelectionFilters => ({
  isOnSale: '',
  bland: null,
  label: '',
  visibleLevel: '',
  templet: null,
  isFlashSale: 0,
  isBindVideo: '',
  price: {},
})

interface Search {
  name: string
  categoryIdsStr: string
  filters: SelectionFilters
}

/** Last changed first, and only goods that are still in use. */
export function selectionQuery({ name, categoryIdsStr, filters }: Search, page: number) {
  // Blank filters are treated in two ways: some are sent as an empty text or 0, others are left
  // out. A template without an id is sent as 0, while null sends nothing. The video filter is
  // compared with the empty text because a plain truth test would also drop a 0.
  const { label, templet, price } = filters
  return {
    page,
    sidx: 'updateTime',
    sord: 'desc',
    operator: SEARCHES_EVERYWHERE,
    goodsIsOnSale: 1,
    ...(name && {
      barCode: name,
      goodsSn: name,
      commodityName: name,
      skuBarCode: name,
      skuSn: name,
    }),
    isOnSale: filters.isOnSale,
    tradePriceLowRange: price.min ?? '',
    tradePriceHighRange: price.max ?? '',
    isBest: Number(label === 'isBest'),
    isHot: Number(label === 'isHot'),
    isNew: Number(label === 'isNew'),
    visibleLevel: filters.visibleLevel,
    ...(templet && { deliveryFeeTempletId: templet.id ?? 0 }),
    ...(filters.isFlashSale && { isFlashSaleGoods: filters.isFlashSale }),
    ...(filters.isBindVideo !== '' && { isBindVideo: filters.isBindVideo }),
    categoryIdsStr: categoryIdsStr === String(UNCLASSIFIED) ? 'none' : categoryIdsStr,
    blandId: filters.bland?.id ?? '',
  }
}

/** The first-level categories that hold a goods item, each once; -1 when it has no category. */
function getGoodsFirstCategoryIds(
  goods: Pick<ShareableGoods, 'categoryId' | 'categoryIds'>,
  categories: readonly TreeRow[],
): number[] {
  const ids = getGoodCategoryIds(goods)
  // Only -1 stands for unclassified. Goods without ids whose category is 0, for instance, are
  // counted nowhere.
  if (ids.length === 0) return goods.categoryId === UNCLASSIFIED ? [UNCLASSIFIED] : []
  // Ids that are missing from the tree yield an empty list, which flatMap removes, so a deleted
  // category does no harm.
  const roots = ids.flatMap((id) => {
    const category = categories.find((row) => row.id === Number(id))
    return (category && getCategoryParent(categories, category)?.id) ?? []
  })
  // Ids 7 and 9 under root 5 give [5, 5], and the set makes it [5]. Without it one item would
  // count twice.
  return [...new Set(roots)]
}

/** How many of these goods lie in each first-level category. */
export function countByFirstCategory(
  list: readonly ShareableGoods[],
  categories: readonly TreeRow[],
): Map<number, number> {
  // Goods under two roots add to both, so the counts can sum to more than the number of goods. A
  // category without chosen goods has no entry, not a 0.
  const counts = new Map<number, number>()
  for (const goods of list) {
    for (const id of getGoodsFirstCategoryIds(goods, categories)) {
      counts.set(id, (counts.get(id) ?? 0) + 1)
    }
  }
  return counts
}

/** The categories that hold goods of the micro-shop. */
export const categoriesWithGoods = (counts: readonly CategoryCount[]) =>
  new Set(counts.filter(({ goodsSns }) => goodsSns).map(({ categoryId }) => Number(categoryId)))

export function isPreselected(
  rule: PreselectionRule,
  row: Pick<ShopGoodsRow, LabelFlag | 'deliveryFeeTempletId'>,
): boolean {
  if (rule.isLabel) return !!row[rule.val]
  // Undefined, an empty text and 0 all become 0, so a rule without an id selects the goods that
  // have no freight template.
  return (row.deliveryFeeTempletId || 0) === (rule.id || 0)
}
