import { computed, ref, type Ref, shallowRef, watch } from 'vue'
import { getUserAccResource } from '@/foundation/core/appContext'
import { checkRight, reportFailure, useScreen } from '@/foundation/platform'
import { usePagedList } from '@/foundation/widgets'
import { getReportPage, getReportSums, type ReportPage } from './api'
import type { Asked, Report, ReportView } from './report'

const NO_RIGHT = '权限不足，请联系贵公司负责人授权。'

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
  const search = computed(() => JSON.stringify(ask()))
  /** What was asked for last. */
  const searchAsked = ref<string>()
  let latest = 0

  async function load() {
    // The sums of another search would pass for those of the rows below them.
    if (searchAsked.value !== search.value) sums.value = {}
    searchAsked.value = search.value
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
    () => search.value !== searchAsked.value,
    (hasChanged) => hasChanged && load(),
    { immediate: true },
  )
  return { sums, reload: load }
}

interface Search<Row extends object, Filters extends object> {
  view: Readonly<Ref<ReportView<Row, Filters>>>
  asked: Readonly<Ref<Asked<Filters>>>
}

/** The rows that answer the search, page by page, with their sums. */
export function useReportRows<Row extends object, Filters extends object>(
  report: Report<Row, Filters>,
  { view, asked }: Search<Row, Filters>,
  listQuery: () => object,
) {
  const list = usePagedList({
    query: () => ({ viewKey: view.value.key, sent: listQuery() }),
    async load(page, { viewKey, sent }): Promise<ReportPage<Row>> {
      const asking = report.views.find(({ key }) => key === viewKey) ?? view.value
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
    const key = list.key(row)
    return view.value.action?.run(row, {
      change(members) {
        list.update(key, members)
        // The changed row is a record of its own.
        const changed = list.rows.value.find((one) => !rowKeys.has(one))
        if (changed) rowKeys.set(changed, keyOf(row))
      },
      async reload() {
        await list.reload()
        return list.rows.value.find((one) => list.key(one) === key)
      },
    })
  }

  const sumsOfPage = shallowRef<Record<string, unknown>>({})
  watch(list.summary, (reply) => {
    if (!reply || reply.summary) sumsOfPage.value = reply?.summary ?? {}
  })

  const sumsOfAll = useSums(() => {
    const { path, times = report.times } = report.sums ?? {}
    const query = { ...report.query(asked.value, true), ...times(asked.value.period) }
    const mayAsk = getUserAccResource(view.value.right)
    return { path: mayAsk ? path : undefined, query, inCloud: report.inCloud }
  })
  useScreen().onStale(['documents', ...(report.movedBy ?? [])], () =>
    Promise.all([list.reload(), sumsOfAll.reload()]),
  )

  const sums = computed(() => ({
    ...sumsOfPage.value,
    ...sumsOfAll.sums.value,
    ...(list.summary.value && report.sums?.add?.(list.rows.value)),
  }))
  /** Whoever pulls the list, tries again or makes a choice again finds the sums as new as the rows. */
  const refresh = async () => void (await Promise.all([list.refresh(), sumsOfAll.reload()]))
  return { list: { ...list, refresh }, act, sums }
}
