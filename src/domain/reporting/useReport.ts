import { computed, reactive, shallowRef, watch } from 'vue'
import { getUserAccResource } from '@/foundation/core/appContext'
import { checkRight, reportFailure, useScreen, withSpinner } from '@/foundation/platform'
import { scanCode } from '@/foundation/services'
import {
  currentPeriod,
  type FilterField,
  type OpenPeriod,
  type PanelField,
  type SteppedPeriod,
  useFilters,
  usePagedList,
} from '@/foundation/widgets'
import { getReportPage, getReportSums, type ReportPage } from './api'
import { useColumns } from './columns/useColumns'
import { showExportReportPopup } from './exportReport'
import { keepLook, keepOrder, keptLook, keptOrder } from './keptLook'
import { recall, remember, type Remembered } from './remembered'
import type { Asked, Look, Opening, Report, ReportView, SortKey } from './report'
import { alignmentOf, sheetRow } from './rules/cells'
import { nextOrder, orderQuery } from './rules/order'

const ALL_FIELDS = 'all'
const NO_RIGHT = '权限不足，请联系贵公司负责人授权。'

/** The period with which a report opens: the one handed over, the remembered one or the usual one. */
function firstPeriod<Row extends object, Filters extends object>(
  { period }: Report<Row, Filters>,
  handedOver?: OpenPeriod | SteppedPeriod,
  remembered?: SteppedPeriod,
): OpenPeriod | SteppedPeriod {
  if (!('steps' in period)) return handedOver ?? period.usual()
  if (!handedOver) return remembered ?? currentPeriod(period.usual)
  return { kind: 'range', ...handedOver }
}

const rowKeys = new WeakMap<object, string>()
const keyOf = (row: object) => rowKeys.get(row) ?? ''

/** Rows have no id of their own, and two may be alike: their place tells them apart. */
function noteKeys<Row extends object>(
  { rows }: ReportPage<Row>,
  page: number,
  { key, rowKey }: { key: string; rowKey?: keyof Row },
) {
  rows.forEach((row, index) => {
    const own = rowKey === undefined ? undefined : row[rowKey]
    rowKeys.set(
      row,
      own == null || own === '' ? `${key}-${page}-${index}` : `${key}:${String(own)}`,
    )
  })
}

/** Sums of the whole search, which a change of order or a next page leaves alone. */
function useSums(ask: () => { path?: string; query: object; inCloud?: boolean }) {
  const sums = shallowRef<Record<string, unknown>>({})
  const asked = computed(() => JSON.stringify(ask()))
  let latest = 0

  async function load() {
    const { path, query, inCloud } = ask()
    const attempt = ++latest
    if (!path) return
    try {
      const arrived = await getReportSums(path, query, inCloud)
      if (attempt === latest) sums.value = arrived
    } catch (error) {
      if (attempt === latest) reportFailure(error)
    }
  }

  watch(
    asked,
    () => {
      // The sums of another search would pass for those of the rows below them.
      sums.value = {}
      void load()
    },
    { immediate: true },
  )
  return { sums, reload: load }
}

