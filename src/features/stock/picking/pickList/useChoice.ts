import { computed, type Ref, shallowReactive, shallowRef } from 'vue'
import { chunkArray } from '@/foundation/core/collections/collections'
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
  const goodsByOrder = shallowReactive(new Map<string, OrderGoods[]>())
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
    if (isWhole(order)) selection.value = withoutOrders(selection.value, [order])
    else await tickOrders([order])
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

  /** After the list was loaded anew: its ticked orders come back whole, as they now stand. */
  async function renew(gone: readonly PickOrder[]) {
    goodsByOrder.clear()
    const revoked = orders.value.filter((order) => !canBeChosen(order))
    selection.value = withoutOrders(selection.value, [...gone, ...revoked])
    const ticked = orders.value.filter(({ key }) => selection.value.has(key))
    await tickOrders(ticked, { isLimited: false })
  }

  /** Partly ticked also when all that is ticked lies outside the list. */
  const stateOfAll = (listed = orders.value): Ticked =>
    summaryOf(listed.filter(canBeChosen).map((order) => stateOfOrder(selection.value, order))) ||
    (selection.value.size > 0 && 'part')

  return {
    selection,
    goodsByOrder,
    chosen: computed(() => chosenOrders(selection.value, orders.value)),
    totals: computed(() => selectionTotals(selection.value)),
    tickListed: (options?: { isLimited: boolean }) =>
      tickOrders(
        orders.value.filter((order) => !isWhole(order)),
        options,
      ),
    ...{ withGoods, toggleOrder, change, toggleLines, clear, renew, stateOfAll },
  }
}
