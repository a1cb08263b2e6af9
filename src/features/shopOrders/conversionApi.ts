import {
  accepted,
  diraServices,
  type Envelope,
  pageOf,
  type RowsPage,
  type SaveTicket,
  unlessRefused,
} from '@/foundation/core/http'
import { allPages } from '@/foundation/core/http/allPages'
import { getDayBeginStr, getDayEndStr, getOffsetDayBeginStr } from '@/foundation/core/time/dates'
import { markStale } from '@/foundation/platform'
import { getShopOrders } from './api'
import type { ConvertedOrder, SoldBatch, TransInfo } from './conversionTypes'
import type { SearchPeriod } from './rules/conversion'
import { type MemberOrder, ORDERSTATUS, type TransferredOrder } from './types'

const PATH = '/admin/shop/wechat/memberOrders'

/** Converts, and tells the lists of orders and sales even when the answer is lost. */
async function converting<Payload>(action: string, body: object, ticket: SaveTicket) {
  try {
    return await diraServices.post<Envelope<Payload>>(`${PATH}/${action}.ac`, body, { ticket })
  } finally {
    markStale('shopOrders')
    markStale('documents')
    markStale('stock')
    markStale('balances')
  }
}

/** The shop's payment settings must be changed before orders can become sales. */
export const NEEDS_PAYMENT_SETTINGS = 1408

/** Makes a draft sale order of each. */
export const toSaleOrders = (orders: TransferredOrder[], ticket: SaveTicket) =>
  converting('batchTransToWholesaleOrder', orders, ticket)

/** Makes a sale order of each, and sells it at once. */
export const sellOrders = (orders: TransferredOrder[], ticket: SaveTicket) =>
  converting<SoldBatch>('batchTransToWoutOrder', orders, ticket)

/** One sale order for each buyer. */
export async function mergeOrders(transInfos: TransInfo[], sells: boolean, ticket: SaveTicket) {
  const action = sells
    ? 'batchTransToWoutOrderMergeByClient'
    : 'batchTransToWholesaleOrderMergeByClient'
  return accepted(await converting<ConvertedOrder[]>(action, { transInfos }, ticket)) ?? []
}

/** A buyer with her orders that wait to become sales. */
export interface MemberOrders {
  memberId: string
  orderList: MemberOrder[]
}

interface MemberQuery extends Omit<SearchPeriod, 'key'> {
  clientName: string
}

const ORDERS_AT_ONCE = 100

/** The members come as ids only, so their orders take a second request, whose period ends later. */
export async function getMembersWithOrders(
  page: number,
  { clientName, beginTime, endTime }: MemberQuery,
) {
  const begin = beginTime === null ? null : getDayBeginStr(beginTime)
  const reply = await diraServices.post<RowsPage<number>>(
    `${PATH}/queryMemberIdList.ac`,
    { clientName, beginTime: begin, endTime: endTime === null ? null : getDayEndStr(endTime) },
    { params: { page } },
  )
  const { rows, total } = pageOf(unlessRefused(reply))
  // In a bare list, ids keep the form in which they came.
  const memberIds = [...new Set(rows.map(String))]
  const query = {
    state: ORDERSTATUS.pending,
    memberIdStr: memberIds.join(),
    pageSize: ORDERS_AT_ONCE,
    beginTime: begin ?? undefined,
    endTime: endTime === null ? undefined : getOffsetDayBeginStr(endTime, 1),
  }
  const orders =
    memberIds.length > 0 ? await allPages((at) => getShopOrders({ ...query, page: at })) : []
  const members = memberIds.map((memberId): MemberOrders => ({
    memberId,
    orderList: orders.filter((order): order is MemberOrder => String(order.memberId) === memberId),
  }))
  return { rows: members.filter(({ orderList }) => orderList.length > 0), total: total ?? 0 }
}
