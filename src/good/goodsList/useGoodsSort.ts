/*
 * Holds the field and direction by which the goods list is sorted, starting from what the device
 * has stored. Tapping a menu entry replaces the sort as a whole and writes it back, and the button
 * text follows from it.
 */
import { computed, shallowRef } from 'vue'
import { AppContext } from '@/core/appContext'
import { isRecord, localStore } from '@/core/keyValueStore'
import { showMenu } from '@/widgets'
import { type GoodsSort, nextSort } from '../rules/goodsQuery'

const SORTS = [
  { sidx: '', text: '默认排序' },
  { sidx: 'name', text: '名称' },
  { sidx: 'goodsSn', text: '货号' },
  { sidx: 'tradePrice', text: '销售价' },
  { sidx: 'number', text: '库存' },
  { sidx: 'updateTime', text: '更新时间' },
]

/**
 * A direction other than these two, such as the empty one, adds no arrow.
 */
const ARROWS: Record<string, string> = { asc: ' ↑', desc: ' ↓' }

/** The order of the goods list, which the device remembers for each company. */
export function useGoodsSort() {
  const cid = AppContext.mainUserInfo?.cid
  // Without a company id the sort is kept under one common key.
  const deviceKey = cid ? `goodsListSort_cid_${cid}` : 'goodsListSort'
  const { sidx = '', sord = '' } = localStore.getJson(deviceKey, isRecord) ?? {}
  const sort = shallowRef<GoodsSort>({ sidx: String(sidx), sord: String(sord) })

  const withArrow = (text: string) => text + (ARROWS[sort.value.sord] ?? '')
  const sortText = computed(() => {
    // The default entry has an empty field and is skipped, so the button then shows the plain word
    // for sorting.
    const chosen = SORTS.find((entry) => entry.sidx && entry.sidx === sort.value.sidx)
    return chosen ? withArrow(chosen.text) : '排序'
  })

  function openSelectSortPopover(tap: Event) {
    const entries = SORTS.map((entry) => {
      const checked = entry.sidx === sort.value.sidx
      function run() {
        sort.value = nextSort(sort.value, entry.sidx)
        localStore.setJson(deviceKey, { ...sort.value, selectSortName: entry.text })
      }
      return { text: checked ? withArrow(entry.text) : entry.text, checked, run }
    })
    return showMenu(tap, entries)
  }

  return { sort, sortText, openSelectSortPopover }
}
