import {
  defaultRangeExtractor,
  observeElementOffset,
  observeElementRect,
  useVirtualizer,
  type Range,
  type VirtualItem,
  type Virtualizer,
} from '@tanstack/vue-virtual'
import { computed, onMounted, onScopeDispose, onUpdated, ref, toRaw, watch, type Ref } from 'vue'
import { nextPaint } from '@/foundation/platform/nextPaint'
import { textScale } from '@/foundation/platform/textScale'
import type { ListPlace, RowKey } from '../usePagedList'

export interface VirtualRowsOptions<Row> {
  rows: readonly Row[]
  rowKey: (row: Row) => RowKey
  /** Gives every row this height, which spares measuring them. It grows with the phone's text size. */
  rowHeight?: number
  /** About how high a measured row is. Where rows differ much, each may have its own. */
  estimatedHeight?: number | ((row: Row) => number)
  /**
   * A row that leaves sight hands its elements to the one that comes, which is much cheaper.
   * Only for rows without state of their own, such as a field being typed in.
   */
  recycle?: boolean
  /** Where to begin, unless at the top. */
  place?: ListPlace
}

type ElementRef = Readonly<Ref<HTMLElement | null>>

/** At least so many rows are drawn beyond each edge. */
const OVERSCAN_ROWS = 4
const USUAL_ROW_HEIGHT = 72

/** Reports the height of each child of `track`, and again whenever it shows another row. */
function useRowHeights(track: ElementRef, report: (index: number, height: number) => void) {
  const shownRows = new Map<Element, string>()
  const observer = new ResizeObserver((entries) => {
    for (const { target, contentRect } of entries) {
      if (contentRect.height) report(Number(target.getAttribute('data-index')), contentRect.height)
    }
  })

  function observeRows() {
    const elements = new Set([...shownRows.keys(), ...(track.value?.children ?? [])])
    for (const element of elements) {
      const key = element.isConnected ? (element.getAttribute('data-key') ?? '') : undefined
      if (key === shownRows.get(element)) continue
      observer.unobserve(element)
      shownRows.delete(element)
      if (key === undefined) continue
      observer.observe(element)
      shownRows.set(element, key)
    }
  }

  onMounted(observeRows)
  onUpdated(observeRows)
  onScopeDispose(() => observer.disconnect())
}

/** The virtualizer's own sets a timer in every frame, for the sake of rows that are measured. */
function observeOffsetOnly(
  { scrollElement }: Virtualizer<HTMLElement, HTMLElement>,
  report: (offset: number, isScrolling: boolean) => void,
) {
  if (!scrollElement) return
  const onScroll = () => report(scrollElement.scrollTop, false)
  scrollElement.addEventListener('scroll', onScroll, { passive: true })
  return () => scrollElement.removeEventListener('scroll', onScroll)
}

