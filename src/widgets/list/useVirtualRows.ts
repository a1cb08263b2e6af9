/*
 * Keeps a long list cheap by telling the caller which rows to render, how far down they begin and
 * how high the whole list is. Options, scroller and track feed a reactive virtualizer, whose
 * visible items are joined with the rows again. Rows without a fixed height are measured after
 * mounting and updating. What lies above the track is measured separately and goes in as scroll
 * margin.
 */
import { observeElementRect, useVirtualizer, type Virtualizer } from '@tanstack/vue-virtual'
import { computed, onMounted, onUpdated, ref, type Ref } from 'vue'
import type { RowKey } from './usePagedList'

export interface VirtualRowsOptions<Row> {
  rows: readonly Row[]
  rowKey: (row: Row) => RowKey
  /** Gives every row this height, which spares measuring them. */
  rowHeight?: number
  /** About how high a measured row is. */
  estimatedHeight?: number
}

type Element = Readonly<Ref<HTMLElement | null>>
type Rows = Virtualizer<HTMLElement, HTMLElement>

const OVERSCAN_ROWS = 6
const USUAL_ROW_HEIGHT = 72

// On a hidden screen sizes may read as 0. Believing that would drop the rows and the user's place.
const observeShownRect: Rows['options']['observeElementRect'] = (rows, report) =>
  observeElementRect(rows, (rect) => rect.height > 0 && report(rect))

/**
 * An element that reads 0 high, as on a hidden screen, keeps the last height known for its index,
 * or else the estimate. The observer's border box comes first, as it spares a layout read.
 */
const measureShownRow: Rows['options']['measureElement'] = (element, entry, rows) => {
  const index = rows.indexFromElement(element)
  const height = entry?.borderBoxSize?.[0]?.blockSize ?? element.getBoundingClientRect().height
  return height || (rows.measurementsCache[index]?.size ?? rows.options.estimateSize(index))
}

/** Works out which rows are in sight of `scroller`, and where they lie in `track`. */
export function useVirtualRows<Row>(
  options: VirtualRowsOptions<Row>,
  scroller: Element,
  track: Element,
) {
  const headerHeight = ref(0)
  function measureHeader() {
    // A scroller without height is not on show, so the last header height stays.
    if (scroller.value?.clientHeight) headerHeight.value = track.value?.offsetTop ?? 0
  }

  // Reading `rows` outside the inner function gives a new function whenever the array is replaced,
  // so keys are worked out anew even if the count stays the same.
  const getItemKey = computed(() => {
    const { rows } = options
    return (index: number) => {
      const row = rows[index]
      return row === undefined ? index : options.rowKey(row)
    }
  })

  const virtualizer = useVirtualizer<HTMLElement, HTMLElement>(
    computed(() => ({
      count: options.rows.length,
      getItemKey: getItemKey.value,
      getScrollElement: () => scroller.value,
      estimateSize: () => options.rowHeight ?? options.estimatedHeight ?? USUAL_ROW_HEIGHT,
      overscan: OVERSCAN_ROWS,
      scrollMargin: headerHeight.value,
      initialRect: { width: 0, height: window.innerHeight },
      observeElementRect: observeShownRect,
      measureElement: measureShownRow,
    })),
  )

  // Right after the rows shrink, an item may still point past the end. It is dropped here.
  const inSight = computed(() =>
    virtualizer.value.getVirtualItems().flatMap(({ index, start }) => {
      const row = options.rows[index]
      return row === undefined ? [] : [{ row, index, start, key: options.rowKey(row) }]
    }),
  )

  // Elements already handed over, so that an update measures just the new ones. Being weak, the
  // set does not keep removed rows alive.
  const measured = new WeakSet<HTMLElement>()
  function measureNewRows() {
    if (options.rowHeight) return
    // The rows have to be direct children of the track's first child.
    for (const element of track.value?.firstElementChild?.children ?? []) {
      if (!(element instanceof HTMLElement) || measured.has(element)) continue
      measured.add(element)
      virtualizer.value.measureElement(element)
    }
    // Lets go of the rows that have left the page.
    virtualizer.value.measureElement(null)
  }

  onMounted(measureHeader)
  onMounted(measureNewRows)
  onUpdated(measureNewRows)

  // Item starts include the scroll margin, so `offset` takes it off again: with a header of 100 px
  // and a first row starting at 820, it is 720. Without rows it is 0.
  return {
    inSight,
    measureHeader,
    offset: computed(() => (inSight.value[0]?.start ?? headerHeight.value) - headerHeight.value),
    height: computed(() => virtualizer.value.getTotalSize()),
    scrollToRow(index: number, align: 'auto' | 'start' | 'center' = 'auto') {
      measureHeader()
      virtualizer.value.scrollToIndex(index, { align })
    },
  }
}
