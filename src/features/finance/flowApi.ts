/*
 * Talks to the back end about account records: the flow with its sums, the turnover of accounts,
 * and the linking of a payment to a client. Conditions from the filters are translated into the
 * query's field names, and rows come back with their account and item looked up by id. The flow
 * and the search by number share getRecords, so both yield rows of the same shape.
 */
import { getAccountFinder } from '@/domain/accounts/api'
import { getAccountBalances } from '@/domain/accounts/managementApi'
import { changingBalances } from '@/domain/ledger/staleMarks'
import type { Named } from '@/domain/ledger/types'
import {
  accepted,
  diraServices,
  type Envelope,
  pageOf,
  type RowsPage,
  type SaveTicket,
  unlessFailed,
  unlessRefused,
  withoutEmptyFields,
} from '@/foundation/core/http'
import type { Sent } from '@/foundation/core/http/sent'
import { getDayBegin, getOffsetDayBegin } from '@/foundation/core/time/dates'
import { type Period, periodQuery } from '@/foundation/widgets'
import type {
  AccountTurnover,
  Direction,
  FinanceRecord,
  FlowSums,
  WireFinanceRecord,
} from './types'

export interface SummaryCondition {
  period: Period
  account?: Named
  accountItem?: Named
  store?: { val: number; text: string }
}

/**
 * The flow has no filter by store, so that field is taken out here.
 */
export interface FlowCondition extends Omit<SummaryCondition, 'store'> {
  handler?: { val: number; text: string }
  /** Only one of these two is set. */
  client?: { val: number; text: string }
  supplier?: { id: number; text: string; discount: number }
  transactionType?: Direction
  paymentMethod?: string
}

/**
 * Widens the period to whole days. The end sent is the start of the following day: a period ending
 * on 5 May at 15:00 is sent as 6 May 0:00, so that the last day is covered in full.
 */
const daysOf = ({ begin, end }: Period) => ({
  createTimeBegin: getDayBegin(begin),
  createTimeEnd: getOffsetDayBegin(end, 1),
})

/**
 * Records and the account finder are asked for at the same time, and a failure of either fails the
 * whole call. The rows carry only ids, which the finder turns into an account and an item.
 */
async function getRecords(query: object) {
  type Reply = RowsPage<WireFinanceRecord> & { summary: FlowSums }
  const [reply, { accountOf, accountItemOf }] = await Promise.all([
    diraServices.post<Reply>(
      '/admin/inner/finance/banlance/record/companyRecordListJSON.ac',
      query,
    ),
    getAccountFinder(),
  ])
  // Null numbers and remarks become empty strings here, so that callers can pass them on without
  // checking.
  const toRecord = (row: Sent<WireFinanceRecord>): FinanceRecord => ({
    ...row,
    businessSn: row.businessSn ?? '',
    remark: row.remark ?? '',
    account: accountOf(row.accountId),
    accountItem: accountItemOf(row.businessItem),
  })
  const page = unlessRefused(reply)
  // The sums travel beside the rows of each page; the flow screen reads them from the list's
  // summary.
  return { ...pageOf(page, toRecord), sums: page.summary }
}

/**
 * Newest records come first. Conditions that are not set are still sent, as null for client and
 * supplier and as an empty string for the texts.
 */
export const getFlow = (page: number, condition: FlowCondition & { remark?: string }) =>
  getRecords({
    ...daysOf(condition.period),
    accountId: condition.account?.id,
    businessItem: condition.accountItem?.id,
    handlerId: condition.handler?.val,
    clientId: condition.client?.val ?? null,
    supplierId: condition.supplier?.id ?? null,
    transactionType: condition.transactionType ?? '',
    paymentMethod: condition.paymentMethod ?? '',
    remark: condition.remark ?? '',
    sidx: 'createTime',
    sord: 'desc',
    page,
  })

/** All that one number has moved. */
export const getRecordsOfNumber = async (businessSn: string) =>
  (await getRecords({ businessSn })).rows

/**
 * A store value below 0 is not sent, so it does not narrow the result. With -1 the storeId is
 * undefined, while 0 is sent as a store of its own.
 */
const narrowingOf = ({ account, accountItem, store }: SummaryCondition) => ({
  accountId: account?.id,
  businessItem: accountItem?.id,
  storeId: store && store.val >= 0 ? store.val : undefined,
})

/** Each account's turnover in the period, beside what it holds now. */
export async function getTurnovers(page: number, condition: SummaryCondition) {
  // The balances are an extra. When they can't be had, balanceOf is undefined and the turnover
  // rows are still returned, with no balance.
  const [reply, balanceOf] = await Promise.all([
    diraServices.postEncode<RowsPage<AccountTurnover>>(
      '/admin/inner/finance/banlance/record/accountFinaceList.ac',
      withoutEmptyFields({ ...periodQuery(condition.period), ...narrowingOf(condition), page }),
    ),
    unlessFailed(getAccountBalances()),
  ])
  // The null check uses ==, so a row with a missing or null account id gets no balance, while an
  // id of 0 is still looked up.
  return pageOf(unlessRefused(reply), (row) => ({
    ...row,
    balance: row.accountId == null ? undefined : balanceOf?.(row.accountId),
  }))
}

/**
 * Takes the same condition as getTurnovers but no page. The period goes through daysOf here and
 * through periodQuery there, so a change to one helper does not reach both.
 */
export const getTurnoverSums = async (condition: SummaryCondition) =>
  accepted(
    await diraServices.post<Envelope<FlowSums & { banlanceAmountSum: number }>>(
      '/admin/inner/finance/banlance/record/accountFinaceSum.ac',
      { ...daysOf(condition.period), ...narrowingOf(condition) },
    ),
  )

/** Books a payment by QR code to a client. */
export async function associateClient(trade: FinanceRecord, clientId: number, ticket: SaveTicket) {
  const { businessSn, businessItem, accountId, createTime, optimisticLockVersion } = trade
  // Only these fields are sent, not the whole row, since getRecords has added looked-up objects to
  // it. The lock version must be the one the row was loaded with, as it tells the back end which
  // state of the record the user saw.
  const tradeItem = {
    clientId,
    businessSn,
    businessItem,
    accountId,
    createTime,
    optimisticLockVersion,
    outAmount: trade.outAmount,
    inAmount: trade.inAmount,
  }
  const path = '/admin/inner/finance/banlance/record/associateClient.ac'
  accepted(await changingBalances(diraServices.post<Envelope>(path, tradeItem, { ticket })))
}
