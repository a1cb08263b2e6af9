import { product, roundHalfUp, sumBy } from '@/foundation/core/numbers/exact'
import { DATE, dateFormat } from '@/foundation/core/time/dates'
import { serialNosOf } from '@/domain/lines/rules/lines'
import type { OrderLine } from '@/domain/lines/rules/types'

// A rate such as a third is not exact; this keeps three thirds from being more or less than one.
const MAIN_UNIT_PLACES = 6

/** What a sold order that is being changed has taken already, in main units. */
export interface Held {
  /** By goods number. */
  stock: ReadonlyMap<string, number>
  /** By id. */
  batches: ReadonlyMap<number | undefined, number>
}

export function mainUnitsBy<Line extends Pick<OrderLine, 'quantity' | 'rate'>, Key>(
  lines: readonly Line[],
  keyOf: (line: Line) => Key,
): Map<Key, number> {
  const groups = new Map<Key, Line[]>()
  for (const line of lines) groups.set(keyOf(line), [...(groups.get(keyOf(line)) ?? []), line])
  const mainUnits = (group: Line[]) =>
    roundHalfUp(
      sumBy(group, (line) => product(line.quantity, line.rate)),
      MAIN_UNIT_PLACES,
    )
  return new Map([...groups].map(([key, group]) => [key, mainUnits(group)]))
}

/**
 * The goods numbers whose lines, added up in main units, need more than `stock` has. Goods without
 * an entry have none; a figure that is not known is enough.
 */
export function goodsShortOfStock(
  lines: readonly OrderLine[],
  stock: ReadonlyMap<string, number | undefined>,
  held?: Held,
): string[] {
  const isShort = ([goodsSn, needed]: [string, number]) => {
    const more = roundHalfUp(needed - (held?.stock.get(goodsSn) ?? 0), MAIN_UNIT_PLACES)
    const there = stock.has(goodsSn) ? (stock.get(goodsSn) ?? Infinity) : 0
    return more > 0 && more > there
  }
  return [...mainUnitsBy(lines, (line) => line.goodsSn)].filter(isShort).map(([goodsSn]) => goodsSn)
}

export function linesWithoutBatch(lines: readonly OrderLine[]): OrderLine[] {
  return lines.filter((line) => line.batchEnable && !line.batch?.batchSn)
}

/** The lines that date a batch otherwise than an earlier line does. Only one of them could be kept. */
export function linesRedatingBatch(lines: readonly OrderLine[]): OrderLine[] {
  const datesOf = new Map<string, string>()
  return lines.filter(({ goodsSn, batch }) => {
    if (!batch?.batchSn) return false
    const key = JSON.stringify([goodsSn, batch.batchSn])
    const dates = [batch.produceDate, batch.expireDate].map((date) => dateFormat(date, DATE)).join()
    const earlier = datesOf.get(key) ?? dates
    datesOf.set(key, earlier)
    return dates !== earlier
  })
}

/**
 * The lines whose batch has less than all lines together draw on it. What the order took when it was
 * sold is no longer in the batch's stock, so that much is never too much.
 */
export function linesShortOfBatch(lines: readonly OrderLine[], held?: Held): OrderLine[] {
  const drawn = mainUnitsBy(lines, (line) => line.batch?.batchId)
  return lines.filter(({ batch }) => {
    const needed = drawn.get(batch?.batchId) ?? 0
    const isTaken = needed <= (held?.batches.get(batch?.batchId) ?? 0)
    return !isTaken && needed > (batch?.batchSnNumber ?? Infinity)
  })
}

export function linesShortOfSerialNos(lines: readonly OrderLine[]): OrderLine[] {
  return lines.filter((line) => line.serialnoEnable && serialNosOf(line).length < line.quantity)
}

/** A line keeps its serial numbers when its quantity is lowered. */
export function linesOverSerialNos(lines: readonly OrderLine[]): OrderLine[] {
  return lines.filter((line) => serialNosOf(line).length > line.quantity)
}
