/*
 * Supplies one mode of the goods picker with its paged rows, the height of each row and the text
 * for an empty list. The mode and its choices are read once, at the call, so a later switch of
 * mode does not turn this list to the other mode's choices. The query joins those choices with the
 * search range, load turns a category into ids and asks the target for the page, and heightOf then
 * relies on the goods the target has learnt from it.
 */
import { computed } from 'vue'
import { getCategoryList } from '@/domain/goods/api/dictionaries'
import { getCategoryChildIds } from '@/foundation/core/collections/categories'
import { getUserAccResource } from '@/foundation/core/appContext'
import { useScreen } from '@/foundation/platform'
import { usePagedList } from '@/foundation/widgets'
import { latestTraded } from '../search/api'
import { getGoodSearchRangeList } from '../search/searchRange'
import type { FoundGoods } from '../search/types'
import type { PickerChoices } from './listChoices'
import type { PickTarget } from './pickTarget'

/** The rows of one of the picker's two modes. Each keeps its own, and its place in them. */
export function useFoundGoods(
  target: PickTarget,
  choices: PickerChoices,
  searchRange: () => readonly string[],
) {
  const model = choices.selectGoodModel.value
  const { keyword, isBought, filters, shelf, left, query } = choices.current.value
  const allFields = getGoodSearchRangeList().map(({ key }) => key)

  const listedFor = target.listedFor?.()
  const list = usePagedList({
    query: () => ({
      listedFor,
      asked: {
        dimensions: (choices.isCode(keyword.value) ? allFields : searchRange()).join(','),
        ...query(),
      },
    }),
    async load(page, { asked: { categoryId, ...asked } }) {
      // Only here does the chosen category become the ids of its branch. With no categoryId, the
      // categoryIdsStr that the query may already hold stays as it is.
      const ids = categoryId && getCategoryChildIds(await getCategoryList(), categoryId)
      return target.findPage(model, { ...asked, ...(ids && { categoryIdsStr: ids }), page })
    },
    key: (row) => (row.spu ? `spu ${row.spuId}` : row.goodId),
    merge: latestTraded,
    left,
  })
  useScreen().onStale(['goods', 'stock', 'goodsCategories'], list.reload)

  /** Its name and facts, and a line for each unit. */
  function heightOf({ spu, goodsSn }: FoundGoods): number {
    // Goods with specs take one line. Otherwise three units give 46 + 44 * 3 = 178, and goods the
    // target does not know count as one line, 90.
    const units = spu?.hasSpecs ? undefined : target.goodsOf(goodsSn)?.unitList
    return 46 + 44 * (units?.length ?? 1)
  }

  const emptyState = computed(() => {
    // The bought list is queried without the filters, so they cannot be why it is empty.
    const isFiltered = !isBought.value && filters.count.value > 0
    const offersNew = getUserAccResource('goodsManEdit') ? '新增商品' : undefined
    if (keyword.value) {
      // New goods are offered only when nothing narrowed the search; otherwise the goods may exist
      // outside the shelf, filters or coupon.
      const isAmongAll = shelf.value === 'all' && !isFiltered && !choices.coupon
      return {
        icon: 'search',
        text: `没有找到“${keyword.value}”`,
        hint: isFiltered ? '当前还有筛选条件，可以清除后再找' : '换个关键词试试',
        action: isAmongAll ? offersNew : undefined,
      }
    }
    if (isBought.value)
      return {
        text: target.boughtTexts?.nothingBought ?? '',
        hint: target.boughtHint ?? '换个时间范围，或到“全部”里选',
      }
    if (isFiltered) return { text: '没有符合筛选条件的商品', hint: '放宽条件再试试' }
    if (shelf.value !== 'all') return { text: '这个分类下没有商品' }
    if (choices.coupon) return { text: '没有适用这张优惠券的商品' }
    return { text: '还没有商品', action: offersNew }
  })

  return { list, heightOf, emptyState }
}
