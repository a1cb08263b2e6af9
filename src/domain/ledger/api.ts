/*
 * Reads the balance and the ledger of a party and changes its opening debt, where the given
 * `PartyKind` supplies the paths and the name of the id field. A ledger page starts as a condition
 * that `ledgerQuery` turns into request fields; `getLedger` posts these and joins the rows with
 * account and handler names. `getLedgerSince` repeats that page by page for one open period. A
 * change of the debt runs through `changingBalances`, while the reads do not.
 */
import { getAllAccounts } from '@/domain/accounts/api'
import { getStaffNames } from '@/domain/company/api'
import type { Saler } from '@/domain/company/types'
import {
  accepted,
  diraServices,
  type Envelope,
  pageOf,
  type RowsPage,
  type SaveTicket,
  unlessFailed,
  unlessRefused,
} from '@/foundation/core/http'
import { allPages } from '@/foundation/core/http/allPages'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { getDayBegin, getOffsetDayBegin, preciseBeijingTime } from '@/foundation/core/time/dates'
import type { Period } from '@/foundation/widgets'
import type { PartyKind } from './partyKind'
import { changingBalances } from './staleMarks'
import type { LedgerRecord, Named, OpeningDebt, WireRecord } from './types'

export async function getBalance({ paths, idField }: PartyKind, id: number) {
  const params = { [idField]: id }
  const reply = await diraServices.post<{ banlance: number }>(paths.balance, undefined, { params })
  // A null balance becomes undefined, so callers have one missing value to test for. A balance of
  // 0 stays 0.
  return unlessRefused(reply).banlance ?? undefined
}

export async function updateOpeningDebt(
  { paths, idField }: PartyKind,
  id: number,
  debt: OpeningDebt,
  ticket: SaveTicket,
) {
  // The converted time has to come after the spread of `debt`, or the raw `initDebtTime` would
  // overwrite it.
  const form = { [idField]: id, ...debt, initDebtTime: preciseBeijingTime(debt.initDebtTime) }
  const request = diraServices.postEncode<Envelope>(paths.openingDebt, form, { ticket })
  accepted(await changingBalances(request))
}

/** Records name their account and handler by id. It never fails: the names only adorn them. */
export async function getRecordReader() {
  // If the accounts cannot be read, `accounts` is undefined and the account names come out empty;
  // the records themselves are still read.
  const [accounts, handlers] = await Promise.all([unlessFailed(getAllAccounts()), getStaffNames()])
  // A record without a handler is looked up under id 0, and an id that is not found gives an empty
  // name.
  return (sent: Sent<WireRecord>): LedgerRecord => ({
    ...filled(
      { businessSn: '', needAmount: 0, realAmount: 0, discountAmount: 0, remark: '' },
      sent,
    ),
    accountName: accounts?.find(({ id }) => id === sent.accountId)?.name ?? '',
    handlerName: handlers.get(sent.handlerId ?? 0) ?? '',
  })
}

export interface CommonCondition {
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
export function ledgerQuery(kind: PartyKind, oppositeSideId: number, condition: RecordCondition) {
  // The end is the beginning of the day after `period.end`: a period up to 3 March asks up to the
  // start of 4 March, so that the last day counts in full. A kind without `recordKinds` sends none
  // of the last four filters; for the others an unset filter goes out as an empty string.
  return {
    oppositeSideId,
    businessSn: condition.businessSn,
    showDebtType: condition.showDebtType ?? '',
    createTimeBegin: getDayBegin(condition.period.begin),
    createTimeEnd: getOffsetDayBegin(condition.period.end, 1),
    sidx: 'createTime',
    sord: 'desc',
    ...(kind.recordKinds && {
      accountId: condition.account?.id ?? '',
      businessItem: condition.accountItem?.id ?? '',
      handlerId: condition.handler?.val ?? '',
      orderItemType: condition.orderItemType ?? '',
    }),
  }
}

export type LedgerQuery = ReturnType<typeof ledgerQuery>

/** The reply leaves the debt out where there was none. */
async function getInitialDebt(path: string, { oppositeSideId, createTimeBegin }: LedgerQuery) {
  const query = { oppositeSideId, createTimeBegin }
  return unlessRefused(await diraServices.post<Envelope<number>>(path, query)).object ?? 0
}

export async function getLedger({ paths }: PartyKind, page: number, query: LedgerQuery) {
  type Reply = { data: RowsPage<WireRecord>; totalNeedAmount: number; totalRealAmount: number }
  // The three requests run side by side. Only the initial debt may fail without losing the page;
  // it is then undefined, as it is for a kind that has no path for it.
  const [reply, initialDebt, toRecord] = await Promise.all([
    diraServices.post<Reply>(paths.ledger, { page, ...query }),
    paths.initialDebt ? unlessFailed(getInitialDebt(paths.initialDebt, query)) : undefined,
    getRecordReader(),
  ])
  const { oppositeSideId } = query
  // The party's id comes from the query, as a fallback: a row that brings its own `oppositeSideId`
  // overrides it.
  const toOwn = (row: Sent<WireRecord>): LedgerRecord => ({ oppositeSideId, ...toRecord(row) })
  const { data, totalNeedAmount, totalRealAmount } = unlessRefused(reply)
  const found = pageOf(data, toOwn)
  // A cloud has no sums where there is nothing to sum.
  const untold = page === 1 && found.rows.length === 0 ? 0 : undefined
  // Sums missing from an empty first page become 0. Missing beside rows, or on page 2, they stay
  // undefined, which keeps "not told" apart from a real 0.
  return {
    ...found,
    totalNeedAmount: totalNeedAmount ?? untold,
    totalRealAmount: totalRealAmount ?? untold,
    initialDebt,
  }
}

/** All that has happened with this party from that day on, the latest first. */
export function getLedgerSince(kind: PartyKind, partyId: number, begin: number) {
  // The query is built once for all pages, so that the period stays the same however long the
  // paging takes.
  const query = ledgerQuery(kind, partyId, { period: { begin, end: Date.now() }, businessSn: '' })
  return allPages((page) => getLedger(kind, page, query))
}