/** A report with what the user has chosen in it. */
export function useReport<Row extends object, Filters extends object>(
  report: Report<Row, Filters>,
  opening: Opening<Filters> = {},
) {
  const { views, remembers } = report
  const firstView = views.find(({ key }) => key === opening.view) ?? views[0]
  if (!firstView) throw new Error('a report needs a view')
  const view = shallowRef<ReportView<Row, Filters>>(firstView)

  const steps = 'steps' in report.period ? report.period.steps : []
  const remembered: Remembered = remembers ? recall(remembers, steps) : {}
  const period = shallowRef(firstPeriod(report, opening.period, remembered.period))

  const fieldsOf = (draft: Filters, key: string) =>
    (report.fields?.(draft, key) ?? []).filter((field): field is FilterField<Filters> => !!field)
  const isInPanel = ({ key }: FilterField<Filters>) => !report.bar?.some((name) => name === key)
  const isTold = ({ key }: FilterField<Filters>): boolean =>
    !!report.barIfSet?.some((name) => name === key && filters.values.value[name] != null)
  const filters = useFilters(report.usualFilters, (draft) =>
    fieldsOf(draft, view.value.key).filter(isInPanel),
  )
  const kept = Object.entries({ store: remembered.store, dimension: remembered.dimension })
  const chosenBefore = kept.filter(
    ([name, value]) => value && report.bar?.some((key) => key === name),
  )
  filters.set({ ...Object.fromEntries(chosenBefore), ...opening.filters } as Partial<Filters>)

  const keywords = reactive<Record<string, string>>({ [firstView.key]: opening.keyword ?? '' })
  const keyword = computed({
    get: () => keywords[view.value.key] ?? '',
    set: (typed) => (keywords[view.value.key] = typed),
  })
  const searchField = shallowRef(ALL_FIELDS)
  const { keeps } = report
  const look = shallowRef((keeps && keptLook(keeps.look)) ?? report.look)
  const order = shallowRef<readonly SortKey[]>(keeps ? keptOrder(keeps.order) : [])

  /** A choice that only other views offer is kept for them, but narrows nothing here. */
  function filtersInForce(): Filters {
    const values = filters.values.value
    const keysOf = (key: string) => fieldsOf(values, key).map((field) => field.key)
    const here = keysOf(view.value.key)
    const elsewhere = views.flatMap(({ key }) => keysOf(key)).filter((key) => !here.includes(key))
    const entries = Object.entries(values).filter(([key]) => !elsewhere.some((one) => one === key))
    return { ...report.usualFilters(), ...Object.fromEntries(entries) }
  }

  const asked = computed<Asked<Filters>>(() => ({
    view: view.value.key,
    period: period.value,
    filters: filtersInForce(),
    keyword: keyword.value,
    searchField: searchField.value,
  }))

  const listQuery = () => ({
    ...(!report.isWhole && orderQuery(order.value, report.directionIn)),
    ...report.query(asked.value, false),
    ...report.times(period.value),
  })

  const list = usePagedList({
    query: () => ({ viewKey: view.value.key, sent: listQuery() }),
    async load(page, { viewKey, sent }): Promise<ReportPage<Row>> {
      const asking = views.find(({ key }) => key === viewKey) ?? firstView
      if (!checkRight(asking.right, { toast: NO_RIGHT })) return { rows: [], total: 0 }
      const reply = await getReportPage<Row>(
        asking.path,
        report.isWhole ? sent : { ...sent, page },
        report,
      )
      noteKeys(reply, page, asking)
      return reply
    },
    key: keyOf,
  })

  function act(row: Row) {
    const key = keyOf(row)
    return view.value.action?.run(row, {
      change(members) {
        list.update(key, members)
        // The changed row is a record of its own.
        const changed = list.rows.value.find((one) => !rowKeys.has(one))
        if (changed) rowKeys.set(changed, key)
      },
      async reload() {
        await list.reload()
        return list.rows.value.find((one) => keyOf(one) === key)
      },
    })
  }

  const sumsOfPage = shallowRef<Record<string, unknown>>({})
  watch(list.summary, (reply) => {
    if (!reply || reply.summary) sumsOfPage.value = reply?.summary ?? {}
  })

  const sums = useSums(() => {
    const { path, times = report.times } = report.sums ?? {}
    const query = { ...report.query(asked.value, true), ...times(period.value) }
    const mayAsk = getUserAccResource(view.value.right)
    return { path: mayAsk ? path : undefined, query, inCloud: report.inCloud }
  })
  useScreen().onStale('documents', () => Promise.all([list.reload(), sums.reload()]))

  if (remembers) {
    watch([period, filters.values], () => {
      const { store, dimension }: Remembered = filters.values.value
      const stepped = 'kind' in period.value ? period.value : undefined
      remember(remembers, { period: stepped, store, dimension })
    })
  }

  if (report.periodChosen) watch(period, report.periodChosen)

  const columns = useColumns(view)

  function show(chosen: ReportView<Row, Filters>) {
    if (chosen.key === view.value.key) return
    if (chosen.enter) return chosen.enter(asked.value)
    order.value = []
    const usual = report.usualFilters()
    for (const key of chosen.clears ?? []) filters.set({ [key]: usual[key] } as Partial<Filters>)
    view.value = chosen
  }

  async function scan() {
    const code = await scanCode({
      failure: view.value.search?.scanFailure ?? '二维码扫描失败！',
    })
    if (!code) return
    searchField.value = ALL_FIELDS
    keyword.value = code
  }

  /** Asked anew: the list may have failed, or still show the search before. */
  async function countRows(sent: object) {
    const query = { ...sent, page: 1, pageSize: 1 }
    const { records, total } = await getReportPage<Row>(view.value.path, query, report)
    return records ?? total
  }

  async function exportRows() {
    const sent = listQuery()
    const { exportedColumns } = report
    const shown = exportedColumns ? await exportedColumns(view.value) : columns.shown.value
    if (!shown) return undefined
    const fileName = report.workbook?.(asked.value) ?? ''
    return showExportReportPopup({
      exportCount: await withSpinner(countRows(sent)),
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

  const fieldsThat = (test: (field: FilterField<Filters>) => boolean) => {
    const fields: unknown[] = fieldsOf(filters.values.value, view.value.key).filter(test)
    // `FilterField` has matched each field to its member; the one bar serves every record.
    return fields as PanelField[]
  }

  return {
    view,
    show,
    period,
    filters,
    /** The fields that stand above the list. */
    barFields: computed(() => fieldsThat((field) => !isInPanel(field))),
    /** Those that stand below them because they narrow it. */
    toldFields: computed(() => fieldsThat(isTold)),
    hasPanel: computed(() => fieldsOf(filters.values.value, view.value.key).some(isInPanel)),
    setFilter: (key: string, value: unknown) => filters.set({ [key]: value } as Partial<Filters>),
    keyword,
    searchField,
    scan,
    asked,
    order,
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
    sums: computed(() => ({
      ...sumsOfPage.value,
      ...sums.sums.value,
      ...(list.summary.value && report.sums?.add?.(list.rows.value)),
    })),
    columns,
    exportRows,
    open: (row: Row) => view.value.open?.(row, asked.value),
    act,
  }
}
