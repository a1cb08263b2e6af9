import { accepted, diraServices, type Envelope, type RowsPage } from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import type {
  RevenueDebtRow,
  RevenueDebts,
  RevenueQuery,
  RevenueReceipts,
  RevenueSales,
} from './types'

const REPORTS = '/admin/inner/report/revenueReport'

const ask = async <Answer>(action: string, query: RevenueQuery) =>
  accepted(await diraServices.post<Envelope<Sent<Answer> | null>>(`${REPORTS}/${action}`, query)) ??
  undefined

export async function getRevenueSales(query: RevenueQuery): Promise<RevenueSales> {
  const { details, ...totals } = (await ask<RevenueSales>('saleReport.ac', query)) ?? {}
  const none = { totalAlreadyPaid: 0, totalSaleNumber: 0, totalCount: 0 }
  return {
    ...filled({ ...none, totalRejectNumber: 0, totalRefundAmount: 0 }, totals),
    details: (details ?? []).map((row) =>
      filled({ orderType: 0, count: 0, quantity: 0, amount: 0, alreadyPaid: 0 }, row),
    ),
  }
}

export async function getRevenueReceipts(query: RevenueQuery): Promise<RevenueReceipts> {
  const { details, ...totals } = (await ask<RevenueReceipts>('receiptReport.ac', query)) ?? {}
  return {
    ...filled({ totalInAmount: 0, totalOutAmount: 0 }, totals),
    details: (details ?? []).map((row) =>
      filled({ accountId: 0, accountName: '', inAmount: 0, outAmount: 0 }, row),
    ),
  }
}

const NO_DEBTS: RevenueDebts = {
  ...{ totalDebtAmount: 0, clientDebtNumber: 0 },
  ...{ totalRefundAmount: 0, totalRemainDebtAmount: 0 },
}

export const getRevenueDebts = async (query: RevenueQuery) =>
  filled(NO_DEBTS, await ask<RevenueDebts>('debtReport.ac', query))

export async function getRevenueDebtRows(page: number, query: RevenueQuery) {
  const action = `debtReportDetails.ac?page=${page}`
  const { rows, total } = (await ask<RowsPage<RevenueDebtRow>>(action, query)) ?? {}
  return {
    rows: (rows ?? []).map((row) => filled({ clientId: 0, clientName: '', debtAmount: 0 }, row)),
    total: total ?? 0,
  }
}
