/*
 * Keeps the state behind a picker of clients to text. The search text and filters feed a paged
 * list, while the recently texted numbers are loaded apart from it, whenever the count of days
 * changes. One check, hindranceOf, reads those numbers and decides who may be ticked, so rows can
 * become barred without the list loading again. The ticks taken over, the select-all and the
 * selection handed out are filtered by that same check.
 */
import { computed, ref, shallowRef, watch } from 'vue'
import type { ClientItem } from '@/domain/goods/types'
import { getPositiveInt } from '@/foundation/core/numbers/numberTexts'
import { isHidden, shownNumber } from '@/foundation/core/text/phoneNumbers'
import { reportFailure, toastShow, withSpinner } from '@/foundation/platform'
import { useFilters, usePagedList, useTicks } from '@/foundation/widgets'
import { clientItemFilter } from '../pickers/clientFilter'
import type { SmsClient } from '../types'
import { getRecentSmClientPhone, getSmsClients } from './api'

interface SmsClientFilters {
  clientItem?: Pick<ClientItem, 'id' | 'name'>
  area?: string
  /** Leaves out who had a message in this many days. */
  isFilterRecentPhone: boolean
  filterRecentPhoneDays?: string
}

const DEFAULT_DAYS = '7'

export function useSmsClients(props: { ticked?: readonly SmsClient[] }) {
  const searchKey = ref('')
  const filters = useFilters<SmsClientFilters>(
    () => ({ isFilterRecentPhone: false, filterRecentPhoneDays: DEFAULT_DAYS }),
    (draft) => [
      clientItemFilter('clientItem'),
      { kind: 'text', key: 'area', label: '地区', placeholder: '省、市、区或街道' },
      { kind: 'switch', key: 'isFilterRecentPhone', label: '不选近期已发过短信的客户' },
      draft.isFilterRecentPhone && {
        kind: 'text',
        key: 'filterRecentPhoneDays',
        label: '近期天数',
        placeholder: '天数',
        uncounted: true,
      },
    ],
  )
  const list = usePagedList({
    query: () => ({
      searchKey: searchKey.value,
      clientItem: filters.values.value.clientItem?.id ?? ('' as const),
      area: filters.values.value.area ?? '',
    }),
    load: getSmsClients,
    // Rows without an id all carry 0, so they get no key rather than a shared one.
    key: ({ id }) => id || undefined,
  })

  // Replace the set whole, since a shallowRef does not notice numbers added in place.
  const recentSmClientPhones = shallowRef<ReadonlySet<string>>(new Set())
  // 0 means that the switch is off, and the watcher below then empties the set.
  const recentDays = computed(() => {
    const { isFilterRecentPhone, filterRecentPhoneDays } = filters.values.value
    return isFilterRecentPhone ? getPositiveInt(filterRecentPhoneDays ?? '') : 0
  })
  watch(recentDays, async (days) => {
    if (days <= 0) return void (recentSmClientPhones.value = new Set())
    try {
      const phones = await withSpinner(getRecentSmClientPhone(days))
      // If the user goes from 7 days to 3 while the request runs, the answer for 7 no longer
      // matches and is dropped.
      if (days === recentDays.value) recentSmClientPhones.value = new Set(phones)
    } catch (error) {
      // Left on, the filter would pass clients that it should leave out.
      filters.set({ isFilterRecentPhone: false })
      reportFailure(error)
    }
  })

  /** Why a client gets no message, if so. */
  function hindranceOf({ id, cellphone }: SmsClient): string | undefined {
    if (id <= 0 || !shownNumber(cellphone)) return '未填写手机号'
    if (isHidden(cellphone)) return '没有查看手机号的权限，不能发短信'
    // With the filter off the set is empty, so this last check bars nobody.
    return recentSmClientPhones.value.has(cellphone) ? '近期已发过短信' : undefined
  }
  const mayGet = (client: SmsClient) => !hindranceOf(client)

  const ticks = useTicks({ rows: computed(() => list.rows.value.filter(mayGet)), key: list.key })
  // This runs once, before any recent numbers are loaded, so `selected` below has to filter again.
  ticks.add(props.ticked?.filter(mayGet) ?? [])

  function toggle(client: SmsClient) {
    const hindrance = hindranceOf(client)
    // A hindrance only stops ticking: a client who was ticked before it arose can still be
    // unticked.
    if (hindrance && !ticks.has(client)) toastShow(hindrance)
    else ticks.toggle(client)
  }

  /** All clients that the search finds, those of later pages too. */
  async function selectAllClient() {
    // Pressed again with everything ticked and no page left to load, it clears the ticks.
    if (ticks.isAll.value && !list.hasMore.value) return ticks.set([])
    // If loading does not complete, the ticks stay as they were instead of covering half the
    // clients.
    if (!(await withSpinner(list.loadAll()))) return
    const found = list.rows.value.filter(mayGet)
    if (found.length === 0) toastShow('暂无录有手机号客户可选')
    else ticks.set(found)
  }

  /** Pulling the list begins anew, but for the words that were typed. */
  function doRefresh() {
    // After a failure the ticks and filters are kept, so that pulling repeats the same query.
    if (!list.failure.value) {
      ticks.set([])
      filters.set({ clientItem: undefined, area: undefined })
    }
    return list.refresh()
  }

  return {
    searchKey,
    filters,
    list: { ...list, refresh: doRefresh },
    hindranceOf,
    has: ticks.has,
    toggle,
    selection: {
      selected: computed(() => ticks.selected.value.filter(mayGet)),
      isAll: computed(() => ticks.isAll.value && !list.hasMore.value),
      toggleAll: selectAllClient,
    },
  }
}
