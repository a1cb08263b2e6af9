import { companyKey } from '@/foundation/core/accountStore'
import { shallowRef } from 'vue'
import { isRecord, localStore } from '@/foundation/core/keyValueStore'
import { type GoodsSort, nextSort } from '../rules/goodsQuery'

const SORTS = [
  { sidx: '', text: '默认排序' },
  { sidx: 'name', text: '名称' },
  { sidx: 'goodsSn', text: '货号' },
  { sidx: 'tradePrice', text: '销售价' },
  { sidx: 'number', text: '库存' },
  { sidx: 'updateTime', text: '更新时间' },
]

/** The order of the goods list, which the device remembers for each company. */
export function useGoodsSort() {
  const deviceKey = companyKey('goodsListSort_cid_')
  const { sidx = '', sord = '' } = localStore.getJson(deviceKey, isRecord) ?? {}
  const sort = shallowRef<GoodsSort>({ sidx: String(sidx), sord: String(sord) })

  function sortBy(column: string) {
    sort.value = nextSort(sort.value, column)
    const selectSortName = SORTS.find((entry) => entry.sidx === column)?.text
    localStore.setJson(deviceKey, { ...sort.value, selectSortName })
  }

  return { sort, columns: SORTS, sortBy }
}
