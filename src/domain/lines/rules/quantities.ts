import {
  add,
  cut,
  type Numeric,
  product,
  quotient,
  sumBy,
  toBig,
} from '@/foundation/core/numbers/exact'
import { checkLimits } from './limits'
import { asNewLine, isPicked, withSerialNos } from './lines'
import { GOODS_MAX_NUMBER, type LinePolicy } from './policy'
import { withQuantity } from './scaleLabels'
import type { OrderLine, Refusal } from './types'

export const DRAFT_LINE_STAYS: Refusal = {
  message: '无操作权限，请联系管理员授权‘销售-销售单-删除草稿单商品’',
}
export const STORED_OUT_STAYS: Refusal = { message: '该商品已出库，不允许删除' }
export const BELOW_STORED_OUT: Refusal = {
  message: '该商品已出库，修改后的数量不能小于已出库数量',
}

export const ONE_LINE_A_UNIT: Refusal = { message: '同一商品的同一单位只能有一行', isToast: true }

export const OUT_OF_STOCK: Refusal = { message: '当前商品库存不足', isToast: true }

export const readQuantity = (typed: Numeric, policy: LinePolicy): number =>
  Math.max(cut(typed, policy.quantityPrecision), 0)

/** A step stops at 0 and at the largest quantity. */
export function steppedQuantity(line: OrderLine, step: Numeric, policy: LinePolicy): number {
  const quantity = readQuantity(toBig(line.quantity).plus(toBig(step)), policy)
  return Math.min(quantity, GOODS_MAX_NUMBER.NINTH)
}

/** A new line of one unit with this line's prices, remark and batch. */
export const oneMoreOf = (line: OrderLine, timeStamp: number): OrderLine =>
  withSerialNos({ ...asNewLine(line), timeStamp, quantity: 1 }, undefined)

/** One unit leaves the line for a new line of its own. */
export function splitLine(line: OrderLine, timeStamp: number): OrderLine[] {
  return [{ ...line, quantity: add(line.quantity, -1) }, oneMoreOf(line, timeStamp)]
}

/**
 * A total cannot tell a gift from what is paid for, nor what comes back from what goes in exchange:
 * spread over such lines, it would take one of them out.
 */
export function canSpreadTotal(lines: readonly OrderLine[]): boolean {
  const units = new Set(lines.map(({ unitId }) => unitId))
  return units.size === lines.length && lines.every(({ type }) => type === lines[0]?.type)
}

/** Fills the largest units first: 30 pieces are 2 boxes of 12 and 6 pieces. */
export function spreadTotal(
  lines: readonly OrderLine[],
  totalNumber: Numeric,
  policy: LinePolicy,
): OrderLine[] {
  let remaining = toBig(readQuantity(totalNumber, policy))
  const quantities = new Map<OrderLine, number>()
  const largestFirst = [...lines].sort(
    (a, b) => b.rate - a.rate || lines.indexOf(a) - lines.indexOf(b),
  )
  for (const line of largestFirst) {
    const takesTheRest = line.main === 1 && line.rate === 1
    const quantity = takesTheRest
      ? cut(remaining, policy.quantityPrecision)
      : cut(quotient(remaining, line.rate), 0)
    quantities.set(line, quantity)
    remaining = takesTheRest ? toBig(0) : remaining.minus(product(quantity, line.rate))
  }
  return lines.map((line) => withQuantity(line, quantities.get(line) ?? 0, policy))
}

function checkLowered(before: OrderLine, after: OrderLine | undefined, policy: LinePolicy) {
  const quantity = after?.quantity ?? 0
  if (quantity >= before.quantity) return undefined
  if (quantity === 0 && before.isDraftSave && !policy.mayDeleteDraftLines) return DRAFT_LINE_STAYS
  if (quantity >= (before.outUnitNumber ?? 0)) return undefined
  return after ? BELOW_STORED_OUT : STORED_OUT_STAYS
}

function doubledLines(lines: readonly OrderLine[]): number {
  const picked = lines.filter(isPicked)
  return picked.length - new Set(picked.map((line) => line.unitId)).size
}

