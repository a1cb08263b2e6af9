import {
  product,
  quotient,
  roundHalfUp,
  sumBy,
  toBig,
  toNumber,
} from '@/foundation/core/numbers/exact'
import type { LineSerialNo } from '@/domain/lines/rules/types'
import { withoutNoise } from '../../rules/quantities'
import { type Door, IN } from '../doors'
import type { StoreLine } from '../types'
import { withAdditions } from './records'

export type FillMode = 'storeFull' | 'waitFull'

/**
 * Why a typed quantity is refused. It lies between 0 and what is pending, which may be below 0 for
 * goods that leave. Where nothing is pending, more than was ordered may pass.
 */
export function whyRefused(door: Door, quantity: number, pending: number): string | undefined {
  const { word } = door
  if (pending > 0) {
    if (quantity < 0) return `${word}数量不能小于0`
    return quantity > pending ? `${word}数量不能大于待${word}数量` : undefined
  }
  if (pending === 0 || door === IN) return undefined
  if (quantity > 0) return `${word}数量不能大于0`
  return quantity < pending ? `${word}数量不能小于待${word}数量` : undefined
}

export const withinPending = (quantity: number, pending: number) =>
  Math.min(Math.max(quantity, Math.min(pending, 0)), Math.max(pending, 0))

/** The line's quantity with one more, or nothing when it has no room for that. */
export function plusOne({ quantity, pending }: StoreLine, places: number): number | undefined {
  const more = toBig(quantity).plus(1)
  if (more.gt(pending)) return undefined
  const rounded = roundHalfUp(more, places)
  // What waits may have more places than the company counts in, and no crumb of it is to stay behind.
  return rounded === roundHalfUp(pending, places) ? pending : rounded
}

/** What each line and addition takes, in their order, of its goods' stock: the last box in part. */
export function fillByStock(lines: readonly StoreLine[]): Map<StoreLine, number> {
  const left = new Map<string, ReturnType<typeof toBig>>()
  return new Map(
    withAdditions(lines).map((line) => {
      const { goodsSn, rate, pending } = line
      // What is not known keeps nothing back here: it is asked for before the goods leave.
      if (line.stock === undefined) return [line, pending]
      const stock = left.get(goodsSn) ?? toBig(line.stock)
      const inUnit = quotient(stock, rate)
      const isEnough = inUnit.gt(0) && inUnit.gte(pending)
      const quantity = isEnough ? pending : Math.max(toNumber(inUnit), 0)
      left.set(goodsSn, stock.minus(mainQuantityOf([{ quantity, rate }])))
      return [line, quantity]
    }),
  )
}

export const mainQuantityOf = (lines: readonly Pick<StoreLine, 'quantity' | 'rate'>[]): number =>
  toNumber(sumBy(lines, ({ quantity, rate }) => withoutNoise(product(quantity, rate))))

export const linesOfGoods = (lines: readonly StoreLine[], goodsSn: string) =>
  lines.filter((line) => line.goodsSn === goodsSn)

/** The goods numbers whose lines, matching goods and accessories together need more than there is. */
export function goodsShortOfStock(lines: readonly StoreLine[]): Set<string> {
  const byGoods = new Map<string, StoreLine[]>()
  for (const line of withAdditions(lines)) {
    byGoods.set(line.goodsSn, [...(byGoods.get(line.goodsSn) ?? []), line])
  }
  const isShort = (own: StoreLine[]) =>
    own[0]?.stock !== undefined && mainQuantityOf(own) > Math.max(own[0].stock, 0)
  return new Set([...byGoods].filter(([, own]) => isShort(own)).map(([goodsSn]) => goodsSn))
}

/** A line may have more places than the company counts in. Only the sum is rounded. */
export const totalOf = (
  lines: readonly StoreLine[],
  figure: 'quantity' | 'pending',
  places: number,
) =>
  roundHalfUp(
    sumBy(lines, (line) => line[figure]),
    places,
  )

export const amountOf = ({ truePrice, quantity }: StoreLine, places: number) =>
  roundHalfUp(product(truePrice, quantity), places)

export const getTotalAmount = (lines: readonly StoreLine[], places: number) =>
  toNumber(sumBy(withAdditions(lines), (line) => amountOf(line, places)))

export const piecesOf = (line: StoreLine) => Math.max(Math.floor(mainQuantityOf([line])), 0)

/**
 * Shares a goods' serial numbers among its lines: each keeps its own as far as it has pieces. What
 * no line has room for goes to the last that moves, where the check before storing finds it.
 */
export function spreadSerialNos(lines: readonly StoreLine[], serialNos: readonly LineSerialNo[]) {
  const left = new Map(serialNos.map((serial) => [serial.serialNo, serial]))
  function take(wanted: readonly LineSerialNo[], room: number) {
    const taken = wanted.flatMap(({ serialNo }) => left.get(serialNo) ?? []).slice(0, room)
    for (const { serialNo } of taken) left.delete(serialNo)
    return taken
  }
  const kept = lines.map((line) => take(line.serialNos, piecesOf(line)))
  const last = lines.filter(({ quantity }) => quantity !== 0).pop() ?? lines[lines.length - 1]
  return lines.map((line, index) => {
    const own = kept[index] ?? []
    const room = line === last ? Infinity : piecesOf(line) - own.length
    return [...own, ...take(serialNos, room)]
  })
}
