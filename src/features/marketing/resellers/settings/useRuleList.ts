import type { Flag } from '@/domain/lines/rules/types'
import { failingWith } from '@/foundation/core/http'
import { forEachPage } from '@/foundation/core/http/allPages'
import { ticketOf, useSave, withSpinner } from '@/foundation/platform'
import { type RowKey, usePagedList } from '@/foundation/widgets'
import type { Switchable } from '../types'

const PAGE_SIZE = 18
const PAUSE_MS = 250

interface RulePage<Row> {
  rows: Row[]
  total: number
}

interface RuleListOptions<Row, Query> {
  /** Tells these records from those of the other lists. */
  kind: 'goods' | 'category' | 'client'
  query: () => Query
  /** Without a size, a page is as long as the back end likes. */
  load: (query: Query, page: number, pageSize?: number) => Promise<RulePage<Row>>
  key: (row: Row) => RowKey | null | undefined
  switchOne: (row: Row, reload: () => unknown) => Promise<{ object?: Switchable[] | null }>
  switchPage: (query: Query, enable: Flag, rows: Row[], reload: () => unknown) => Promise<unknown>
  /** What a run over everything asks for, so that no row moves while it is switched. */
  runQuery?: (query: Query) => Query
}

/** Records that are switched in and out of the scheme, one by one or all that are found. */
export function useRuleList<Row extends Switchable, Query>(options: RuleListOptions<Row, Query>) {
  const { kind, query, load, key, switchOne, switchPage } = options
  const { runQuery = (asked: Query) => asked } = options
  const { saving, run } = useSave()
  const list = usePagedList({
    query,
    key,
    load: (page, asked: Query) => load(asked, page, PAGE_SIZE),
  })

  const change = (row: Row, changed: Partial<Switchable>) =>
    list.update(list.key(row), changed as Partial<Row>)

  /** A slow switch holds up no other. A refused one goes back. */
  async function toggle(row: Row, enable: Flag) {
    if (saving.value) return
    await useSave().run(
      async () => {
        change(row, { enable })
        try {
          const { object } = await switchOne({ ...row, enable }, list.refresh)
          const { optimisticLockVersion, enable: stored } = object?.[0] ?? {}
          change(row, {
            enable: stored ?? enable,
            optimisticLockVersion: optimisticLockVersion ?? row.optimisticLockVersion,
          })
        } catch (error) {
          change(row, { enable: row.enable })
          throw error
        }
      },
      ticketOf(`reseller ${kind} ${list.key(row)}`),
    )
  }

  /** Page by page, until one is refused. What was saved before stays saved. */
  const toggleAll = (enable: Flag) =>
    run(async () => {
      const asked = runQuery(query())
      const work = ({ rows }: RulePage<Row>) =>
        switchPage(
          asked,
          enable,
          rows.map((row) => ({ ...row, enable })),
          () => undefined,
        )
      const read = (page: number) => load(asked, page).catch(failingWith('出现异常'))
      try {
        await withSpinner(forEachPage(read, work, { pause: PAUSE_MS }))
      } finally {
        await list.refresh()
      }
    })

  return { list, run, toggle, toggleAll }
}
