/*
 * Joins a report's search, rows and columns into the one object that its screen works with.
 * `listQuery` is the meeting point: it reads order, filters and period afresh at each call and
 * feeds both the list and the export. Choices go into shared refs first and are asked for
 * afterwards, so a setter must write its value before it refreshes.
 */
import { shallowRef } from 'vue'
import { whileHere } from '@/foundation/platform'
import { scanCode } from '@/foundation/services'
import type { OpenPeriod, SteppedPeriod } from '@/foundation/widgets'
import { getReportPage } from './api'
import { useColumns } from './columns/useColumns'
import { showExportReportPopup } from './exportReport'
import { keepLook, keepOrder, keptLook, keptOrder } from './keptLook'
import type { Look, Opening, Report, ReportView, SortKey } from './report'
import { alignmentOf, sheetRow } from './rules/cells'
import { nextOrder, orderQuery } from './rules/order'
import { useReportRows } from './useReportRows'
import { useReportSearch } from './useReportSearch'

/** A report with what the user has chosen in it. */
export function useReport<Row extends object, Filters extends object>(
  report: Report<Row, Filters>,
  opening: Opening<Filters> = {},
) {
  const { keeps } = report
  const search = useReportSearch(report, opening)
  const { view, period, filters, asked } = search
  // What the user kept comes before the report's own look, and a report without `keeps` starts
  // from its own look and with no order.
  const look = shallowRef((keeps && keptLook(keeps.look)) ?? report.look)
  const order = shallowRef<readonly SortKey[]>(keeps ? keptOrder(keeps.order) : [])

  // Later members win, so a period or filter member replaces an order member of the same name. For
  // a whole report the first spread is of `false` and adds nothing.
  const listQuery = () => ({
    ...(!report.isWhole && orderQuery(order.value, report.directionIn)),
    ...report.query(asked.value, false),
    ...report.times(period.value),
  })
  const { list, act, sums } = useReportRows(report, search, listQuery)
  const columns = useColumns(view)

  function show(chosen: ReportView<Row, Filters>) {
    if (chosen.key === view.value.key) return
    // A view with `enter` takes over here: order, filters and the current view stay as they were.
    if (chosen.enter) return chosen.enter(asked.value)
    order.value = []
    const usual = report.usualFilters()
    // Only the filters that the new view names go back to their usual values; the rest carry over.
    for (const key of chosen.clears ?? []) filters.set({ [key]: usual[key] } as Partial<Filters>)
    view.value = chosen
  }

  /** Asked anew: the list may have failed, or still show the search before. */
  async function countRows(sent: object) {
    // One row is enough, since only the count is read from the reply.
    const query = { ...sent, page: 1, pageSize: 1 }
    const { records, total } = await getReportPage<Row>(view.value.path, query, report)
    return records ?? total
  }

  async function exportRows() {
    // Taken once, so that the count and each part ask for the same search, even if the user
    // changes a filter while the popup is open.
    const sent = listQuery()
    const { exportedColumns } = report
    const shown = exportedColumns ? await exportedColumns(view.value) : columns.shown.value
    // `exportedColumns` may come back with nothing, and then no popup opens and no rows are
    // counted.
    if (!shown) return undefined
    const fileName = report.workbook?.(asked.value) ?? ''
    return showExportReportPopup({
      exportCount: await whileHere(countRows(sent)),
      async build(page, pageSize) {
        const query = { ...sent, page, pageSize }
        const { rows } = await getReportPage<Row>(view.value.path, query, report)
        return {
          fileName,
          columns: shown.map((column) => ({
            text: column.text,
            val: column.key,
            customCell: { alignment: { horizontal: alignmentOf(column) } },
          })),
          rows: rows.map((row) => sheetRow(shown, row)),
        }
      },
    })
  }

  return {
    ...search,
    show,
    // Each choice asks, also one that was made before: a tap on "今天" wants to know how things stand by now.
    setPeriod(chosen: OpenPeriod | SteppedPeriod) {
      period.value = chosen
      return list.refresh()
    },
    setFilter(key: string, value: unknown) {
      filters.set({ [key]: value } as Partial<Filters>)
      return list.refresh()
    },
    async scan() {
      const code = await scanCode({ failure: view.value.search?.scanFailure })
      // Without a code the keyword and the list stay as they are.
      if (!code) return
      search.searchFor(code)
      await list.refresh()
    },
    order,
    // The order is kept after each tap, also when the tap has ended the sorting and left it empty.
    sortBy(column: string) {
      order.value = nextOrder(order.value, column, report.sortsBySeveral)
      if (keeps) keepOrder(keeps.order, order.value)
    },
    look,
    setLook(chosen: Look) {
      look.value = chosen
      if (keeps) keepLook(keeps.look, chosen)
      return list.refresh()
    },
    list,
    sums,
    columns,
    exportRows,
    open: (row: Row) => view.value.open?.(row, asked.value),
    act,
  }
}
