/*
 * Exports the suppliers' debts to an Excel table. The user first chooses the fields, then, for a
 * list longer than one page, which part of it; the rows and sums are then laid out by layOutDebts
 * and written to a file. Giving up at either choice ends the export without a file.
 */
import type { DebtQuery } from '@/domain/ledger/partyKind'
import { RequestError } from '@/foundation/core/http'
import { moneyPlaces } from '@/foundation/core/numbers/money'
import { dateFormat } from '@/foundation/core/time/dates'
import { toastHint, withSpinner } from '@/foundation/platform'
import { exportExcelTableByImgeScale } from '@/foundation/services/export/exportFiles'
import { chooseMany, chooseOption } from '@/foundation/widgets'
import { getSupplierSummary } from '../debtsApi'
import { exportPages, layOutDebts, SITUATION_LIST, TABLE_COLUMNS } from '../rules/debtTable'

const pageSize = 1000
const TITLE = '导出Excel'
/**
 * Columns and sums are offered in one list and told apart by the note, which the sums alone have.
 * Their val serves as key for both, so no sum may share its val with a column.
 */
const FIELDS = [...TABLE_COLUMNS, ...SITUATION_LIST.map((sum) => ({ ...sum, note: '汇总' }))]

const readPage = (query: DebtQuery, page: number, records?: number) =>
  withSpinner(getSupplierSummary(query, { page, pageSize, ...(records && { records }) })).catch(
    (error: unknown) => {
      // An error of the kind badReply is replaced by a refusal with a readable message; other
      // errors pass unchanged.
      const isEmpty = error instanceof RequestError && error.kind === 'badReply'
      throw isEmpty ? new RequestError('refused', { message: '导出数据失败' }) : error
    },
  )

/** All rows, or of a long list the part that the user chooses. */
async function readDebts(query: DebtQuery) {
  const first = await readPage(query, 1)
  if (first.records <= pageSize) return first
  const page = await chooseOption(TITLE, exportPages(first.records, pageSize))
  // With 2500 rows, choosing part 3 reads rows 2001 to 2500. The sums stay those of the first
  // reply, because passing the known count asks the back end to leave them out.
  return page && { ...first, rows: (await readPage(query, page.value, first.records)).rows }
}

/** The chosen fields are kept while the screen lives. */
export function useDebtExport() {
  let shown: string[] = FIELDS.filter(({ show }) => show).map(({ val }) => val)

  return async function exportDocument(query: DebtQuery) {
    const chosen = await chooseMany({
      title: TITLE,
      items: FIELDS,
      searchable: false,
      key: ({ val }) => val,
      text: ({ text }) => text,
      note: (field) => ('note' in field ? field.note : undefined),
      selected: shown,
    })
    if (!chosen) return
    // Sums alone make no table. Since every is also true of an empty list, choosing nothing ends
    // here too.
    if (chosen.every((field) => 'note' in field)) return toastHint('请至少选择一列')
    // Remembered before the rows are read, so the choice survives a failed or abandoned export.
    shown = chosen.map(({ val }) => val)
    const debts = await readDebts(query)
    if (!debts) return
    await exportExcelTableByImgeScale({
      fileName: `供应商欠款汇总_${dateFormat(Date.now(), 'yyyy-MM-dd')}`,
      sections: layOutDebts(debts, { shown, places: moneyPlaces() }),
      generation: 'first',
      isShare: false,
    })
  }
}
