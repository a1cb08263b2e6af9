/*
 * Asks the back end for suppliers with their balances, a page at a time, together with the sums
 * over all who were found. The export uses getSupplierSummary directly with large pages, while
 * getSupplierDebts calls it with small ones and turns the reply into the shape of the ledger's
 * list.
 */
import type { DebtQuery } from '@/domain/ledger/partyKind'
import type { DebtRow, DebtsPage } from '@/domain/ledger/types'
import { diraServices, unlessRefused } from '@/foundation/core/http'
import { joinFacts } from '@/foundation/core/text/texts'
import { keywordQuery } from './api'
import type { SupplierSituation, SupplierSummaryRow } from './types'

const PAGE_SIZE = 20

/**
 * It is spread into the request as it is, so these names are also the names of the request's
 * fields.
 */
interface SummaryPaging {
  page: number
  pageSize: number
  /** The number of rows, where an earlier reply has told it and the sums. */
  records?: number
}

/** Who is owed most comes first. */
export async function getSupplierSummary(query: DebtQuery, paging: SummaryPaging) {
  // A bound of 0 is sent, because only undefined leaves it out. A count of 0 in the paging,
  // however, is treated as not known, and the sums are asked for.
  const { keyword, onlyOwing, balanceFrom, balanceTo } = query
  const { rows, records, summary } = unlessRefused(
    await diraServices.postEncode<{
      rows: SupplierSummaryRow[]
      records: number
      summary: SupplierSituation
    }>('/admin/inner/supplier/querySupplierSummaryList.ac', {
      id: '',
      ...paging,
      sortType: 'desc',
      sortField: 'balance',
      ...keywordQuery(keyword),
      showDebtSupplier: onlyOwing,
      ...(balanceFrom !== undefined && { balanceFrom }),
      ...(balanceTo !== undefined && { balanceTo }),
      ...(paging.records && { ignoreSummaryFlag: 1 }),
    }),
  )
  // Missing or null members become empty ones, so callers can go through the rows and read the
  // sums without checks. The summary is also empty if the back end leaves it out on request.
  return { rows: rows ?? [], records: records ?? 0, summary: summary ?? {} }
}

const toDebtRow = (row: SupplierSummaryRow): DebtRow => ({
  id: row.id ?? undefined,
  name: row.supplierName ?? '',
  note: joinFacts(row.handler, row.cellphone),
  balance: row.balance ?? undefined,
})

export async function getSupplierDebts(page: number, query: DebtQuery): Promise<DebtsPage> {
  // The total given below counts pages and not rows: 41 rows at 20 a page make 3.
  const { rows, records, summary } = await getSupplierSummary(query, { page, pageSize: PAGE_SIZE })
  return {
    rows: rows.map(toDebtRow),
    total: Math.ceil(records / PAGE_SIZE),
    totalBalance: summary.totalBalance ?? undefined,
    figures: {
      debtors: summary.payableSupplierNumber ?? undefined,
      owed: summary.payableBalance ?? undefined,
      prepaid: summary.receivableBalance ?? undefined,
    },
  }
}