const inMainUnits = (lines: readonly OrderLine[]) =>
  sumBy(lines, (line) => product(line.quantity, line.rate))

/** What is over the stock already, as in a basket that was held, may still be lowered. */
function checkStock(before: readonly OrderLine[], after: readonly OrderLine[]) {
  const stock = after[0]?.number
  const wanted = inMainUnits(after)
  const isShort = stock !== undefined && wanted.gt(inMainUnits(before)) && wanted.gt(stock)
  return isShort ? OUT_OF_STOCK : undefined
}

/**
 * What the SKU's other lines leave of its stock, in this line's unit, if that is less than wanted.
 * Beside other units, less than one is none.
 */
export function stockCap(
  lines: readonly OrderLine[],
  line: OrderLine,
  wanted: number,
  policy: LinePolicy,
): number | undefined {
  const stock = lines[0]?.number
  if (!policy.stopsAtStock || wanted === 0 || stock === undefined) return undefined
  const others = lines.filter(({ timeStamp }) => timeStamp !== line.timeStamp)
  const left = toBig(stock).minus(inMainUnits(others))
  if (left.gte(product(wanted, line.rate))) return undefined
  const most = readQuantity(quotient(left, line.rate), policy)
  return others.length > 0 && most < 1 ? 0 : most
}

/** Judges a change of one SKU's lines by its result, so that no way of asking gets past a rule. */
export function checkChange(
  before: readonly OrderLine[],
  after: readonly OrderLine[],
  policy: LinePolicy,
): Refusal | undefined {
  if (policy.linesPerUnit === 'one' && doubledLines(after) > doubledLines(before))
    return ONE_LINE_A_UNIT
  const sameIn = (lines: readonly OrderLine[], { timeStamp }: OrderLine) =>
    lines.find((line) => line.timeStamp === timeStamp)
  const raised = after.filter((line) => line.quantity > (sameIn(before, line)?.quantity ?? 0))
  return [
    ...before.map((line) => checkLowered(line, sameIn(after, line), policy)),
    policy.stopsAtStock ? checkStock(before, after) : undefined,
    ...raised.map((line) => checkLimits(line, policy)),
  ].find(Boolean)
}

/** What is picked next is no longer the saved order's, so a new client's prices reach it. */
const emptied = (line: OrderLine, { newLineType: type }: LinePolicy): OrderLine =>
  withSerialNos(
    { ...asNewLine(line), quantity: 0, isGift: 0, type, notRefreshPrice: false },
    undefined,
  )

/**
 * Leaves each unit its picked lines, or else one line at 0. One that was stepped down to that may come
 * back, and keeps its prices. In place of one that was deleted stands what `offeredAnew` makes of it.
 * Lines that stay as they were keep their identity, so their rows are not drawn again.
 */
export function tidyLines(
  before: readonly OrderLine[],
  after: readonly OrderLine[],
  policy: LinePolicy,
  offeredAnew = (line: OrderLine) => line,
): OrderLine[] {
  const coveredUnits = new Set(after.filter(isPicked).map((line) => line.unitId))
  const lines = after.flatMap((line) => {
    if (isPicked(line)) return [line]
    if (coveredUnits.has(line.unitId)) return []
    coveredUnits.add(line.unitId)
    return [before.includes(line) ? line : emptied(line, policy)]
  })
  for (const [index, line] of before.entries()) {
    if (coveredUnits.has(line.unitId)) continue
    coveredUnits.add(line.unitId)
    const left = { ...emptied(line, policy), batch: undefined, remark: '' }
    lines.splice(index, 0, offeredAnew(left))
  }
  return lines
}

/** A loaded line takes the place of its unit's line on offer, or else comes last. */
export function withLoadedLine(
  lines: readonly OrderLine[],
  loaded: OrderLine,
  policy: LinePolicy,
): OrderLine[] {
  const onOffer = lines.find((line) => line.unitId === loaded.unitId && !isPicked(line))
  if (onOffer) return lines.map((line) => (line === onOffer ? loaded : line))
  return tidyLines(lines, [...lines, loaded], policy)
}
