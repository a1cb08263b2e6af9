/*
 * Holds the filters of the client list and turns them into the query for the back end, without the
 * page, which the caller adds. A filter that narrows nothing becomes undefined. What 0 means
 * depends on the field: among the fixed choices it is dropped, for salesperson and store it is
 * sent.
 */
import type { Saler } from '@/domain/company/types'
import type { ClientListQuery, ClientTag } from '../types'
import type { ClientItem } from '@/domain/goods/types'

/** Among the fixed choices, 0 stands for all. */
export interface ClientFilters {
  clientItem?: Pick<ClientItem, 'id' | 'name'>
  tags: ClientTag[]
  area?: string
  saler?: Saler
  storeUser?: { val: number; text: string }
  enabled: number
  viewShopState: number
  showDebtType: number
  memberShop: number
  /**
   * Passed on unchanged, so undefined, not 0, leaves the source open.
   */
  source?: number
  componentUser: number
  created?: { begin?: number; end?: number }
}

/** Narrows nothing, so that each of these choices shows "全部" as taken. */
export const ANY_CLIENT = { showDebtType: 0, memberShop: 0, componentUser: 0, viewShopState: 0 }

export function filterQuery(filters: ClientFilters): Omit<ClientListQuery, 'page'> {
  // `|| undefined` drops 0 and empty text, while a bare `?.` lets 0 through; swapping one for the
  // other changes which clients are found.
  return {
    clientItem: filters.clientItem?.id,
    clientTagIds: filters.tags.map(({ id }) => id),
    area: filters.area || undefined,
    // Here 0 is a choice: no salesperson, and the public store.
    userId: filters.saler?.val,
    storeId: filters.storeUser?.val,
    status: filters.enabled || undefined,
    viewShopState: filters.viewShopState || undefined,
    showDebtType: filters.showDebtType || undefined,
    isShopMember: filters.memberShop || undefined,
    registerSource: filters.source,
    isComponentUser: filters.componentUser || undefined,
    createTimeBegin: filters.created?.begin,
    createTimeEnd: filters.created?.end,
  }
}

/**
 * Returns the message to show, or undefined when both ends are set or neither is.
 */
export function checkCreated({ begin, end }: NonNullable<ClientFilters['created']>) {
  if (!begin && end) return '开始时间不能为空！'
  return begin && !end ? '结束时间不能为空！' : undefined
}

/**
 * A sort names its column and its direction together, though the query allows either to be
 * missing.
 */
export type ClientSort = Required<Pick<ClientListQuery, 'sidx' | 'sord'>>
