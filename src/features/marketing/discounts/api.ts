/*
 * Talks to the cloud about limited-time discounts: lists them, finds goods for them, saves and
 * revokes them. Goods come through `selectGoods` and are turned into `DiscountGoods`. Opening an
 * activity takes two requests, first for its discount rows and then for the goods they name,
 * joined by the unit's key. `saveDiscount` hands back the reply unchecked, so its caller has to
 * look for a refusal.
 */
import type { GoodsQuery } from '@/domain/goods/pickers/goodsSearch'
import {
  diraServices,
  type Envelope,
  type FormFields,
  isRequestFailure,
  type OptionListPage,
  pageOf,
  RequestError,
  type RowsPage,
  type SaveTicket,
  unlessRefused,
} from '@/foundation/core/http'
import { filled } from '@/foundation/core/http/sent'
import type { DiscountRow, SavedDiscount, SentDiscountGoods } from './types'
import { toDiscountGoods } from '../rules/discounts'

const PATH = '/admin/inner/marketing'
/** All rows of an activity come in one reply. */
const ALL_ROWS = 10_000

export async function getDiscounts(page: number, status: number) {
  const reply = await diraServices.postEncode<RowsPage<DiscountRow>>(
    `${PATH}/activityRecordListJSON.ac`,
    undefined,
    { params: { page, status } },
  )
  return pageOf(unlessRefused(reply), (row) =>
    filled<DiscountRow>({ activityName: '', updaterName: '' }, row),
  )
}

/** These two replies may be long, and the user is told which of them did not come. */
const namingTimeout = (action: string) => (error: unknown) => {
  const isLost = isRequestFailure(error) && error.kind === 'noReply'
  // Other failures keep their own error; a lost reply alone is renamed after the action.
  if (!isLost) throw error
  throw new RequestError('noReply', { message: `网络请求超时,请重试(${action}, status:0)` })
}

const GOODS_ACTION = 'goodsSelectForActivitySpu.ac'

async function selectGoods(query: FormFields) {
  const reply = await diraServices
    .postEncode<OptionListPage<SentDiscountGoods>>(`/admin/inner/goods/${GOODS_ACTION}`, query)
    .catch(namingTimeout(GOODS_ACTION))
  return unlessRefused(reply)
}

/** Goods items to put into an activity, at their full price. */
export async function findDiscountGoods(page: number, query: GoodsQuery) {
  const { keyword: searchKey, brandIds, categoryIdsStr, sidx, sord } = query
  // Sorting by `name` with `asc` gives "name asc"; an empty `sidx` stays empty.
  const sortParams = sidx && `${sidx} ${sord}`
  const reply = await selectGoods({
    page,
    searchKey,
    blandIdsStr: brandIds.join(),
    categoryIdsStr,
    sidx,
    sord,
    sortParams,
  })
  return pageOf(reply, toDiscountGoods)
}

export async function getGoodsItems(spuIds: number[], held?: Map<string, number | undefined>) {
  // A new activity that begins without goods ends here, with no request.
  if (spuIds.length === 0) return []
  const { optionList } = await selectGoods({ status: 3, spuIds })
  return (optionList ?? []).map((goods) => toDiscountGoods(goods, held))
}

/** The goods of an activity with the discounts that it holds for their units. */
export async function getGoodsOfDiscount(activityId?: number) {
  const action = 'getGoodsActivityPriceListJSON.ac'
  type Row = { spuId: number; idUnitId: string; activityDiscount: number }
  const reply = await diraServices
    .postEncode<RowsPage<Row>>(`${PATH}/${action}`, undefined, {
      params: { pageSize: ALL_ROWS, activityId, searchMode: 1 },
    })
    .catch(namingTimeout(action))
  const { rows } = pageOf(unlessRefused(reply))
  // Keys become strings, so that 5 and "5" meet. A row without a discount stays in the map as
  // `undefined`, which keeps it distinct from a unit that has no row.
  const held = new Map(rows.map((row) => [String(row.idUnitId), row.activityDiscount ?? undefined]))
  // An item with three units may have three rows, yet is asked for once. Rows without a `spuId`
  // drop out.
  const spuIds = new Set(rows.flatMap((row) => row.spuId ?? []))
  return getGoodsItems([...spuIds], held)
}

/** A refusal may name goods that cannot take part, in its `object`. */
export const saveDiscount = (discount: SavedDiscount, ticket: SaveTicket) =>
  diraServices.post<Envelope<DiscountRow | string[]>>(`${PATH}/saveActivityRecord.ac`, discount, {
    ticket,
  })

export async function destroyActivityRecord(activityId: number, ticket: SaveTicket) {
  const reply = await diraServices.postEncode<Envelope>(
    `${PATH}/destroyActivityRecord.ac`,
    undefined,
    { params: { activityId }, ticket },
  )
  unlessRefused(reply)
}
