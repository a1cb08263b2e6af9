/*
 * Turns the lines of a task into the flat list of rows on the screen, and picks and sums the lines
 * under a status. Rows are nested by calls: orders hold locations, locations hold goods, goods
 * hold SKUs, and each level puts its own row before those below it. A view skips the levels it
 * does not show. Each level sorts only by its own key, so a sort leaves the other levels in their
 * usual order.
 */
import { groupBy } from '@/foundation/core/collections/collections'
import type { Located, TaskLine } from '../types'
import { byOrder, bySku, type PickType, skuKey } from './picks'
import { directionFor, type Sort, sortedBy } from './sorting'
import { totalsOf } from './totals'

export type ViewType = 'location' | 'list'
export type PickStatus = 'all' | 'unpicked' | 'picked'
export type SortKey = 'clientName' | 'distance' | 'location' | 'spuName'

export interface TaskView {
  pickType: PickType
  viewType: ViewType
  sort: Sort<SortKey>
  distanceTo: (place: Located) => number | undefined
}

/** One row on the screen. Goods without specs that come in one unit and batch are a `single` row. */
export interface TaskRow {
  /**
   * The path down to the row, such as `/X2/109/milk,,1` for order, goods and SKU, so equal goods
   * in two orders stay distinct.
   */
  key: string
  kind: 'order' | 'location' | 'goods' | 'sku' | 'single'
  lines: readonly TaskLine[]
  /** The first of them, for what they all share. */
  line: TaskLine
}

type Lines = readonly TaskLine[]

/**
 * Empty without a location. Grouping and sorting use this, while `locationText` is for display.
 */
const labelOf = (line: TaskLine) => line.storageLocationNames.join('、')
export const locationText = (line: TaskLine) => labelOf(line) || '无库位'

/**
 * What counts under each status. Under `all` a line gives two quantities, so 2 pending and 1
 * picked add 3 to the total.
 */
const QUANTITIES = {
  all: (line: TaskLine) => [line.pendingQuantity, line.pickedQuantity],
  unpicked: (line: TaskLine) => [line.pendingQuantity],
  picked: (line: TaskLine) => [line.pickedQuantity],
}

/**
 * Under `all` a matching line stays even when both quantities are 0; otherwise it needs one that
 * is not 0.
 */
export const shownLines = (lines: Lines, matching: ReadonlySet<number>, status: PickStatus) =>
  lines.filter(
    (line) => matching.has(line.id) && (status === 'all' || QUANTITIES[status](line).some(Boolean)),
  )

export const shownTotals = (shown: Lines, status: PickStatus) =>
  totalsOf(
    shown.flatMap((line) => QUANTITIES[status](line).map((quantity) => ({ ...line, quantity }))),
    ({ quantity }) => quantity,
  )

function rowOf(kind: TaskRow['kind'], key: string, lines: Lines): TaskRow[] {
  const [line] = lines
  // A list, so that an empty group simply vanishes in `flatMap`.
  return line ? [{ key, kind, lines, line }] : []
}

const groupsOf = (
  kind: TaskRow['kind'],
  above: string,
  groups: Lines[],
  id: (line: TaskLine) => unknown,
) => groups.flatMap((lines) => rowOf(kind, `${above}/${lines[0] && id(lines[0])}`, lines))

function goodsRows(above: string, lines: Lines, { sort }: TaskView): TaskRow[] {
  const spuIdOf = (line: TaskLine) => line.spuId
  const items = groupsOf('goods', above, [...groupBy(lines, spuIdOf).values()], spuIdOf)
  return sortedBy(items, directionFor(sort, 'spuName'), ({ line }) => line.goodsName).flatMap(
    (item): TaskRow[] => {
      const skus = groupsOf('sku', item.key, bySku(item.lines), skuKey)
      // With a single SKU the goods row stands for it and keeps its own key; otherwise the SKUs
      // follow it.
      return skus.length === 1 ? [{ ...item, kind: 'single' }] : [item, ...skus]
    },
  )
}

function shelvedRows(above: string, lines: Lines, view: TaskView): TaskRow[] {
  if (view.viewType === 'list') return goodsRows(above, lines, view)
  const found = groupsOf('location', above, [...groupBy(lines, labelOf).values()], labelOf)
  // Lines without a location are kept out of the sort: their label is an empty string, not
  // undefined, so an ascending sort would put them first.
  const placed = found.filter(({ line }) => labelOf(line))
  return [
    ...sortedBy(placed, directionFor(view.sort, 'location'), ({ line }) => labelOf(line)),
    ...found.filter(({ line }) => !labelOf(line)),
  ].flatMap((shelf) => [shelf, ...goodsRows(shelf.key, shelf.lines, view)])
}

/** The rows of any of the four views: by order or by goods, by location or as a plain list. */
export function taskRows(lines: Lines, view: TaskView): TaskRow[] {
  if (view.pickType === 'goods') return shelvedRows('', lines, view)
  const { sort, distanceTo } = view
  const found = groupsOf('order', '', byOrder(lines), (line) => line.orderSn)
  // Orders with a client name get 0 and the others 1, so the unnamed come last. This is the order
  // that remains when no order sort is chosen.
  const usual = sortedBy(found, 'asc', ({ line }) => Number(!line.clientName))
  // A view has one sort key, so at most one of these two sorts acts and the other returns its
  // input unchanged. Ties keep the order from the step before.
  const named = sortedBy(usual, directionFor(sort, 'clientName'), ({ line }) => line.clientName)
  return sortedBy(
    named,
    directionFor(sort, 'distance'),
    ({ line }) => distanceTo(line) ?? 0,
  ).flatMap((order) => [order, ...shelvedRows(order.key, order.lines, view)])
}
