import { computed, type Ref, shallowReactive, shallowRef } from 'vue'
import { chunkArray } from '@/foundation/core/collections/collections'
import { isRefused } from '@/foundation/core/http'
import { toastShow } from '@/foundation/platform'
import { STORE_STATUS } from '../../storeDocuments/types'
import { getOrderGoods } from '../api'
import {
  chosenOrders,
  fullQuantity,
  type LineChange,
  lineCount,
  linesOf,
  NOTHING,
  type OrderWithGoods,
  quantityOf,
  selectionTotals,
  stateOfLines,
  stateOfOrder,
  withLines,
  withOrder,
  withoutOrders,
  withRenewed,
} from '../rules/selection'
import { summaryOf, totalOf } from '../rules/totals'
import type { OrderGoods, OrderLine, PickOrder, PickStage, Ticked } from '../types'

const ORDERS_AT_ONCE = 6

/** A goods item of an order, or one line of it. */
export type GoodsEntry = OrderWithGoods & { item: OrderGoods; line?: OrderLine }

export const canBeChosen = ({ status }: PickOrder) => status !== STORE_STATUS.revoked

/** What is ticked on one tab. An order's goods are asked for when they are first needed. */
export function useChoice(
  stage: PickStage,
  orders: Readonly<Ref<readonly PickOrder[]>>,
  maxLimit: Ref<number>,
) {
  const selection = shallowRef(NOTHING)
  const chosen = computed(() => chosenOrders(selection.value, orders.value))
  const goodsByOrder = shallowReactive(new Map<string, OrderGoods[]>())
  /** What lines stand at that have lost their tick, until their goods are read anew. */
  const leftAt = shallowReactive(new Map<OrderLine, number>())
  /** Tapped, but their goods have not come yet. */
  const awaited = shallowReactive(new Set<string>())
  /** Counts the times that the ticks were cleared: goods that arrive after that tick nothing. */
  let clearings = 0

  async function withGoods(order: PickOrder): Promise<OrderWithGoods> {
    const goods = goodsByOrder.get(order.key) ?? (await getOrderGoods(order))
    goodsByOrder.set(order.key, goods)
    return { order, goods }
  }

  function hasRoomFor(lines: number): boolean {
    const fits = lines === 0 || lineCount(selection.value) + lines <= maxLimit.value
    if (!fits) toastShow(`一次拣货最多选择${maxLimit.value}种商品，请重新选择！`)
    return fits
  }

  async function tickOrders(
    wanted: readonly PickOrder[],
    { isLimited = stage === 'pending' } = {},
  ) {
    const round = clearings
    for (const some of chunkArray(wanted.filter(canBeChosen), ORDERS_AT_ONCE)) {
      const loaded = await Promise.all(some.map(withGoods))
      if (round !== clearings) return
      for (const whole of loaded) {
        if (isLimited && !hasRoomFor(totalOf(whole.goods, ({ goodsNum }) => goodsNum))) continue
        selection.value = withOrder(selection.value, stage, whole)
      }
    }
  }

  const quantityAt = (order: PickOrder, line: OrderLine) =>
    quantityOf(selection.value, order, line) ?? leftAt.get(line) ?? 0

  function untick(whole: OrderWithGoods, lines = linesOf(whole.goods), left?: number) {
    for (const line of lines) leftAt.set(line, left ?? fullQuantity(stage, line))
    const changes = lines.map((line): LineChange => [line, undefined])
    selection.value = withLines(selection.value, whole, changes)
  }

  const isWhole = (order: PickOrder) => stateOfOrder(selection.value, order) === true

  async function toggleOrder(order: PickOrder) {
    const ticked = selection.value.get(order.key)
    if (ticked && isWhole(order)) {
      untick(ticked)
    } else if (!awaited.has(order.key)) {
      awaited.add(order.key)
      await tickOrders([order]).finally(() => awaited.delete(order.key))
    }
  }

  const isNewTick = (order: PickOrder, [line, quantity]: LineChange) =>
    quantity !== undefined && quantityOf(selection.value, order, line) === undefined

  function change(whole: OrderWithGoods, changes: LineChange[], added?: number) {
    const newTicks = changes.filter((one) => isNewTick(whole.order, one)).length
    if (!hasRoomFor(added ?? newTicks)) return
    for (const [line] of changes) leftAt.delete(line)
    selection.value = withLines(selection.value, whole, changes)
  }

  /** Without its tick a single line keeps its quantity. A whole goods item stands at all that waits. */
  function toggleGoods(entry: GoodsEntry) {
    const { order, item, line } = entry
    const lines = line ? [line] : item.skuList
    if (stateOfLines(selection.value, order, lines) === true) {
      return untick(entry, lines, line && quantityAt(order, line))
    }
    const whole = lines.map((one): LineChange => [one, one.pendingUnitQuantity])
    return change(entry, whole, line ? 1 : item.goodsNum)
  }

  function clear() {
    clearings++
    for (const ticked of selection.value.values()) untick(ticked)
  }

  /** An order that is refused, such as a deleted draft, has nothing left to tick. */
  const withGoodsLeft = (order: PickOrder) =>
    withGoods(order).catch((error: unknown): OrderWithGoods => {
      if (isRefused(error)) return { order, goods: [] }
      throw error
    })

  async function readTicked(wanted: readonly PickOrder[], retick: typeof withOrder) {
    const isTicked = ({ key }: PickOrder) => selection.value.has(key)
    for (const some of chunkArray(wanted.filter(isTicked), ORDERS_AT_ONCE)) {
      for (const whole of await Promise.all(some.map(withGoodsLeft))) {
        if (isTicked(whole.order)) selection.value = retick(selection.value, stage, whole)
      }
    }
  }

  function forget(gone: readonly PickOrder[]) {
    goodsByOrder.clear()
    leftAt.clear()
    const revoked = orders.value.filter((order) => !canBeChosen(order))
    selection.value = withoutOrders(selection.value, [...gone, ...revoked])
  }

  /** After a search, a sort or a visit elsewhere, the user's lines and quantities still stand. */
  async function renew(gone: readonly PickOrder[] = []) {
    forget(gone)
    await readTicked(orders.value, withRenewed)
  }

  /**
   * After a pull to refresh the listed orders come back whole. The others are read too: one that a
   * colleague has finished would keep a tick that nobody can see, and have every task refused.
   */
  async function startOver() {
    forget([])
    const listed = new Set(orders.value.map(({ key }) => key))
    const unlisted = chosen.value.map(({ order }) => order).filter(({ key }) => !listed.has(key))
    await Promise.all([readTicked(orders.value, withOrder), readTicked(unlisted, withRenewed)])
  }

  /** Partly ticked also when all that is ticked lies outside the list. */
  const stateOfAll = (listed = orders.value): Ticked =>
    summaryOf(listed.filter(canBeChosen).map((order) => stateOfOrder(selection.value, order))) ||
    (selection.value.size > 0 && 'part')

  return {
    selection,
    goodsByOrder,
    awaited: awaited as ReadonlySet<string>,
    chosen,
    totals: computed(() => selectionTotals(selection.value)),
    tickListed: (options?: { isLimited: boolean }) =>
      tickOrders(
        orders.value.filter((order) => !isWhole(order)),
        options,
      ),
    withGoods,
    quantityAt,
    toggleOrder,
    change,
    toggleGoods,
    clear,
    renew,
    startOver,
    stateOfAll,
  }
}
