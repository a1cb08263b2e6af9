import { reactive, ref, shallowRef } from 'vue'
import { getCategoryChildIds } from '@/foundation/core/collections/categories'
import { type ListPage, type RowKey, usePagedList } from '@/foundation/widgets'
import { getCategoryList } from '../api/dictionaries'
import { pickBrand, pickBrands } from './brands'
import { pickCategory } from './categories'
import { nextOrder } from './goods'

interface Named {
  id: number
  name: string
}

/** What the user of a `GoodsWindow` looks for. */
export interface GoodsQuery {
  keyword: string
  /** The chosen category and all below it, joined by commas. */
  categoryIdsStr: string
  brandIds: number[]
  sidx: string
  sord: 'asc' | 'desc'
}

interface GoodsSearchOptions<Row> {
  load: (page: number, query: GoodsQuery) => Promise<ListPage<Row>>
  key: (row: Row) => RowKey | null | undefined
  /** The first is the usual order. */
  columns?: readonly { sidx: string; text: string }[]
  /** The request takes several brands. */
  takesBrands?: boolean
  /** The goods of one category, which its host has chosen: there is nothing to filter. */
  isOfOneCategory?: boolean
}

/** The goods behind a `GoodsWindow`, from whichever request lists them. */
export function useGoodsSearch<Row extends object>(options: GoodsSearchOptions<Row>) {
  const { load, key, columns = [], takesBrands, isOfOneCategory } = options
  const keyword = ref('')
  const category = shallowRef<Named | null>(null)
  const brands = shallowRef<readonly Named[]>([])
  const sort = reactive<Pick<GoodsQuery, 'sidx' | 'sord'>>({
    sidx: columns[0]?.sidx ?? '',
    sord: 'desc',
  })

  const list = usePagedList({
    query: () => ({
      keyword: keyword.value,
      categoryId: category.value?.id,
      brandIds: brands.value.map(({ id }) => id),
      ...sort,
    }),
    async load(page, { categoryId, ...query }) {
      const categories = categoryId ? await getCategoryList() : []
      return load(page, { ...query, categoryIdsStr: getCategoryChildIds(categories, categoryId) })
    },
    key,
  })

  async function chooseCategory() {
    const picked = await pickCategory({ selectedId: category.value?.id, isShowAllItem: true })
    if (picked !== undefined) category.value = picked
  }

  async function chooseBrands() {
    if (takesBrands) {
      brands.value = (await pickBrands({ selected: brands.value })) ?? brands.value
      return
    }
    const picked = await pickBrand({ selectedId: brands.value[0]?.id, isShowAllItem: true })
    if (picked !== undefined) brands.value = picked ? [picked] : []
  }

  const getSortList = (sidx: string) =>
    Object.assign(sort, { sidx, sord: nextOrder(sidx, { ...sort, text: '' }) })

  return {
    list,
    keyword,
    columns,
    sort,
    getSortList,
    category,
    chooseCategory,
    brands,
    chooseBrands,
    isOfOneCategory,
  }
}

export type GoodsSearch<Row extends object> = ReturnType<typeof useGoodsSearch<Row>>
