/*
 * Turns the lines into the rows of the chosen view: one row a line, one row a goods item, or one
 * row for a line at a storage location. Sorting comes first and grouping second, so the grouping
 * works on sorted lines. The view is remembered on the device, and storage locations are queried
 * when the location view is opened or chosen.
 */
import { computed, ref } from 'vue'
import { sortGoods } from '@/domain/lines/rules/lineSort'
import { useLineSort } from '@/domain/lines/useLineSort'
import { unlessFailed } from '@/foundation/core/http'
import { remembered } from '@/foundation/core/remembered'
import { clearLocalSortInfo } from '@/foundation/services/rememberedStates'
import { showOptions } from '@/foundation/widgets'
import { queryStorageLocations } from '../api'
import { getGoodsGroupByStorageLocation } from '../rules/locations'
import { withAdditions } from '../rules/records'
import type { StoreLine } from '../types'
import type { Quantities } from './useQuantities'

const lastView = remembered('STOREOUT_ORDER_EDIT_SELECT_ORDER_VIEW_TYPE', { for: 'device' })

/**
 * These numbers are what the device remembers, so giving one another meaning would change the view
 * that opens.
 */
const [LIST, BY_GOODS, BY_LOCATION] = [1, 2, 3]
const StoreOutOrderViewType = new Map([
  [LIST, '列表视图'],
  [BY_GOODS, '商品视图'],
  [BY_LOCATION, '库位视图'],
])

/** One line, or all lines of one goods item. The first row at a storage location names it. */
export interface ViewRow {
  key: string
  lines: [StoreLine, ...StoreLine[]]
  heading?: string
}

/**
 * The place is part of the key because a line can have several locations: listed at A and at B, it
 * gives `A/key` and `B/key`, which a list can tell apart.
 */
const lineRow = (line: StoreLine, place = ''): ViewRow => ({
  key: `${place}/${line.key}`,
  lines: [line],
})

/** Of a line that is through its accessories may still wait, and more than was ordered may pass. */
const isThrough = (line: StoreLine) =>
  withAdditions([line]).every(({ pending, quantity }) => pending === 0 && quantity === 0)

/**
 * Lines that are through are left out here, while the plain list shows them. The Map keeps the
 * order in which goods first appear, so a row stands where its first sorted line stood.
 */
function goodsRows(lines: readonly StoreLine[]): ViewRow[] {
  const rows = new Map<string, ViewRow>()
  for (const line of lines) {
    if (isThrough(line)) continue
    const row = rows.get(line.goodsSn)
    if (row) row.lines.push(line)
    else rows.set(line.goodsSn, { key: line.goodsSn, lines: [line] })
  }
  return [...rows.values()]
}

const locationRows = (lines: readonly StoreLine[]) =>
  [...getGoodsGroupByStorageLocation(lines)].flatMap(([place, here]) =>
    here.map((line, index) => ({
      ...lineRow(line, place),
      heading: index === 0 ? place || '未设置库位' : undefined,
    })),
  )

/** How the lines are listed. Both editors remember one view. */
export function useViews({ lines }: Quantities, storehouseId?: number) {
  const last = Number(lastView.value)
  // Nothing remembered, or a number without a view, gives the list.
  const view = ref(StoreOutOrderViewType.has(last) ? last : LIST)
  const isByLocation = computed(() => view.value === BY_LOCATION)
  const { sort, sortText, chooseSort } = useLineSort({ isIntroduced: true })
  clearLocalSortInfo()

  const rows = computed((): ViewRow[] => {
    const sortable = lines.value.map((line) => ({
      line,
      goodsSn: line.goodsSn,
      name: line.name,
      number: line.stock,
      storageLocationName: line.storageLocations.join(),
    }))
    const sorted = sortGoods(sortable, sort.value).map(({ line }) => line)
    if (isByLocation.value) return locationRows(sorted)
    return view.value === BY_GOODS ? goodsRows(sorted) : sorted.map((line) => lineRow(line))
  })

  /** Without an answer, the locations that came with the lines will do. */
  const readLocations = () =>
    isByLocation.value && unlessFailed(queryStorageLocations(lines.value, storehouseId))
  void readLocations()

  const chooseView = (tap: Event) =>
    showOptions(
      tap,
      Array.from(StoreOutOrderViewType, ([value, text]) => ({ value, text })),
      view.value,
      (kind) => {
        // Set before `readLocations`, which does nothing unless the location view is on.
        view.value = kind
        lastView.value = String(kind)
        return readLocations()
      },
    )

  const viewText = computed(() => StoreOutOrderViewType.get(view.value) ?? '')
  return { rows, isByLocation, viewText, chooseView, sortText, chooseSort }
}
