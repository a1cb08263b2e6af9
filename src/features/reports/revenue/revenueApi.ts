/*
 * Fetches the sales, receipts and debts of the revenue report. All requests go through `ask`, and
 * the replies are passed through `filled` or `pageOf` before they reach the caller.
 */
import {
  accepted,
  diraServices,
  type Envelope,
  pageOf,
  type RowsPage,
} from '@/foundation/core/http'
import { filled } from '@/foundation/core/http/sent'
import type {
  AccountReceipts,
  RevenueDebtRow,
  RevenueDebts,
  RevenueQuery,
  RevenueReceipts,
  RevenueSales,
  RevenueSalesRow,
} from './types'

const REPORTS = '/admin/inner/report/revenueReport'

/**
 * A null answer becomes undefined, so callers meet only one form of "nothing there".
 */
const ask = async <Answer>(action: string, query: RevenueQuery) =>
  accepted(await diraServices.post<Envelope<Answer>>(`${REPORTS}/${action}`, query)) ?? undefined

/**
 * `details` is split off because its rows are filled one by one. Without a reply, or without
 * details in it, the list is empty.
 */
export async function getRevenueSales(query: RevenueQuery): Promise<RevenueSales> {
  const { details, ...totals } = (await ask<RevenueSales>('saleReport.ac', query)) ?? {}
  return {
    ...filled<Omit<RevenueSales, 'details'>>({}, totals),
    details: (details ?? []).map((row) => filled<RevenueSalesRow>({}, row)),
  }
}

export async function getRevenueReceipts(query: RevenueQuery): Promise<RevenueReceipts> {
  const { details, ...totals } = (await ask<RevenueReceipts>('receiptReport.ac', query)) ?? {}
  return {
    ...filled<Omit<RevenueReceipts, 'details'>>({}, totals),
    details: (details ?? []).map((row) => filled<AccountReceipts>({}, row)),
  }
}

export const getRevenueDebts = async (query: RevenueQuery) =>
  filled<RevenueDebts>({}, await ask<RevenueDebts>('debtReport.ac', query))

/**
 * The page travels in the address and the query in the body: page 2 asks for
 * `debtReportDetails.ac?page=2`.
 */
export async function getRevenueDebtRows(page: number, query: RevenueQuery) {
  const action = `debtReportDetails.ac?page=${page}`
  const reply = await ask<RowsPage<RevenueDebtRow>>(action, query)
  return pageOf(reply, (row) => filled<RevenueDebtRow>({}, row))
}
