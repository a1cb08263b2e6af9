/*
 * Reads the ledger, the receipt status of orders and the deposits of a client, and the staff who
 * may have handled them. Two builders, `ledgerQuery` and `receiptStatusQuery`, turn the user's
 * conditions into request fields; the reading functions add the page number and unwrap the reply.
 * The builders are separate from the requests, so one query can serve page after page.
 */
import {
  accepted,
  diraServices,
  type Envelope,
  HttpActionConstant,
  type RowsPage,
  unlessRefused,
} from '@/foundation/core/http'
import { getDayBegin, getOffsetDayBegin } from '@/foundation/core/time/dates'
import type { Saler } from '@/domain/company/types'
import { type Period, periodQuery } from '@/foundation/widgets'
import { deviceDays } from './receiptApi'
import type { LedgerRecord, OrderReceiptStatus, ReceiptStatusTotals } from './types'

interface Named {
  id: number
  name: string
}

interface CommonCondition {
  period: Period
  businessSn: string
  account?: Named
  handler?: Saler
}

export interface RecordCondition extends CommonCondition {
  /** Only one of these two is set. */
  orderItemType?: number
  showDebtType?: number
  accountItem?: Named
}

/** What the ledger asks for, and what its statements are made from. */
export function ledgerQuery(oppositeSideId: number, condition: RecordCondition) {
  // Unset filters are sent as empty strings instead of being left out. The end of the period is
  // the start of the day after it: for 1 to 3 March the query runs to the start of 4 March.
  return {
    oppositeSideId,
    businessSn: condition.businessSn,
    showDebtType: condition.showDebtType ?? '',
    createTimeBegin: getDayBegin(condition.period.begin),
    createTimeEnd: getOffsetDayBegin(condition.period.end, 1),
    sidx: 'createTime',
    sord: 'desc',
    accountId: condition.account?.id ?? '',
    businessItem: condition.accountItem?.id ?? '',
    handlerId: condition.handler?.val ?? '',
    orderItemType: condition.orderItemType ?? '',
  }
}

export type LedgerQuery = ReturnType<typeof ledgerQuery>

export async function getClientLedger(page: number, query: LedgerQuery) {
  type Reply = { data: RowsPage<LedgerRecord>; totalNeedAmount?: number; totalRealAmount?: number }
  // The opening debt depends on the client and the beginning of the period alone, so the other
  // filters are not sent for it.
  const { oppositeSideId, createTimeBegin } = query
  // Both replies are needed: if either request fails, there is no page at all. The opening debt is
  // asked for again with each page.
  const [records, opening] = await Promise.all([
    diraServices.post<Reply>('/admin/inner/finance/banlance/record/clientRecordPageList.ac', {
      page,
      ...query,
    }),
    diraServices.post<Envelope<number | undefined>>(
      '/admin/inner/finance/banlance/record/getInitialDebt.ac',
      {
        oppositeSideId,
        createTimeBegin,
      },
    ),
  ])
  const { data, totalNeedAmount, totalRealAmount } = unlessRefused(records)
  // Missing sums and a missing opening debt count as 0 on whichever page, so callers get numbers
  // throughout.
  return {
    ...data,
    totalNeedAmount: totalNeedAmount ?? 0,
    totalRealAmount: totalRealAmount ?? 0,
    initialDebt: unlessRefused(opening).object ?? 0,
  }
}

/**
 * Each entry pairs the text shown with the sort field and direction that `receiptStatusQuery`
 * passes on.
 */
export const ORDER_SORTS = {
  oldestFirst: { text: '时间从早到晚', sidx: 'businessTime', sord: 'asc' },
  newestFirst: { text: '时间从晚到早', sidx: 'businessTime', sord: 'desc' },
  mostOwedFirst: { text: '欠款从多到少', sidx: 'receivableDebt', sord: 'desc' },
}

export interface ReceiptStatusCondition extends CommonCondition {
  debtStatus?: number
  sort: { sidx: string; sord: string }
}

/** What the list of orders by their receipts asks for. */
export function receiptStatusQuery(clientId: number, condition: ReceiptStatusCondition) {
  const { sort, account, businessSn, handler, debtStatus } = condition
  // The period's bounds go by other names in this request, hence the renaming.
  const { createTimeBegin: beginTime, createTimeEnd: endTime } = periodQuery(condition.period)
  // Unlike in `ledgerQuery`, an unset filter is left out altogether, since spreading undefined or
  // an empty string adds no field. A `debtStatus` of 0 is left out in the same way.
  return {
    sord: sort.sord,
    clientId,
    sidx: sort.sidx,
    beginTime,
    endTime,
    ...(account && { accountId: account.id }),
    ...(businessSn && { ordersSn: businessSn }),
    ...(handler && { handlerId: handler.val }),
    ...(debtStatus && { debtStatus }),
  }
}

export async function getSaleGroupByReceiptStatusListJson(
  page: number,
  query: ReturnType<typeof receiptStatusQuery>,
) {
  // The rows and their totals come in one envelope, with the totals under `extData`.
  type Reply = Envelope<RowsPage<OrderReceiptStatus> & { extData: ReceiptStatusTotals }>
  const path = '/admin/inner/report/sale/getSaleGroupByReceiptStatusListJson.ac'
  return accepted(await diraServices.postEncode<Reply>(path, { page, ...query }))
}

export async function getDepositRecords(
  page: number,
  { period, ...query }: { oppositeSideId: number; accountId?: number; period?: Period },
) {
  // `period` is taken out of the query first, so the body holds it only in the form that
  // `deviceDays` gives it.
  const body = { page, ...query, ...deviceDays(period) }
  const path = '/admin/inner/finance/banlance/record/clientDepositRecordList.ac'
  return unlessRefused(await diraServices.post<RowsPage<LedgerRecord>>(path, body))
}

/** Everybody who may have handled a record, in whichever store. */
export async function getHandlers(): Promise<Saler[]> {
  // The list is read through the caching client; a reply without `optionList` gives an empty list.
  const { ALLCOMPANYUSER } = HttpActionConstant
  return (
    (await diraServices.httpCacheGet.get<{ optionList?: Saler[] }>(ALLCOMPANYUSER)).optionList ?? []
  )
}
