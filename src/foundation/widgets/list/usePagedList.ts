import type { VirtualItem } from '@tanstack/vue-virtual'
import { computed, onScopeDispose, ref, shallowRef, toRaw, watch, type Ref } from 'vue'
import { forgetListsIfRefused, RequestError } from '@/foundation/core/http'
import { messageOf, reportFailure } from '@/foundation/platform'

export type RowKey = string | number

export interface ListPage<Row> {
  rows: readonly Row[]
  /** The number of pages, not of rows. */
  total: number
}

/** What is on its way: the first page of a query, the same pages anew, or the next page. */
export type ListWork = 'first' | 'reload' | 'more'

/** How far a list is scrolled, in pixels. */
export interface ListPlace {
  offset: number
  lastInSight: number
  /** Of the rows that were measured. */
  heights: VirtualItem[]
}

/** A list as its user left it, for the next one that asks the same. */
export interface LeftList<Row, Page = unknown> {
  query: string
  rows: readonly Row[]
  summary: Page & ListPage<Row>
  pages: number
  pageSize: number
  place: ListPlace
}

/** What `PagedList` needs of a list. */
export interface PagedRows<Row> {
  rows: Readonly<Ref<readonly Row[]>>
  key: (row: Row) => RowKey
  loading: Readonly<Ref<ListWork | undefined>>
  failure: Readonly<Ref<string | undefined>>
  hasMore: Readonly<Ref<boolean>>
  /** Counts the times the list began anew at its first page. */
  starts: Readonly<Ref<number>>
  refresh: () => Promise<void>
  loadMore: () => Promise<void>
  /** Where it begins, unless at the top. */
  place?: ListPlace
  /** Told when it is no longer shown. */
  leave?: (place: ListPlace) => void
}

interface PagedListOptions<Row, Query, Page> {
  /** Search words, filters and order, as plain data. The list begins anew when they change. */
  query?: () => Query
  /** Pages count from 1. */
  load: (page: number, query: Query) => Promise<Page & ListPage<Row>>
  /** What tells a row from all others; nothing where the back end did not say. */
  key: (row: Row) => RowKey | null | undefined
  /** What stands for a row that a later page brings again; by default what came last. */
  merge?: (known: Row, again: Row) => Row
  /**
   * Outlives the list, such as one in a window that is opened again. With the same query as before it
   * then begins with the rows that it was left with, at the same place, and loads them anew.
   */
  left?: Ref<LeftList<Row, Page> | undefined>
}

const PAGES_AT_ONCE = 4

/** The places of the rows that have no key of their own, or share it with one of their page. */
const places = new WeakMap<object, string>()

