/*
 * Keeps the sort order of the goods list and remembers it for the company, so that the next visit
 * starts with it.
 */
import { shallowRef } from 'vue'
import { isRecord } from '@/foundation/core/keyValueStore'
import { remembered } from '@/foundation/core/remembered'
import { type GoodsSort, nextSort } from '../rules/goodsQuery'

const SORTS = [
  { sidx: '', text: '默认排序' },
  { sidx: 'name', text: '名称' },
  { sidx: 'goodsSn', text: '货号' },
  { sidx: 'tradePrice', text: '销售价' },
  { sidx: 'number', text: '库存' },
  { sidx: 'updateTime', text: '更新时间' },
]

const lastSort = remembered('goodsListSort_cid_', { for: 'company', as: isRecord })

/** The order of the goods list. */
export function useGoodsSort() {
  // What was remembered is only known to be a record, so both fields get a default and are turned
  // into text.
  const { sidx = '', sord = '' } = lastSort.value ?? {}
  const sort = shallowRef<GoodsSort>({ sidx: String(sidx), sord: String(sord) })

  function sortBy(column: string) {
    // The next order depends on the present one as well as on the column, so choosing the same
    // column again may give another result.
    sort.value = nextSort(sort.value, column)
    const selectSortName = SORTS.find((entry) => entry.sidx === column)?.text
    lastSort.value = { ...sort.value, selectSortName }
  }

  return { sort, columns: SORTS, sortBy }
}
