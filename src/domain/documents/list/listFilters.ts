import type { ComStoreOption, Saler, Storehouse } from '@/domain/company/types'
import { type OpenPeriod, type PeriodRules, periodQuery } from '@/foundation/widgets'
import type { YesOrNo } from '../types'

/** A client or a supplier. */
export interface ListParty {
  val: number
  text: string
}

/** The filters that lists of documents share. A kind offers those it has, and adds its own. */
export interface DocumentFilters {
  period?: OpenPeriod
  party?: ListParty
  handler?: Saler
  storehouse?: Storehouse
  store?: ComStoreOption
  printStatus?: YesOrNo
  isShowPrintCounts?: boolean
}

/** All but the party, which each kind sends under a name of its own. */
export const sharedQuery = (filters: DocumentFilters) => ({
  ...periodQuery(filters.period),
  handlerId: filters.handler?.val,
  depotId: filters.storehouse?.id,
  storeId: filters.store?.val,
  printStatus: filters.printStatus,
  isShowPrintCounts: filters.isShowPrintCounts ? 1 : undefined,
})

/** As long as one likes, unless the kind has a `limit`. */
export const periodRules = (own?: PeriodRules): PeriodRules => ({
  optional: true,
  openEnded: true,
  maxDays: Infinity,
  ...own,
})

export const periodFilter = (own?: PeriodRules) =>
  ({ kind: 'period', key: 'period', label: '开单时间', ...periodRules(own) }) as const

export function yesOrNoFilter<Key extends string>(
  key: Key,
  label: string,
  yes: string,
  no: string,
) {
  const options: { value: YesOrNo; text: string }[] = [
    { value: 1, text: yes },
    { value: 0, text: no },
  ]
  return { kind: 'chips', key, label, options } as const
}

export const PRINT_FILTERS = [
  yesOrNoFilter('printStatus', '打印状态', '已打印', '未打印'),
  { kind: 'switch', key: 'isShowPrintCounts', label: '显示打印次数' },
] as const

export const OWN_SOURCES = [
  { value: 1, text: '手机开单' },
  { value: 2, text: '电脑开单' },
]
export const ORDER_SOURCES = [...OWN_SOURCES, { value: 3, text: 'Brindle商城' }]
