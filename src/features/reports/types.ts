import type { Saler, ComStoreOption } from '@/domain/company/types'
import type { NamedGoods, FilterCategory } from '@/domain/goods/types/list'
import type { OpenPeriod } from '@/foundation/widgets'

export interface Named {
  id: number
  name: string
}

export interface StockFilters {
  /** By number and name. */
  goods?: NamedGoods
  searchKey?: string
  category?: FilterCategory | null
  brand?: Named | null
  handler?: Saler
  store?: ComStoreOption
}

/** With what another screen opens such a report. A drill-down of its own gives `period` and `filters`. */
export interface StockReportParams<Filters> {
  period?: OpenPeriod
  filters?: Partial<Filters>
  beginTime?: number
  endTime?: number
  storeId?: number | null
  storeName?: string
}
