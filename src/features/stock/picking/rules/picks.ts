import { add, toBig, toNumber } from '@/foundation/core/numbers/exact'
import { groupBy } from '@/foundation/core/collections/collections'
import type { SavedPick, TaskLine } from '../types'
import { summaryOf, totalOf } from './totals'

export type PickType = 'order' | 'goods'

/** What is picked now, by task line. Every view shows sums of it, and changes it by `spread`. */
export type Picks = ReadonlyMap<number, number>

type Lines = readonly TaskLine[]

export const pendingOf = (lines: Lines) => totalOf(lines, (line) => line.pendingQuantity)
export const pickedOf = (lines: Lines) => totalOf(lines, (line) => line.pickedQuantity)
export const pickOf = (picks: Picks, lines: Lines) => totalOf(lines, ({ id }) => picks.get(id) ?? 0)

/** Two batches of one SKU lie apart on the shelf, and are picked apart. */
export const skuKey = ({ goodsSn, unitId, batchId }: TaskLine) => [goodsSn, unitId, batchId].join()

export const bySku = (lines: Lines) => [...groupBy(lines, skuKey).values()]
export const byOrder = (lines: Lines) => [...groupBy(lines, (line) => line.orderSn).values()]

export const stateOf = (picks: Picks, lines: Lines) =>
  summaryOf(lines.filter((line) => line.pendingQuantity > 0).map(({ id }) => picks.has(id)))

/** Earlier lines are filled first, and none beyond what is pending. */
export function spread(picks: Picks, lines: Lines, quantity: number): Picks {
  const changed = new Map(picks)
  let rest = toBig(quantity)
  for (const { id, pendingQuantity } of lines) {
    const share = Math.min(toNumber(rest), pendingQuantity)
    if (share > 0) changed.set(id, share)
    else changed.delete(id)
    rest = rest.minus(Math.max(0, share))
  }
  return changed
}

/** Picks the lines whole, unless all are ticked already: then none of them. */
export const toggled = (picks: Picks, lines: Lines) =>
  spread(picks, lines, stateOf(picks, lines) === true ? 0 : pendingOf(lines))

/** The picks as far as their lines still wait for them. */
export const stillPending = (picks: Picks, lines: Lines): Picks =>
  new Map(
    lines
      .filter(({ id, pendingQuantity }) => picks.has(id) && pendingQuantity > 0)
      .map(({ id, pendingQuantity }) => [id, Math.min(picks.get(id) ?? 0, pendingQuantity)]),
  )

/** One more, or one less, of each SKU. */
export const steppedEach = (picks: Picks, lines: Lines, by: number) =>
  bySku(lines).reduce(
    (stepped, sku) => spread(stepped, sku, toNumber(toBig(pickOf(picks, sku)).plus(by))),
    picks,
  )

/** When several orders wait for a SKU and there is not enough for all, the user says who gets it. */
export const needsSharing = (lines: Lines, quantity: number) =>
  byOrder(lines.filter((line) => line.pendingQuantity > 0)).length > 1 &&
  quantity > 0 &&
  quantity < pendingOf(lines)

/** The lines as they stand once these picks are saved. */
export const afterPicking = (picks: Picks, lines: Lines): TaskLine[] =>
  lines.map((line) => {
    const picked = toBig(picks.get(line.id) ?? 0)
    return {
      ...line,
      pendingQuantity: add(line.pendingQuantity, -picked),
      pickedQuantity: toNumber(picked.plus(line.pickedQuantity)),
    }
  })

/** Also those that a search hides. What a line lacks is null by order, and left out by goods. */
export function picksToSave(picks: Picks, lines: Lines, pickType: PickType): SavedPick[] {
  const lacking = pickType === 'order' ? null : undefined
  return lines.flatMap(({ id, orderSn, goodsSn, unitId, batchId, relatedDtId }) => {
    const quantity = picks.get(id)
    const sku = { goodsSn, unitId: unitId ?? lacking, batchId: batchId ?? lacking }
    return quantity ? { orderSn, ...sku, relatedDtId, quantity } : []
  })
}
