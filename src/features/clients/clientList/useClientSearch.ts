import { shopFilter, staffFilter } from '@/domain/company/pickers/filterFields'
import { computed, ref } from 'vue'
import { scanCode, useScanner } from '@/foundation/services'
import { useScreen } from '@/foundation/platform'
import { showMenu, useFilters, usePagedList, type FilterField } from '@/foundation/widgets'
import { clientListQuery, getClientRows, keywordQuery } from '../api'
import { useClientNames } from '../names'
import { getClientItems } from '@/domain/goods/api/clientItems'
import { showClientItemMenu } from '@/domain/goods/pickers/clientItems'
import { pickClientTags } from '../pickers/tags'
import { checkCreated, filterQuery, type ClientFilters, type ClientSort } from '../rules/listQuery'
import type { ClientTag } from '../types'

const NO_SALER = { val: 0, text: '未归属' }

const allOr = (...texts: string[]) => ['全部', ...texts].map((text, value) => ({ value, text }))

const DEBT_TYPES = allOr('有欠款', '有余额', '已结清')

export const debtText = (type: number) => (type ? DEBT_TYPES[type]?.text : undefined)
export const tagsText = (tags: ClientTag[]) => tags.map(({ name }) => name).join('、')
const pickTags = (selected?: ClientTag[]) => pickClientTags({ selected, isFilter: true })

const FIELDS: FilterField<ClientFilters>[] = [
  { kind: 'chips', key: 'showDebtType', label: '欠款情况', options: DEBT_TYPES },
  { kind: 'chips', key: 'enabled', label: '客户状态', options: allOr('启用', '停用') },
  { kind: 'picker', key: 'tags', label: '客户标签', pick: pickTags, text: tagsText },
  staffFilter('saler', '销售员', { first: [NO_SALER] }),
  shopFilter('storeUser', { ofCompany: true }),
  { kind: 'text', key: 'area', label: '地区', placeholder: '省、市、区或街道' },
  { kind: 'chips', key: 'memberShop', label: '商城会员', options: allOr('是', '否') },
  { kind: 'chips', key: 'viewShopState', label: '访问微商城', options: allOr('允许', '禁止') },
  {
    kind: 'period',
    key: 'created',
    label: '创建时间',
    optional: true,
    untilToday: true,
    maxDays: Infinity,
    openEnded: true,
    check: checkCreated,
  },
]

export interface SearchStart {
  searchKey?: string
  filters?: Partial<ClientFilters>
}

/** The clients that a keyword, a category and the filter panel let through. A batch has no sort. */
export function useClientSearch(start: SearchStart, sort?: () => ClientSort) {
  const screen = useScreen()
  const searchKey = ref(start.searchKey ?? '')
  const filters = useFilters<ClientFilters>(
    () => ({ tags: [], enabled: 1, showDebtType: 0, memberShop: 0, viewShopState: 0 }),
    () => FIELDS,
  )
  filters.set(start.filters ?? {})

  const list = usePagedList({
    query: () => ({
      ...keywordQuery(searchKey.value),
      ...filterQuery(filters.values.value),
      ...sort?.(),
    }),
    load: (page, query) => (sort ? clientListQuery : getClientRows)({ ...query, page }),
    key: (client) => client.clientId,
  })
  screen.onStale(['clients', 'balances'], list.reload)

  // The chosen category may have been renamed or deleted.
  screen.onStale('clientItems', async () => {
    const items = await getClientItems()
    filters.set({ clientItem: items.find(({ id }) => id === filters.values.value.clientItem?.id) })
    await list.reload()
  })

  const { take } = useScanner((code) => (searchKey.value = code))

  async function scan() {
    const code = await scanCode({ failure: '二维码扫描失败！' })
    if (code) take(code)
  }

  const chooseClientItem = (tap: Event) =>
    showClientItemMenu(tap, filters.values.value.clientItem?.id, (clientItem) =>
      filters.set({ clientItem }),
    )

  async function chooseTags() {
    const tags = await pickTags(filters.values.value.tags)
    if (tags) filters.set({ tags })
  }

  const chooseDebtType = (tap: Event) =>
    showMenu(
      tap,
      DEBT_TYPES.map(({ value, text }) => ({
        text,
        checked: value === filters.values.value.showDebtType,
        run: () => filters.set({ showDebtType: value }),
      })),
    )

  const isNarrowed = computed(
    () => !!(searchKey.value || filters.count.value || filters.values.value.clientItem),
  )

  function reset() {
    searchKey.value = ''
    filters.reset()
  }

  return {
    searchKey,
    filters,
    list,
    namesOf: useClientNames(),
    isNarrowed,
    reset,
    scan,
    chooseClientItem,
    chooseTags,
    chooseDebtType,
  }
}

export type ClientSearch = ReturnType<typeof useClientSearch>