/** Works out which rows are in sight of the scroller, and where they lie in `track`. */
export function useVirtualRows<Row>(
  options: VirtualRowsOptions<Row> & { scroller: HTMLElement | null },
  track: ElementRef,
) {
  // A template hands over a new function at every change around the list, with the same answers.
  const keyOf = (row: Row) => toRaw(options).rowKey(row)
  const rowHeight = options.rowHeight && Math.round(options.rowHeight * textScale())

  const headerHeight = ref(0)
  function measureHeader() {
    if (options.scroller?.clientHeight) headerHeight.value = track.value?.offsetTop ?? 0
  }

  // The number of recycled rows never shrinks, so that each keeps its elements while it is in sight.
  let places = 1
  function recycledRange({ startIndex, endIndex, count }: Range) {
    places = Math.max(places, endIndex - startIndex + 1 + 2 * OVERSCAN_ROWS)
    const first = Math.max(0, Math.min(startIndex - OVERSCAN_ROWS, count - places))
    return Array.from({ length: Math.min(places, count) }, (_, offset) => first + offset)
  }
  const withinEdges = (range: Range) =>
    recycledRange(range).filter((row) => row >= range.startIndex && row <= range.endIndex)

  // The rows of another list are all drawn anew: those beyond the edges follow the first paint.
  const isNewList = ref(false)
  async function drawInTwoSteps() {
    isNewList.value = true
    await nextPaint()
    isNewList.value = false
  }
  watch(
    () => options.rows.slice(0, 1).map(keyOf)[0],
    () => options.recycle && drawInTwoSteps(),
    { immediate: true },
  )

  // Read only once: it has the page laid out.
  const initialRect = { width: 0, height: window.innerHeight }
  const virtualizer = useVirtualizer<HTMLElement, HTMLElement>(
    computed(() => {
      // Plain values: each new height has these functions called for all the rows below it.
      const { scroller, rows } = options
      const { rowKey } = toRaw(options)
      const keys = rowHeight ? [] : rows.map((row) => rowKey(row))
      const size = rowHeight ?? options.estimatedHeight ?? USUAL_ROW_HEIGHT
      const wholeRange = options.recycle ? recycledRange : defaultRangeExtractor
      return {
        count: rows.length,
        getItemKey: (index) => keys[index] ?? index,
        getScrollElement: () => scroller,
        estimateSize(index) {
          const row = rows[index]
          if (typeof size === 'number') return size
          return row === undefined ? USUAL_ROW_HEIGHT : size(row)
        },
        overscan: OVERSCAN_ROWS,
        rangeExtractor: isNewList.value ? withinEdges : wholeRange,
        scrollMargin: headerHeight.value,
        initialRect,
        initialOffset: options.place?.offset ?? 0,
        initialMeasurementsCache: options.place?.heights ?? [],
        observeElementOffset: rowHeight ? observeOffsetOnly : observeElementOffset,
        // On a hidden screen sizes may read as 0, which would drop the rows and the user's place.
        observeElementRect: (instance, report) =>
          observeElementRect(instance, (rect) => rect.height > 0 && report(rect)),
      }
    }),
  )

  // The virtualizer speaks up whenever a row crosses the edge, also when the same rows stay drawn.
  const items = computed<VirtualItem[]>((before) => {
    const now = virtualizer.value.getVirtualItems()
    const isSame = before?.length === now.length && now.every((item, at) => item === before[at])
    return isSame ? before : now
  })

  // The rows of another search take over the elements of the last, which is quick. But when a row that
  // stays has moved, all get new ones: a tap that was meant for it would else open its neighbour.
  let drawnBefore = { rows: options.rows, indexes: new Map<RowKey, number>() }
  let generation = 0
  function noteDrawn(drawn: readonly { index: number; key: RowKey }[]) {
    const { rows, indexes } = drawnBefore
    const hasMoved = ({ index, key }: { index: number; key: RowKey }) =>
      (indexes.get(key) ?? index) !== index
    if (rows !== options.rows && drawn.some(hasMoved)) generation++
    drawnBefore = { rows: options.rows, indexes: new Map(drawn.map((row) => [row.key, row.index])) }
  }

  const inSight = computed(() => {
    const height = rowHeight ? `${rowHeight}px` : 'auto'
    const drawn = items.value.flatMap(({ index, start }) => {
      const row = options.rows[index]
      if (row === undefined) return []
      const style = `transform: translateY(${start - headerHeight.value}px); height: ${height}`
      return [{ row, index, style, key: keyOf(row), place: index % places }]
    })
    if (!options.recycle) return drawn.map((row) => ({ ...row, elementKey: row.key }))
    noteDrawn(drawn)
    return drawn
      .sort((a, b) => a.place - b.place)
      .map((row) => ({ ...row, elementKey: `${generation}-${row.place}` }))
  })

  if (!rowHeight) {
    useRowHeights(track, (index, height) => virtualizer.value.resizeItem(index, height))
  }

  const lastInSight = computed(() => items.value[items.value.length - 1]?.index ?? -1)

  return {
    inSight,
    measureHeader,
    height: computed(() => virtualizer.value.getTotalSize()),
    lastInSight,
    placeNow: (): ListPlace => ({
      offset: virtualizer.value.scrollOffset ?? 0,
      lastInSight: lastInSight.value,
      heights: virtualizer.value.takeSnapshot(),
    }),
    scrollToRow(index: number, align: 'auto' | 'start' | 'center' = 'auto') {
      measureHeader()
      const [, side] = virtualizer.value.getOffsetForIndex(index, align) ?? []
      // At the lower edge, the last row would bring all that follows the rows, and leave sight again.
      virtualizer.value.scrollToIndex(index, { align: side === 'end' ? 'center' : side })
    },
  }
}
