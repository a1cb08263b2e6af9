/*
 * Shows, for each article, how the counts of a period's shifts add up, with totals beside the
 * list. Filters and tapped columns form the list's query, while the totals depend on the filters
 * alone; `searched` turns the filters into request fields for both. A range of days without a
 * preset name is stored when the filter sheet is confirmed and put back when the screen is set up.
 */
import { ref } from 'vue'
import { getCategoryChildIds } from '@/foundation/core/collections/categories'
import { isRecord } from '@/foundation/core/keyValueStore'
import { remembered } from '@/foundation/core/remembered'
import { getOffsetDayBegin, transferGMTStringtoBJTime } from '@/foundation/core/time/dates'
import { toastShow, useLoad, useScreen } from '@/foundation/platform'
import { scanCode, viewPictures } from '@/foundation/services'
import {
  followTodayIn,
  showMenu,
  type OpenPeriod,
  presetPeriod,
  useFilters,
  usePagedList,
} from '@/foundation/widgets'
import { presetOf, type PeriodPreset } from '@/foundation/widgets/period/period'
import { storehouseFilter } from '@/domain/company/pickers/filterFields'
import { getCategoryList } from '@/domain/goods/api/dictionaries'
import { pickCategory } from '@/domain/goods/pickers'
import { getReconciledGoods, getReconciledTotals } from '../api'
import { type SortKey, sortQuery, tapColumn } from './query'

const lastCondition = remembered('trainQueryCondition', { for: 'user', as: isRecord })

const PRESETS: readonly PeriodPreset[] = [
  'today',
  'yesterday',
  'last7Days',
  'last30Days',
  'thisMonth',
  'thisYear',
]

interface Filters {
  period?: OpenPeriod
  storehouse?: { id: number; name: string }
  category?: { id: number; name: string } | null
  searchKey: string
}

const COLUMNS = [
  { key: 'takeStoredNumber', text: '接班数量' },
  { key: 'inStoredNumber', text: '入库数量' },
  { key: 'saleNumber', text: '销售数量' },
  { key: 'handStoredNumber', text: '交班数量' },
]

/** A range of days that has no name is the one to open on next time. */
function rememberedPeriod(): OpenPeriod | undefined {
  const stored = lastCondition.value
  if (!stored) return undefined
  // A missing, zero or unreadable time becomes undefined. One side is enough, so a range that is
  // open at its start or end is restored too.
  const [begin, end] = [Number(stored.beginTime) || undefined, Number(stored.endTime) || undefined]
  return begin || end ? { begin, end } : undefined
}

function rememberPeriod(period?: OpenPeriod) {
  // A preset or a cleared period writes nothing, so a range stored earlier stays.
  if (!period || presetOf(period, PRESETS)) return
  lastCondition.value = { timePeriod: 'other', beginTime: period.begin, endTime: period.end }
}

export function useTrainReconciliation() {
  const screen = useScreen<'eventmenu.trainReconciliation'>()
  const filters = useFilters<Filters>(
    () => ({ period: presetPeriod('today'), searchKey: '' }),
    () => [
      {
        kind: 'period',
        key: 'period',
        label: '接班时间',
        presets: PRESETS,
        optional: true,
        openEnded: true,
      },
      storehouseFilter('storehouse', { withStopped: true, ofCompany: true }),
      {
        kind: 'picker',
        key: 'category',
        label: '分类',
        pick: (current) => pickCategory({ selectedId: current?.id, isShowAllItem: true }),
        text: ({ name }) => name,
      },
      {
        kind: 'text',
        key: 'searchKey',
        label: '商品',
        placeholder: '名称/货号/条码',
        scan: () => scanCode(),
      },
    ],
  )
  const last = rememberedPeriod()
  // Done before the list and the totals are set up, so that their first query already has the
  // remembered period.
  if (last) filters.set({ period: last })
  followTodayIn(filters)

  async function open() {
    if (await filters.open()) rememberPeriod(filters.values.value.period)
  }

  // The order of the entries is the order of sorting: the first column leads, and later ones
  // decide between equal rows.
  const sidxArr = ref<SortKey[]>([])

  async function searched({ period, storehouse, category, searchKey }: Filters) {
    // A category stands for its whole branch, so the ids under it are looked up first. Null or
    // undefined sends no category.
    const ids = category ? getCategoryChildIds(await getCategoryList(), category.id) : undefined
    // Either side may be missing and is then left out. The end is sent as the beginning of the day
    // after it, so that the last day counts in full.
    const { begin, end } = period ?? {}
    return {
      storehouseId: storehouse?.id,
      categoryId: ids,
      searchKey,
      beginCreateTime: (begin && transferGMTStringtoBJTime(begin)) || undefined,
      endCreateTime: (end && transferGMTStringtoBJTime(getOffsetDayBegin(end, 1))) || undefined,
    }
  }

  const list = usePagedList({
    query: () => ({ ...filters.values.value, ...sortQuery(sidxArr.value) }),
    // `sidx` and `sort` are taken out first, because `searched` only knows the filters; they are
    // added back unchanged.
    load: async (page, { sidx, sort, ...asked }) =>
      getReconciledGoods(page, { ...(await searched(asked)), sidx, sort }),
    key: (row) => row.goodsSn,
  })
  // Neither another order nor a further page changes them.
  const totals = useLoad(async () => getReconciledTotals(await searched(filters.values.value)), {
    query: filters.values,
  })
  // `confirm` on the shift screen marks `shifts` stale, and both the rows and the totals may then
  // have changed.
  screen.onStale('shifts', () => Promise.all([list.reload(), totals.reload()]))

  return {
    filters: { ...filters, open },
    list,
    totals,
    sidxArr,
    // The entries are built at each tap, so arrows and check marks show the order as it is then.
    chooseSort(tap: Event) {
      const arrow = { asc: ' ↑', desc: ' ↓' }
      const entries = COLUMNS.map(({ key, text }) => {
        const sorted = sidxArr.value.find((entry) => entry.key === key)
        return {
          text: text + (sorted ? arrow[sorted.value] : ''),
          checked: !!sorted,
          // `tapColumn` returns a new array, and assigning it changes the list's query. Three taps
          // on one column give descending, ascending and unsorted.
          run: () => (sidxArr.value = tapColumn(sidxArr.value, key)),
        }
      })
      return showMenu(tap, entries)
    },
    showGoodImage: (imgUrl: string) =>
      imgUrl ? viewPictures({ items: [{ url: imgUrl }] }) : toastShow('此商品暂无图片'),
  }
}
