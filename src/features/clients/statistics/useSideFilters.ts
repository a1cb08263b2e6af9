/*
 * Defines the filters of the side panel and turns their values into query parameters. One table
 * lists which keys each view offers; it decides both the fields on the panel and the values that
 * reach the query. Values are stored for all views together, so changing the view hides a choice
 * without losing it.
 */
import { shopFilter, staffFilter, storehouseFilter } from '@/domain/company/pickers/filterFields'
import { includeEmoji } from '@/foundation/core/text/texts'
import { getReportAccounts } from '@/domain/accounts/api'
import { accountFilter } from '@/domain/accounts/pickers'
import { pickBrand } from '@/domain/goods/pickers'
import type { Saler } from '@/domain/company/types'
import { useFilters, type FilterField } from '@/foundation/widgets'
import { BUYING_VIEW, type BuyingView } from '../buyingTypes'

interface Named {
  id: number
  name: string
}

interface SideFilters {
  store?: { val: number; text: string }
  saler?: Saler
  storehouse?: Named
  brand?: Named | null
  handler?: Saler
  account?: Named
  ordersSn?: string
}

const nameOf = ({ name }: Named) => name

const FIELDS: FilterField<SideFilters>[] = [
  shopFilter('store', { ofCompany: true }),
  staffFilter('saler', '销售员', { isSearchParam: true }),
  storehouseFilter('storehouse', { withStopped: true }),
  {
    kind: 'picker',
    key: 'brand',
    label: '品牌',
    // The picker can answer null for all brands, which is why `brand` allows null. The query then
    // reads no id from it and sends undefined.
    pick: (brand) => pickBrand({ selectedId: brand?.id, isShowAllItem: true }),
    text: nameOf,
  },
  staffFilter('handler', '制单人', { isSearchParam: true }),
  accountFilter(getReportAccounts),
  {
    kind: 'text',
    key: 'ordersSn',
    label: '单据编号',
    check: (typed) =>
      includeEmoji(typed) ? '保存数据中存在不支持的特殊字符，请检查！' : undefined,
  },
]

/**
 * The `Record` type demands an entry for each view. A key missing from a view's list has no effect
 * there, even if it holds a value.
 */
const OFFERED: Record<BuyingView, (keyof SideFilters)[]> = {
  [BUYING_VIEW.goods]: ['store', 'saler', 'storehouse', 'brand'],
  [BUYING_VIEW.detail]: ['store', 'saler', 'storehouse', 'brand', 'handler', 'ordersSn'],
  [BUYING_VIEW.order]: ['store', 'saler', 'storehouse', 'account'],
}

/** The filter panel. A choice that the present view does not offer is kept, but narrows nothing. */
export function useSideFilters(view: () => BuyingView) {
  // Calls `view` afresh each time, so the panel and the query go by the same present view.
  const isOffered = (key: keyof SideFilters) => OFFERED[view()].includes(key)
  const filters = useFilters<SideFilters>(
    () => ({}),
    () => FIELDS.filter(({ key }) => isOffered(key)),
  )

  // A `handler` chosen in the detail view gives undefined in the goods view and applies again on
  // return.
  const inForce = <Key extends keyof SideFilters>(key: Key) =>
    isOffered(key) ? filters.values.value[key] : undefined

  // `storehouseStoreId` takes the shop and `storeHouseId` the storehouse, two names that are
  // easily swapped. Shops and staff carry their id in `val`, the others in `id`. Blanks inside an
  // order number are removed, so 'A 01 2' is sent as 'A012'.
  const query = () => ({
    storehouseStoreId: inForce('store')?.val,
    salerId: inForce('saler')?.val,
    storeHouseId: inForce('storehouse')?.id,
    blandId: inForce('brand')?.id,
    handlerId: inForce('handler')?.val,
    accountId: inForce('account')?.id,
    ordersSn: inForce('ordersSn')?.replace(/\s/g, ''),
  })

  return { filters, query }
}
