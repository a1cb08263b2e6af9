/*
 * Lets a user tick the goods that a storage location is to hold. Search text, category and brands
 * feed a paged goods list, and its rows are ticked on top of the goods already linked. Ticking all
 * or inverting first loads the remaining pages. Saving reads the stored goods again, reconciles
 * them with the ticks and sends the whole result.
 */
import { ref, shallowRef } from 'vue'
import { getCategoryList } from '@/domain/goods/api/dictionaries'
import { pickBrands, pickCategory } from '@/domain/goods/pickers'
import { getCategoryChildIds } from '@/foundation/core/collections/categories'
import { pauseInSession } from '@/foundation/core/http'
import { keepBothTicks, useSave } from '@/foundation/platform'
import { withProgress } from '@/foundation/services'
import { usePagedList, useTicks } from '@/foundation/widgets'
import type { Named } from '../queries/types'
import { getLocationGoods, saveLocationGoods, searchGoods } from './api'
import type { LocatedGoods } from './types'

/** Milliseconds that the goods search asks for between the pages of one run. */
const PAGE_GAP = 600

const numbersOf = (goods: readonly LocatedGoods[]) => goods.map(({ goodsSn }) => goodsSn)

/** The ticks are all that the location holds, whether or not those goods are listed. */
export function useLinkGoods(locationId: number, linked: LocatedGoods[], close: () => void) {
  const searchKey = ref('')
  const category = shallowRef<Named | null>(null)
  const brands = shallowRef<Named[]>([])
  const list = usePagedList({
    query: () => ({
      searchKey: searchKey.value,
      blandIdsStr: brands.value.map(({ id }) => id).join(),
      categoryId: category.value?.id,
    }),
    async load(page, { categoryId, ...query }) {
      const categories = categoryId ? await getCategoryList() : []
      const categoryIdsStr = getCategoryChildIds(categories, categoryId)
      // The page number travels with the rows, because loadRest reads it back from the list's
      // summary.
      return { ...(await searchGoods(page, { ...query, categoryIdsStr })), page }
    },
    key: ({ goodsSn }) => goodsSn,
  })
  const ticks = useTicks(list)
  ticks.set(linked)
  const { saving, run } = useSave()

  /** Tells whether every page is there. */
  async function loadRest(): Promise<boolean> {
    // With no further page, a load that is still running means the rows are not complete yet, so
    // the answer is false.
    if (!list.hasMore.value) return !list.loading.value
    return withProgress('正在读取商品', async (report) => {
      do {
        // The pause runs beside the load: a page that takes 200 ms is followed by 400 ms of
        // waiting, a slower one than 600 ms by none.
        await Promise.all([list.loadMore(), pauseInSession(PAGE_GAP)])
        const { page = 0, total = 1 } = list.summary.value ?? {}
        report(page / total)
      } while (list.hasMore.value && !list.failure.value)
      // A failed page gives false, so that tickAll and invert leave the ticks alone instead of
      // acting on part of the list.
      return !list.failure.value
    })
  }

  async function tickAll() {
    if (await loadRest()) ticks.add(list.rows.value)
  }

  async function invert() {
    // Only listed goods are toggled. Ticked goods outside the current search stay ticked.
    if (await loadRest()) list.rows.value.forEach(ticks.toggle)
  }

  async function chooseCategory() {
    const picked = await pickCategory({ selectedId: category.value?.id, isShowAllItem: true })
    // Only undefined leaves the category as it was. Null is a choice too and clears it.
    if (picked !== undefined) category.value = picked
  }

  async function chooseBrands() {
    brands.value = (await pickBrands({ selected: brands.value })) ?? brands.value
  }

  const save = () =>
    run(async (ticket) => {
      // A colleague may have put others there meanwhile.
      const stored = numbersOf(await getLocationGoods(locationId))
      const chosen = numbersOf(ticks.selected.value)
      const goodsSns = await keepBothTicks(linked, stored, numbersOf(linked), chosen)
      await saveLocationGoods(locationId, goodsSns, ticket)
      close()
    })

  return {
    searchKey,
    category,
    chooseCategory,
    brands,
    chooseBrands,
    list,
    ticks,
    tickAll,
    invert,
    saving,
    save,
  }
}
