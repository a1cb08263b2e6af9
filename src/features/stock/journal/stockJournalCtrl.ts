/*
 * Runs the stock journal: its paged list, the sums above it, the columns and the export. Field
 * settings decide both the columns and the conditions that search sends, so a page load waits for
 * their first reading and for the warehouse check. The sums arrive beside the pages in the list's
 * summary. An export starts from the same list and search, either from the rows at hand or page by
 * page from the server.
 */
import { computed } from 'vue'
import { showExportReportPopup } from '@/domain/reporting/exportReport'
import { workbookName } from '@/domain/reporting/rules/exportParts'
import {
  exportedFields,
  type FieldSetting,
  shownFields,
} from '@/domain/reporting/rules/fieldSettings'
import { shareSheet } from '@/domain/reporting/shareSheet'
import { AppContext } from '@/foundation/core/appContext'
import { reportFailure, useScreen } from '@/foundation/platform'
import { usePagedList, withSideFigures } from '@/foundation/widgets'
import { quantityText, withSign } from '../queries/shown'
import { getExportedRecords, getJournalPage, getJournalStatistics } from './api'
import { type Column, journalSheet } from './cells'
import { columnFields, SEARCH_FIELDS, UNIT_CONVERSION, useJournalFields } from './fields'
import { useJournalSearch } from './journalSearch'
import { type ColumnKey, EXPORT_PAGE_SIZE } from './types'

const asColumns = (fields: FieldSetting<ColumnKey | typeof UNIT_CONVERSION>[]) =>
  fields.flatMap(({ key, label }): Column[] => {
    // The goods number is dropped when the industry does not show it, whatever the user's settings
    // say. The unit switch is never a column.
    const isLeftOut = key === 'goodsSn' && !AppContext.industryConfig.showGoodsSn
    return key === UNIT_CONVERSION || isLeftOut ? [] : [{ key, label }]
  })

export function useStockJournal() {
  const screen = useScreen()
  const settings = useJournalFields()
  const fields = computed(() => settings.of(columnFields()))
  const columns = computed(() => asColumns(shownFields(fields.value)))
  const inUnits = computed(() =>
    fields.value.some((one) => one.key === UNIT_CONVERSION && one.shown),
  )
  // list is declared further down. The arrow reads it only when a scan has found goods, by which
  // time it exists.
  const search = useJournalSearch(
    () => shownFields(settings.of(SEARCH_FIELDS)),
    () => list.refresh(),
  )

  // Without her settings the usual ones hold.
  const readSettings = () => settings.read().catch(reportFailure)
  // One promise shared by all page loads: after it has settled, waiting for it costs nothing.
  const firstReading = readSettings()
  const loadPage = withSideFigures(getJournalPage, getJournalStatistics)
  const list = usePagedList({
    query: search.query,
    async load(page) {
      await Promise.all([firstReading, search.checkStorehouse()])
      // The query is built after the wait, so it reflects the settings just read and the warehouse
      // after its check.
      return loadPage(page, search.query())
    },
    key: ({ key }) => key,
  })
  screen.onStale(['stock', 'goods', 'storehouses'], list.reload)
  screen.onStale('journalSettings', readSettings)

  const figures = computed(() => {
    const sums = list.summary.value?.figures
    // Without sums the text stays undefined and is not shown as a zero.
    const net = sums && withSign(quantityText(sums.changeNumber), sums.changeNumber)
    return [
      { label: '库存增加', text: sums && quantityText(sums.inventoryIncrease) },
      { label: '库存减少', text: sums && quantityText(sums.inventoryDecrease) },
      { label: '净变动', text: net },
    ]
  })

  /** A list that is all there is exported as it stands. */
  function exportRecords() {
    const exported = asColumns(
      exportedFields(settings.of({ ...columnFields(), newFieldsOff: true })),
    )
    const { rows, summary, hasMore } = list
    if (!hasMore.value) {
      // Every row is already loaded, so the sheet is built without another request.
      const sheet = journalSheet(rows.value, exported, inUnits.value)
      return shareSheet({ ...sheet, fileName: workbookName(sheet.fileName) })
    }
    // Taken once at the start, so all pages of one export follow the same conditions.
    const query = search.query()
    // Without records the count is total times the rows in the summary: a total of 5 with 20 rows
    // gives 100.
    const { records, total = 0, rows: fullPage = [] } = summary.value ?? {}
    return showExportReportPopup({
      exportCount: records ?? total * fullPage.length,
      maxExportCount: EXPORT_PAGE_SIZE,
      build: async (page) =>
        journalSheet(await getExportedRecords(page, query), exported, inUnits.value),
    })
  }

  const mayExport = computed(() => list.rows.value.length > 0 && list.loading.value !== 'first')

  return { search, list, columns, inUnits, figures, mayExport, exportRecords }
}
