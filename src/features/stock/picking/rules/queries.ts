/*
 * Turns the filters chosen on screen into query parameters, `listQuery` for the list of orders and
 * `taskQuery` for the lines of a task. Both take their time bounds and id lists from the same
 * helpers. They differ in how they write a filter that is not set: mostly undefined in the first,
 * null or an empty string in the second.
 */
import type { ComStoreOption, Saler, Storehouse } from '@/domain/company/types'
import type { YesOrNo } from '@/domain/documents/types'
import type { ChosenRoute } from '@/features/clients/routes/types'
import type { ClientTag } from '@/features/clients/types'
import { getOffsetMinuteBeginStr, transferGMTStringtoBJTime } from '@/foundation/core/time/dates'
import type { OpenPeriod } from '@/foundation/widgets'

export interface OrderFilters {
  status?: number
  orderNo?: string
  remarkKey?: string
  storehouse?: Storehouse
  store?: ComStoreOption
  routes?: ChosenRoute[]
  saler?: Saler
  handler?: Saler
  distributionUser?: Saler
  orderSource?: number
  printStatus?: YesOrNo
  tags?: ClientTag[]
  client?: { val: number; text: string }
}

export interface ListFilters extends OrderFilters {
  period: OpenPeriod
  pickingStatus?: number
}

export interface TaskFilters extends OrderFilters {
  period?: OpenPeriod
  /** The search text, while the panel is open. */
  goodsText?: string
  isAnonymous?: boolean
}

/**
 * `all` must stay first: `GOODS_ITEMS` cuts off the first entry to get the real fields.
 */
export const SEARCH_ITEMS = [
  { value: 'all', text: '全部' },
  { value: 'goodsName', text: '商品名称' },
  { value: 'goodsSn', text: '货号' },
  { value: 'barCode', text: '条码' },
  { value: 'specsKey', text: '规格' },
] as const

export type SearchItem = (typeof SEARCH_ITEMS)[number]

const GOODS_ITEMS = SEARCH_ITEMS.slice(1)

/**
 * For `all` this gives `商品名称/货号/条码/规格`.
 */
export const searchPlaceholder = ({ value, text }: SearchItem) =>
  value === 'all' ? GOODS_ITEMS.map((item) => item.text).join('/') : text

/** The last minute belongs to the period. */
function boundsOf({ begin, end }: OpenPeriod = {}) {
  // Null becomes undefined because the `''` defaults in `taskQuery` apply to undefined alone.
  const wallTime = (time: number | undefined, minutes: number) =>
    transferGMTStringtoBJTime(getOffsetMinuteBeginStr(time, minutes)) ?? undefined
  // Both bounds fall on a full minute, the end one minute later: 08:15:30 to 18:30:00 is asked as
  // 08:15:00 to 18:31:00.
  return { begin: wallTime(begin, 0), end: wallTime(end, 1) }
}

/**
 * An emptied choice gives the same as none at all, so it does not ask for records with no id.
 */
const idsOf = (records: readonly { id: number }[] = []) =>
  records.length > 0 ? records.map(({ id }) => id) : undefined

export function listQuery(filters: ListFilters) {
  const { begin, end } = boundsOf(filters.period)
  return {
    createTimeBegin: begin,
    createTimeEnd: end,
    status: filters.status,
    pickingStatus: filters.pickingStatus,
    orderNo: filters.orderNo ?? '',
    remarkKey: filters.remarkKey || undefined,
    storehouseId: filters.storehouse?.id,
    storeId: filters.store?.val,
    oppositeId: filters.client?.val,
    businessUserId: filters.saler?.val,
    handlerId: filters.handler?.val,
    distributionUserId: filters.distributionUser?.val,
    logisticsRouteIds: idsOf(filters.routes),
    clientTagIds: idsOf(filters.tags),
    orderSource: filters.orderSource,
    printStatus: filters.printStatus,
  }
}

/**
 * A chosen client wins over `isAnonymous`, which asks for client id 0. The words come from `text`;
 * `goodsText` is not read here. A status of 0 is a real choice and is sent as `'0'`.
 */
export function taskQuery(filters: TaskFilters, item: SearchItem, text: string) {
  const { begin = '', end = '' } = boundsOf(filters.period)
  // Under `all` every goods field gets the trimmed words; otherwise the chosen field alone does,
  // and the rest are sent empty.
  const textOf = (field: string) => ([field, 'all'].includes(item.value) ? text.trim() : '')
  return {
    ...Object.fromEntries(GOODS_ITEMS.map(({ value }) => [value, textOf(value)])),
    businessTimeBegin: begin,
    businessTimeEnd: end,
    remarkKey: filters.remarkKey ?? '',
    depotId: filters.storehouse?.id ?? null,
    storeId: filters.store?.val || null,
    clientId: filters.client?.val ?? (filters.isAnonymous ? 0 : null),
    clientTagIds: idsOf(filters.tags) ?? null,
    handlerId: filters.handler?.val ?? null,
    salerId: filters.saler?.val ?? null,
    orderSn: filters.orderNo || null,
    status: filters.status?.toString() ?? null,
    logisticsRouteIds: idsOf(filters.routes) ?? null,
    orderSource: filters.orderSource ?? null,
    printStatus: filters.printStatus ?? null,
    distributionUserId: filters.distributionUser?.val ?? null,
  }
}
