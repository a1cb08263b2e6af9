/*
 * Holds the requests around the collecting account: its sums, two paged lists and the steps of a
 * withdrawal. The lists share getPage and differ in path and conditions.
 */
import {
  accepted,
  diraServices,
  type Envelope,
  pageOf,
  type RowsPage,
  type SaveTicket,
  unlessRefused,
} from '@/foundation/core/http'
import type { OpenPeriod } from '@/foundation/widgets'
import type { ProxyAccount, ProxyRecord, Withdrawal, WithdrawalRequest } from './proxyTypes'

/**
 * Fills in what the back end leaves out, so callers can count on numbers. A reply without an
 * account reads as three zeros and not locked.
 */
export async function getProxyAccount(options?: { ignoreError?: boolean }): Promise<ProxyAccount> {
  type Reply = Envelope<{ proxyAccountVO?: Partial<ProxyAccount> | null } | null>
  const reply = await diraServices.post<Reply>(
    '/admin/inner/finance/cash/getProxyAccountInfo.ac',
    undefined,
    options,
  )
  const sent = unlessRefused(reply).object?.proxyAccountVO
  return {
    totalIncome: sent?.totalIncome ?? 0,
    totalCash: sent?.totalCash ?? 0,
    balance: sent?.balance ?? 0,
    isLock: !!sent?.isLock,
  }
}

/** These lists take the period's own two ends, and no empty condition. */
async function getPage<Row>(path: string, page: number, period: OpenPeriod = {}, others: object) {
  const query = { createTimeBegin: period.begin, createTimeEnd: period.end, ...others }
  // The page number travels as a request parameter, apart from the conditions in the body.
  const reply = await diraServices.post<RowsPage<Row>>(path, query, { params: { page } })
  return pageOf(unlessRefused(reply))
}

/**
 * One condition serves both lists, because they share a set of filters. Each loader reads its own
 * fields and leaves the rest alone.
 */
export interface ProxyCondition {
  period?: OpenPeriod
  cashSn?: string
  status?: string
  recordSn?: string
  businessItem?: number
}

/**
 * A number field that was emptied holds an empty string, which || turns into undefined so that it
 * is not sent as a condition.
 */
export const getWithdrawals = (page: number, { period, cashSn, status }: ProxyCondition) =>
  getPage<Withdrawal>('/admin/inner/finance/cash/proxyAccountCashListJSON.ac', page, period, {
    cashSn: cashSn || undefined,
    status,
  })

/**
 * The record number is treated like the withdrawal number above. The item is passed on untouched,
 * so a 0 would not be lost.
 */
export const getProxyRecords = (page: number, { period, recordSn, businessItem }: ProxyCondition) =>
  getPage<ProxyRecord>('/admin/inner/finance/cash/proxyAccountRecordListJSON.ac', page, period, {
    recordSn: recordSn || undefined,
    businessItem,
  })

/** The number to which the code is sent. */
export async function getValidateCellphone() {
  type Reply = Envelope<{ validateCellphone?: string | null } | null>
  const reply = await diraServices.post<Reply>('/admin/inner/finance/cash/cashValidate.ac')
  // An empty string stands for a shop without such a number.
  return accepted(reply)?.validateCellphone ?? ''
}

export async function sendWithdrawalCode(verifyCode: string) {
  const path = '/admin/inner/finance/cash/getValidateSMS.ac'
  // The reply has no content to return. A refusal surfaces as an error, whose status useWithdrawal
  // compares with CASH_STATUS to tell a wrong code from an SMS that was not sent.
  accepted(await diraServices.postEncode<Envelope>(path, { verifyCode }))
}

/**
 * The ticket goes with the request so that, if the answer is lost, the attempt can be settled
 * later instead of being entered twice.
 */
export async function applyCash(request: WithdrawalRequest, ticket: SaveTicket) {
  const path = '/admin/inner/finance/cash/applyCashWithSmsCode.ac'
  accepted(await diraServices.post<Envelope>(path, request, { ticket }))
}
