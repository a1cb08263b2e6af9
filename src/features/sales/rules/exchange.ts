import { product, sum, sumBy, toNumber } from '@/foundation/core/numbers/exact'
import { mainUnitsBy } from '@/domain/documents/rules/stockCheck'
import { GOODS_TRADE_TYPE, type OrderLine } from '@/domain/lines/rules/types'

interface Typed {
  type: number
}

/** In a return, the line's goods go to the client in exchange. Any other line's come back. */
export const isSold = (line: Typed): boolean => line.type === GOODS_TRADE_TYPE.WHOLESALE
export const isReturned = (line: Typed): boolean => !isSold(line)

interface SavedMoney {
  /** 1 for a sale, 2 for a return. */
  itemType: number
  promotionAmount: number
  payOrCharge?: number | null
}

export interface MoneyWays {
  /** As in any sale, and in an exchange whose goods cost more than those that came back. */
  isDueToShop: boolean
  /** The payments go the way of what is due, unless the user has switched them. */
  isPaidToShop: boolean
}

/** A saved order's amounts have no sign that can be relied on, so its lines tell the way. */
export function moneyWaysOf(
  { itemType, promotionAmount, payOrCharge }: SavedMoney,
  lines: readonly (Typed & { trueAmount?: number })[],
): MoneyWays {
  if (itemType === 1) return { isDueToShop: true, isPaidToShop: true }
  const goesBack = sumBy(lines, (line) => Math.abs(line.trueAmount ?? 0) * (isSold(line) ? -1 : 1))
  const isDueToShop = goesBack.plus(promotionAmount).lt(0)
  return { isDueToShop, isPaidToShop: payOrCharge == null ? isDueToShop : payOrCharge === 1 }
}

/** For each goods item the lowest of the counts that are known. */
export function lowestOf(known: readonly (ReadonlyMap<string, number> | false | undefined)[]) {
  const lowest = new Map<string, number>()
  for (const [goodsSn, count] of known.flatMap((counts) => [...(counts || [])])) {
    lowest.set(goodsSn, Math.min(count, lowest.get(goodsSn) ?? Infinity))
  }
  return lowest
}

/** The goods of which more comes back than the client may return. Those not asked about pass. */
export function overReturnedGoods(
  lines: readonly OrderLine[],
  returnable: ReadonlyMap<string, number>,
): string[] {
  return [...mainUnitsBy(lines.filter(isReturned), (line) => line.goodsSn)]
    .filter(([goodsSn, returned]) => returned > (returnable.get(goodsSn) ?? Infinity))
    .map(([goodsSn]) => goodsSn)
}

/** Whether the goods' lines, whatever their batches, take out more than they bring and this holds. */
export function isShortOfBatch({ batch }: OrderLine, unitList: readonly OrderLine[]): boolean {
  const leaving = (line: OrderLine) => product(line.quantity, line.rate * (isSold(line) ? 1 : -1))
  return toNumber(sum(unitList.map(leaving))) > (batch?.batchSnNumber ?? Infinity)
}
