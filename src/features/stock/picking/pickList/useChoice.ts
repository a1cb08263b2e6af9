import { computed, type Ref, shallowReactive, shallowRef } from 'vue'
import { chunkArray } from '@/foundation/core/collections/collections'
import { isRefused } from '@/foundation/core/http'
import { toastShow } from '@/foundation/platform'
import { STORE_STATUS } from '../../storeDocuments/types'
import { getOrderGoods } from '../api'
import {
  chosenOrders,
  type LineChange,
  lineCount,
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

  const isWhole = (order: PickOrder) => stateOfOrder(selection.value, order) === true

  async function toggleOrder(order: PickOrder) {
    if (isWhole(order)) {
      selection.value = withoutOrders(selection.value, [order])
    } else if (!awaited.has(order.key)) {
      awaited.add(order.key)
      await tickOrders([order]).finally(() => awaited.delete(order.key))
    }
  }

  const isNewTick = (order: PickOrder, [line, quantity]: LineChange) =>
    quantity !== undefined && quantityOf(selection.value, order, line) === undefined

  function change(whole: OrderWithGoods, changes: LineChange[], added?: number) {
    const newTicks = changes.filter((one) => isNewTick(whole.order, one)).length
    if (hasRoomFor(added ?? newTicks)) selection.value = withLines(selection.value, whole, changes)
  }

  /** `count` is what the lines weigh against the limit. */
  function toggleLines(whole: OrderWithGoods, lines: readonly OrderLine[], count: number) {
    const ticks = stateOfLines(selection.value, whole.order, lines) !== true
    const quantity = (line: OrderLine) => (ticks ? line.pendingUnitQuantity : undefined)
    change(
      whole,
      lines.map((line) => [line, quantity(line)]),
      ticks ? count : 0,
    )
  }

  function clear() {
    clearings++
    selection.value = NOTHING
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
    toggleOrder,
    change,
    toggleLines,
    clear,
    renew,
    startOver,
    stateOfAll,
  }
}