/** A list that arrives page by page. It asks for the first at once. */
export function usePagedList<Row extends object, Query = undefined, Page = unknown>({
  query = () => undefined as Query,
  load,
  key: ownKey,
  merge = (_known, again) => again,
  left,
}: PagedListOptions<Row, Query, Page>) {
  type Reply = Page & ListPage<Row>
  const rows = shallowRef<readonly Row[]>([])
  /** The latest reply as a whole, for the sums and counts that come with a page. */
  const summary = shallowRef<Reply>()
  const loading = ref<ListWork>()
  const failure = ref<string>()
  const starts = ref(0)
  const pagesLoaded = ref(0)
  const hasMore = computed(() => pagesLoaded.value < (summary.value?.total ?? 0))

  const queryText = computed(() => JSON.stringify(query()))
  /** What was asked for last. */
  const queryAsked = ref(queryText.value)
  let queryOfRows = queryText.value
  let pageSize = 1
  let removedSinceLoad = 0
  let latest = 0
  onScopeDispose(() => latest++)

  const key = (row: Row): RowKey => places.get(toRaw(row)) ?? ownKey(row) ?? ''

  /**
   * A record saved meanwhile pushes others onto the next page, where they come a second time. Within
   * a page every row counts, whatever its key.
   */
  function joined(kept: readonly Row[], replies: Reply[], firstPage: number): Row[] {
    const arrived: Row[] = []
    const positions = new Map<RowKey, number>()
    replies.forEach(({ rows: page }, pageOffset) => {
      const pageStart = arrived.length
      page.forEach((row, index) => {
        const own = ownKey(row)
        const known = own == null ? undefined : positions.get(own)
        const isAgain = known !== undefined && known < pageStart
        const former = isAgain ? arrived[known] : undefined
        if (isAgain && former) return void (arrived[known] = merge(former, row))
        if (own == null || known !== undefined)
          places.set(toRaw(row), `place ${firstPage + pageOffset}.${index}`)
        positions.set(key(row), arrived.push(row) - 1)
      })
    })
    // Pages arrive while the list is flung: the thousands of rows before them get one quick pass.
    const repeated = new Set<Row>()
    const renewed = kept.map((row) => {
      const again = arrived[positions.get(key(row)) ?? -1]
      if (!again) return row
      repeated.add(again)
      return merge(row, again)
    })
    return renewed.concat(arrived.filter((row) => !repeated.has(row)))
  }

  function fail(work: ListWork, error: unknown) {
    forgetListsIfRefused(error)
    if (queryOfRows !== queryText.value) {
      // The rows of the old query would pass for the answer to the new one.
      rows.value = []
      summary.value = undefined
      pagesLoaded.value = 0
    }
    const isShownInPlace = work === 'more' || rows.value.length === 0
    if (isShownInPlace) failure.value = messageOf(error)
    if (!isShownInPlace || !(error instanceof RequestError)) reportFailure(error)
  }

  function take(work: ListWork, replies: Reply[], lastPage: number) {
    const firstPage = lastPage - replies.length + 1
    rows.value = joined(work === 'more' ? rows.value : [], replies, firstPage)
    summary.value = replies[replies.length - 1]
    pagesLoaded.value = lastPage
    queryOfRows = queryText.value
    removedSinceLoad = 0
    if (work !== 'more') pageSize = replies[0]?.rows.length || 1
    if (work === 'first') starts.value++
  }

  async function loadPages(work: ListWork, from: number, to: number) {
    const attempt = ++latest
    loading.value = work
    failure.value = undefined
    try {
      const replies: Reply[] = []
      for (let page = from; page <= to; page += PAGES_AT_ONCE) {
        const length = Math.min(PAGES_AT_ONCE, to - page + 1)
        const asked = Array.from({ length }, (_, offset) => load(page + offset, query()))
        replies.push(...(await Promise.all(asked)))
        if (attempt !== latest) return
      }
      take(work, replies, to)
    } catch (error) {
      if (attempt === latest) fail(work, error)
    } finally {
      if (attempt === latest) loading.value = undefined
    }
  }

  /**
   * Begins anew at the first page and the top. Whoever takes a choice may call it right after it:
   * that asks once, also where the choice is the one that was made before.
   */
  function refresh() {
    queryAsked.value = queryText.value
    return loadPages('first', 1, 1)
  }

  /** Loads what is listed anew, and keeps the user's place. */
  function reload() {
    if (loading.value === 'first' || pagesLoaded.value === 0) return refresh()
    return loadPages('reload', 1, pagesLoaded.value)
  }

  async function loadMore() {
    if (loading.value || !hasMore.value) return
    const next = pagesLoaded.value + 1
    // For each removed row, one that was never seen has moved up into the pages already loaded.
    const from = Math.max(1, next - Math.ceil(removedSinceLoad / pageSize))
    await loadPages('more', from, next)
  }

  /** Loads every page that is left, and tells whether the list is now complete. */
  async function loadAll(): Promise<boolean> {
    if (loading.value === 'first' || !summary.value) return false
    const startsBefore = starts.value
    if (hasMore.value) {
      const from = removedSinceLoad > 0 || loading.value === 'reload' ? 1 : pagesLoaded.value + 1
      await loadPages('more', from, summary.value.total)
    }
    return !hasMore.value && !loading.value && starts.value === startsBefore
  }

  /** Changes members of one row in its place. */
  function update(rowKey: RowKey, change: Partial<Row>) {
    rows.value = rows.value.map((row) => {
      if (key(row) !== rowKey) return row
      const changed = { ...row, ...change }
      const place = places.get(toRaw(row))
      if (place) places.set(changed, place)
      return changed
    })
  }

  /** Takes out rows that the back end no longer lists. */
  function remove(...rowKeys: RowKey[]) {
    const gone = new Set(rowKeys)
    const kept = rows.value.filter((row) => !gone.has(key(row)))
    removedSinceLoad += rows.value.length - kept.length
    rows.value = kept
  }

  /** What was only flung past is not kept: all that is kept is loaded anew. */
  function leave(place: ListPlace) {
    if (!left) return
    const pages = Math.ceil((place.lastInSight + 1) / pageSize)
    left.value = summary.value && {
      query: queryOfRows,
      rows: rows.value.slice(0, pages * pageSize),
      summary: summary.value,
      pages,
      pageSize,
      place,
    }
  }

  const known = left?.value
  const former = known?.query === queryText.value ? known : undefined
  if (former) {
    rows.value = former.rows
    summary.value = former.summary
    pagesLoaded.value = former.pages
    pageSize = former.pageSize
  }
  watch(
    () => (queryText.value === queryAsked.value ? undefined : queryText.value),
    (unasked) => unasked !== undefined && refresh(),
  )
  void reload()

  const state = { rows, summary, loading, failure, hasMore, starts, key, place: former?.place }
  return { ...state, refresh, reload, loadMore, loadAll, update, remove, leave }
}
