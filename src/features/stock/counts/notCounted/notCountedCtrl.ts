import { computed, nextTick, reactive, ref } from 'vue'
import { setting } from '@/domain/company/settings'
import { getCategoryList } from '@/domain/goods/api/dictionaries'
import { pickBrand, pickCategory } from '@/domain/goods/pickers'
import type { Brand, Category } from '@/domain/goods/types'
import { getCategoryChildIds } from '@/foundation/core/collections/categories'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { showAlert, toastShow, useSave, withSpinner } from '@/foundation/platform'
import { useScanner } from '@/foundation/services'
import { openKeyBoard, useFilters, usePagedList, useSelection } from '@/foundation/widgets'
import { pickGoodsBatch } from '../../lines/goodsBatch'
import { enterQuantity } from '../../lines/quantityEntry'
import type { EditedCount } from '../countEdit/editedCount'
import type { ShareWork } from '../countEdit/shareWork'
import type { Counting } from '../countEdit/useCounting'
import { countTheRest, getNotCountedPage } from '../linesApi'
import { isCounted, withQuantity } from '../rules/counted'
import type { CountedGoods } from '../types'

export interface NotCountedProps {
  count: EditedCount
  counting: Counting
  openWork: () => Promise<ShareWork | undefined>
  noteAdded: () => unknown
}

interface Filters {
  category?: (Category & { ids: string }) | null
  brand?: Brand | null
  specs?: string
}

async function pickWithChildren(current?: Filters['category']) {
  const category = await pickCategory({ selectedId: current?.id, isShowAllItem: true })
  return category && { ...category, ids: getCategoryChildIds(await getCategoryList(), category.id) }
}

export const usesBatches = (goods: CountedGoods) => goods.batchEnable && setting('goodsBatchEnable')

async function haveBatches(rows: readonly CountedGoods[]) {
  const lacking = rows.find((goods) => usesBatches(goods) && !goods.batch)
  if (lacking) await showAlert(`【${lacking.name}】为批次商品,请选择批次后进行盘点`)
  return !lacking
}

export function useNotCounted(
  { count, counting, openWork, noteAdded }: NotCountedProps,
  close: () => void,
) {
  const keyword = ref('')
  const sort = reactive({ sidx: '', sord: '' })
  const filters = useFilters<Filters>(
    () => ({}),
    () => [
      {
        kind: 'picker',
        key: 'category',
        label: '分类',
        pick: pickWithChildren,
        text: (c) => c.name,
      },
      {
        kind: 'picker',
        key: 'brand',
        label: '品牌',
        pick: (brand) => pickBrand({ selectedId: brand?.id, isShowAllItem: true }),
        text: (brand) => brand.name,
      },
      { kind: 'text', key: 'specs', label: '规格型号' },
    ],
  )
  function conditions() {
    const { category, brand, specs = '' } = filters.values.value
    return { searchKey: keyword.value, specs, blandId: brand?.id, categoryId: category?.ids }
  }

  const addedSinceLoad = ref(0)
  const list = usePagedList({
    query: () => ({ ...conditions(), ...sort }),
    async load(page, query) {
      await counting.share.value?.tally.settled()
      addedSinceLoad.value = 0
      return getNotCountedPage(count.header(), { ...query, page })
    },
    key: (goods: CountedGoods) => goods.goodsSn,
  })
  const left = computed(
    () => list.summary.value && list.summary.value.records - addedSinceLoad.value,
  )
  const selection = useSelection(list)
  const isPartial = computed(() => selection.selected.value.length > 0 && !selection.isAll.value)
  const { saving, run } = useSave()
  /** The rows and their number are still those of the last search. */
  const isSearching = computed(() => list.loading.value === 'first')
  useScanner((code) => (keyword.value = code))

  /** The same column again goes down, and then no longer sorts. */
  function sortBy(sidx: string) {
    const sord = sidx !== sort.sidx ? 'asc' : sort.sord === 'asc' && 'desc'
    Object.assign(sort, sidx && sord ? { sidx, sord } : { sidx: '', sord: '' })
  }

  async function chooseBatch(goods: CountedGoods) {
    const { storehouseId, storehouseName } = count
    const place = {
      storehouseId: storehouseId.value,
      storehouseName: storehouseName.value,
      zeroNumber: true,
    }
    const batch = await pickGoodsBatch(goods, goods.batch, place)
    if (batch) list.update(goods.goodsSn, { batch })
  }

  /** `enter` gives the goods a quantity, or none when the user backs out. */
  async function add({ share: { tally } }: ShareWork, goods: CountedGoods, enter: () => unknown) {
    tally.learn([goods], goods.stockOf)
    if (goods.batch) await tally.setBatch(goods.goodsSn, goods.batch)
    await enter()
    await tally.idle()
    if (!isCounted(tally.goodsOf(goods.goodsSn))) return
    list.remove(goods.goodsSn)
    addedSinceLoad.value++
    noteAdded()
  }

  async function countOne(goods: CountedGoods) {
    const work = (await haveBatches([goods])) && (await openWork())
    if (work) await add(work, goods, () => enterQuantity(work.document, goods.goodsSn))
  }

  /** The cloud counts "all" by the filters, and knows nothing of ticks and of chosen batches. */
  const countMany = () =>
    run(async (ticket) => {
      // Words that were typed just now are searched for first: she must see what she counts.
      await nextTick()
      if (isSearching.value) return
      const ticked = selection.selected.value
      const takesAll = !isPartial.value
      const work = (await haveBatches(ticked)) && (await openWork())
      if (!work) return
      const quantity = await openKeyBoard({
        title: `${takesAll ? left.value : ticked.length} 种商品的盘点数量`,
        hint: '每种商品都按这个数量盘点（主单位）',
        value: 0,
        places: ServerConfig.quantityPrecision,
      })
      if (quantity === undefined) return

      const { tally, place } = work.share
      const inMainUnit = (goods: CountedGoods) =>
        withQuantity(goods, goods.unitList[0]?.unitId ?? 0, quantity)
      for (const goods of takesAll ? list.rows.value.filter((row) => row.batch) : ticked) {
        await add(work, goods, () => tally.change(goods.goodsSn, inMainUnit))
      }
      if (!takesAll) return selection.stop()

      await withSpinner(tally.flush())
      const answer = await withSpinner(countTheRest(place(), conditions(), quantity, ticket))
      noteAdded()
      await withSpinner(counting.reopenChanged())
      if (answer) toastShow(answer)
      close()
    })

  return {
    keyword,
    sort,
    filters,
    list,
    left,
    selection,
    isPartial,
    saving,
    isSearching,
    sortBy,
    chooseBatch,
    countOne,
    countMany,
  }
}
