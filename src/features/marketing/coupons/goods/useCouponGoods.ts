import { computed, ref, shallowRef, triggerRef } from 'vue'
import { allPages } from '@/foundation/core/http/allPages'
import { getCategoryChildIds } from '@/foundation/core/collections/categories'
import { unlessFailed } from '@/foundation/core/http'
import { withSpinner } from '@/foundation/platform'
import { usePagedList } from '@/foundation/widgets'
import { getCategoryList } from '@/domain/goods/api/dictionaries'
import { getCouponCategories } from '../api'
import { getGoodsToChoose, type GoodsToChoose } from './api'
import type { CouponCategory } from '../types'

export interface CouponGoodsProps {
  /** The SKUs chosen so far. */
  selectGoodsIds: readonly number[]
  /** `GoodsMode`. */
  showType: number
  /** Of a saved coupon, whose goods can only be looked at. */
  couponId?: number
}

/** The goods without a category stand under an empty id. */
export const categoryIdsOf = async ({ id }: Pick<CouponCategory, 'id'>) =>
  id === '' ? 'none' : getCategoryChildIds(await getCategoryList(), id)

/**
 * The goods that a coupon is limited to, chosen category by category. The counts come with the
 * categories, and follow what is ticked.
 */
export function useCouponGoods({ selectGoodsIds, showType, couponId }: CouponGoodsProps) {
  const isReadOnly = couponId !== undefined
  /** It may hold thousands, so it is changed in place. */
  const chosen = shallowRef(new Set(selectGoodsIds))
  const selectedCategory = ref<CouponCategory['id']>()

  const list = usePagedList({
    load: (page) => getCouponCategories(page, { couponId, showType, goodsIds: [...chosen.value] }),
    key: ({ id }) => id,
  })
  const isSelected = ({ goodsIds }: GoodsToChoose) =>
    goodsIds.length > 0 && goodsIds.every((id) => chosen.value.has(id))

  function recount(numberOf: (before: number) => number) {
    const id = selectedCategory.value
    const category = list.rows.value.find((row) => row.id === id)
    if (category) {
      list.update(category.id, { couponGoodsNum: numberOf(Number(category.couponGoodsNum)) })
    }
  }

  function put(goods: GoodsToChoose, isIn: boolean) {
    const wasSelected = isSelected(goods)
    for (const id of goods.goodsIds) {
      if (isIn) chosen.value.add(id)
      else chosen.value.delete(id)
    }
    if (wasSelected !== isIn) recount((before) => Math.max(before + (isIn ? 1 : -1), 0))
  }

  function selectGood(goods: GoodsToChoose) {
    if (isReadOnly) return
    put(goods, !isSelected(goods))
    triggerRef(chosen)
  }

  /**
   * Goods of the open category, or all of it. Its number lacks what was chosen in another category, and
   * the back end need not know what is chosen for a coupon that is not saved yet.
   */
  function countListed(goods: readonly GoodsToChoose[], areAll: boolean) {
    if (isReadOnly) return
    const listed = goods.filter(isSelected).length
    recount((before) => (areAll ? listed : Math.max(before, listed)))
  }

  async function putCategory(category: CouponCategory, isIn: boolean) {
    selectedCategory.value = category.id
    const query = { categoryIdsStr: await categoryIdsOf(category), searchKey: '', showType }
    const all = await allPages((page) => getGoodsToChoose(page, query))
    all.forEach((goods) => put(goods, isIn))
    triggerRef(chosen)
    recount(() => (isIn ? all.length : 0))
  }

  const isWhole = ({ goodsNum, couponGoodsNum }: CouponCategory) =>
    goodsNum !== undefined && couponGoodsNum >= goodsNum
  const chooseAllGoodsOrNo = computed(
    () => list.rows.value.length > 0 && !list.hasMore.value && list.rows.value.every(isWhole),
  )

  let choosing: Promise<void> | undefined
  const choose = (work: Promise<void>) => withSpinner((choosing = work))

  /** A category with chosen goods is cleared, any other is chosen as a whole. */
  const pushToGoodList = (category: CouponCategory) =>
    choose(putCategory(category, category.couponGoodsNum <= 0))

  async function putAll() {
    const isIn = !chooseAllGoodsOrNo.value
    await list.loadAll()
    for (const category of list.rows.value) {
      const isDone = isIn ? isWhole(category) : category.couponGoodsNum <= 0
      if (!isDone) await putCategory(category, isIn)
    }
  }

  return {
    list,
    isReadOnly,
    isSelected,
    selectGood,
    pushToGoodList,
    chooseAllGoodsOrNo,
    showType,
    countListed,
    pushAll: () => choose(putAll()),
    open: (category: CouponCategory) => (selectedCategory.value = category.id),
    /** With what is still being chosen: without it, the coupon might be for all goods. */
    async selectGoodsIds() {
      if (choosing) await unlessFailed(choosing)
      return [...chosen.value]
    },
    count: computed(() => chosen.value.size),
  }
}

export type CouponGoods = ReturnType<typeof useCouponGoods>
