import type {
  NewTaskLine,
  OrderGoods,
  OrderLine,
  PickOrder,
  PickStage,
  PickTotals,
  Ticked,
} from '../types'
import { summaryOf, totalsOf } from './totals'

export interface OrderWithGoods {
  order: PickOrder
  goods: readonly OrderGoods[]
}

interface ChosenOrder extends OrderWithGoods {
  /** By the id of each ticked line. */
  quantities: ReadonlyMap<number, number>
}

/** By row key. Only lines are ticked: the boxes of goods, orders and the list follow from them. */
export type Selection = ReadonlyMap<string, ChosenOrder>

/** A line's new quantity; none takes its tick away. */
export type LineChange = readonly [line: OrderLine, quantity: number | undefined]

export const NOTHING: Selection = new Map()

export const linesOf = (goods: readonly OrderGoods[]) => goods.flatMap(({ skuList }) => skuList)

export const fullQuantity = (stage: PickStage, line: OrderLine) =>
  stage === 'pending' ? line.pendingUnitQuantity : line.pickedUnitQuantity

export const quantityOf = (selection: Selection, { key }: PickOrder, { id }: OrderLine) =>
  selection.get(key)?.quantities.get(id)

export const stateOfLines = (selection: Selection, order: PickOrder, lines: readonly OrderLine[]) =>
  summaryOf(lines.map((line) => quantityOf(selection, order, line) !== undefined))

export function stateOfOrder(selection: Selection, { key }: PickOrder): Ticked {
  const chosen = selection.get(key)
  return !!chosen && (chosen.quantities.size === linesOf(chosen.goods).length || 'part')
}

export function withoutOrders(selection: Selection, orders: readonly PickOrder[]): Selection {
  const kept = new Map(selection)
  for (const { key } of orders) kept.delete(key)
  return kept
}

/** Every line at its full quantity. An order without goods can be ticked too. */
export function withOrder(
  selection: Selection,
  stage: PickStage,
  whole: OrderWithGoods,
): Selection {
  const lines = linesOf(whole.goods).map((line) => [line.id, fullQuantity(stage, line)] as const)
  return new Map(selection).set(whole.order.key, { ...whole, quantities: new Map(lines) })
}

export function withLines(
  selection: Selection,
  { order, goods }: OrderWithGoods,
  changes: readonly LineChange[],
): Selection {
  const quantities = new Map(selection.get(order.key)?.quantities)
  for (const [{ id }, quantity] of changes) {
    if (quantity === undefined) quantities.delete(id)
    else quantities.set(id, quantity)
  }
  if (quantities.size === 0) return withoutOrders(selection, [order])
  return new Map(selection).set(order.key, { order, goods, quantities })
}

/** The ticks of an order whose goods were read anew: as they were, as far as anything is left. */
export function withRenewed(selection: Selection, stage: PickStage, whole: OrderWithGoods) {
  const kept = linesOf(whole.goods).map((line): LineChange => {
    const chosen = quantityOf(selection, whole.order, line)
    return [line, chosen && (Math.min(chosen, fullQuantity(stage, line)) || undefined)]
  })
  return withLines(withoutOrders(selection, [whole.order]), whole, kept)
}

/** Held at what is pending. At 0 the line loses its tick. */
export const changeTo = (line: OrderLine, quantity: number): LineChange => [
  line,
  Math.max(0, Math.min(quantity, line.pendingUnitQuantity)) || undefined,
]

/** How many lines a task made of it would have. */
export function lineCount(selection: Selection): number {
  const quantities = [...selection.values()].flatMap((chosen) => [...chosen.quantities.values()])
  return quantities.filter((quantity) => quantity > 0).length
}

/** Those that are listed in the list's order, then those that were ticked under other filters. */
export function chosenOrders(selection: Selection, listed: readonly PickOrder[]): ChosenOrder[] {
  const keys = new Set([...listed.map(({ key }) => key), ...selection.keys()])
  return [...keys].flatMap((key) => selection.get(key) ?? [])
}

export const tickedLines = ({ order, goods, quantities }: ChosenOrder) =>
  linesOf(goods).flatMap((line) => {
    const quantity = quantities.get(line.id)
    return quantity === undefined ? [] : { ...line, orderSn: order.orderSn, quantity }
  })

/** Whether all that waits of the order is ticked, at its full quantity. */
export const takesWholeOrder = ({ goods, quantities }: ChosenOrder) =>
  linesOf(goods).every((line) => (quantities.get(line.id) ?? 0) === line.pendingUnitQuantity)

export function selectionTotals(selection: Selection): PickTotals {
  const lines = [...selection.values()].flatMap(tickedLines)
  return { ...totalsOf(lines, ({ quantity }) => quantity), orderNum: selection.size }
}

/** `orderLine` is the member by which a line names the order's line. */
export const taskLinesOf = (chosen: readonly ChosenOrder[], orderLine: 'id' | 'relatedDtId') =>
  chosen
    .flatMap(tickedLines)
    .filter(({ quantity }) => quantity > 0)
    .map((line): NewTaskLine => ({
      orderSn: line.orderSn,
      goodsSn: line.goodsSn,
      unitId: line.unitId ?? '',
      batchId: line.batchId ?? null,
      relatedDtId: line[orderLine] ?? null,
      pendingQuantity: line.quantity,
    }))
