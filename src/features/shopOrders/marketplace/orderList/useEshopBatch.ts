/*
 * Carries out the actions on several ticked orders: conversion, shipping, deletion and printing.
 * Each first turns away an empty selection; conversion, shipping and deletion then leave out
 * orders already dealt with. Conversion and shipping go through workThrough, which differs between
 * them only by a BatchTask, while deletion sends all ids in one request. Printing goes by way of
 * the waybill window, which is handed the function that starts it.
 */
import type { Ref } from 'vue'
import { goBluetoothPrintList } from '@/domain/printing/BluetoothPrintService'
import { OrderType } from '@/foundation/core/constants/orderType'
import { accepted, type Envelope, type SaveTicket } from '@/foundation/core/http'
import {
  defineWindow,
  showAlert,
  showConfirm,
  ticketOf,
  toastShow,
  useSave,
  withSpinner,
} from '@/foundation/platform'
import { runInTurn } from '@/foundation/services/progress/runInTurn'
import { deleteEshopOrders, sendEshopOrder, transToWholesaleOrder } from '../api'
import { conversionRefusal, sheetOf, shippingRefusal } from '../rules/orders'
import type { StoredEshopOrder } from '../types'

const openWaybillWindow = defineWindow(() => import('./WaybillWindow.vue'))

interface BatchTask {
  /** What is being done, such as "正在发货". */
  text: string
  act: (id: number, ticket: SaveTicket) => Promise<Envelope>
  /** What is made of an order, for the name of its ticket. */
  made: 'sale' | 'shipment'
  /**
   * Shown after each order that succeeds, whereas `end` is shown once, after the whole run.
   */
  success: string
  end: string
  /** The question after a refusal, when others wait. */
  question: (refusal: string) => string
  refusal: (orderSn: string) => (reason: string) => string
}

const CONVERSION: BatchTask = {
  text: '正在转销售单',
  act: transToWholesaleOrder,
  made: 'sale',
  success: '转销售单成功',
  end: '已完成!',
  refusal: conversionRefusal,
  question: (refusal) => `${refusal}\n是否继续处理其他订单?`,
}

const SHIPPING: BatchTask = {
  text: '正在发货',
  act: sendEshopOrder,
  made: 'shipment',
  success: '转发货单成功',
  end: '完成!',
  refusal: shippingRefusal,
  question: (refusal) => `${refusal}，是否继续处理其他订单?`,
}

/** What is done with the ticked orders, which come in the order of the list. */
export function useEshopBatch(ticked: Readonly<Ref<readonly StoredEshopOrder[]>>) {
  const { run } = useSave()

  /** One order at a time. A refusal asks whether the others go on. */
  const workThrough = (items: StoredEshopOrder[], task: BatchTask) =>
    run(async () => {
      // One `run` spans the whole series, questions included, so the batch counts as a single
      // save.
      const isDone = await runInTurn({
        text: task.text,
        items,
        async work({ id }) {
          // The ticket is named by action and order: converting and shipping order 7 give
          // "eshopOrder sale 7" and "eshopOrder shipment 7". The list's single shipment builds the
          // same shipment name, so the wording must stay equal in both places.
          accepted(await task.act(id, ticketOf(`eshopOrder ${task.made} ${id}`)))
          toastShow(task.success, { duration: 'short' })
        },
        // With orders left, the user's answer decides whether to go on. After the last one there
        // is nothing to ask, so the refusal is merely shown and false is returned, which keeps the
        // closing toast for runs that are done.
        async goesOn({ message }, { orderSn }, left) {
          const refusal = task.refusal(orderSn)(message)
          if (left > 0) return showConfirm(task.question(refusal))
          await showAlert(refusal)
          return false
        },
      })
      if (isDone) toastShow(task.end)
    })

  function transOrders() {
    if (ticked.value.length === 0) return toastShow('请选择要转销售单的订单!')
    // Orders already converted are skipped silently; the message below appears only if none
    // remain.
    const open = ticked.value.filter((order) => !order.isTransToWholesaleOrder)
    if (open.length === 0) return toastShow('您选择的订单已全部转销售单了，请重新选择订单!')
    return workThrough(open, CONVERSION)
  }

  function sendOrders() {
    if (ticked.value.length === 0) return toastShow('请选择要发货的订单!')
    const waiting = ticked.value.filter((order) => !order.isSend)
    if (waiting.length === 0) return toastShow('您选择的订单已全部已发货，请重新选择订单!')
    return workThrough(waiting, SHIPPING)
  }

  async function deleteOrders() {
    const count = ticked.value.length
    if (count === 0) return toastShow('请选择要删除的订单!')
    // An empty array adds nothing to the result, so this filters and maps at once: of 7, 8 and 9
    // with 8 converted, ids is [7, 9], and the question speaks of 3 ticked, 1 kept and 2 to
    // delete.
    const ids = ticked.value.flatMap(({ id, isTransToWholesaleOrder }) =>
      isTransToWholesaleOrder ? [] : id,
    )
    if (ids.length === 0) {
      return toastShow('您选择的订单已全部转销售单了无法删除，请重新选择订单!')
    }
    const kept = `共选中 ${count}张订单，其中有${count - ids.length}张订单已转销售单，无法删除。`
    const question = `${kept}\n是否继续删除其它 ${ids.length}张订单?`
    // Asked before `run`, so no save is under way while the user decides.
    if (!(await showConfirm(question, { danger: true }))) return
    await run(async () => {
      await withSpinner(deleteEshopOrders(ids))
      toastShow('删除订单成功!')
    })
  }

  // Takes all ticked orders, whether shipped or not. `sn` and `receivers` come from the same array
  // and so match by position, but a receiver's own orderSn holds the order's id.
  function printSheets() {
    if (ticked.value.length === 0) return toastShow('请选择要打印快递单的订单!')
    return goBluetoothPrintList({
      orderType: OrderType.ehsopLogisticsOrder,
      sn: ticked.value.map(({ orderSn }) => orderSn),
      receivers: ticked.value.map(sheetOf),
    })
  }

  // The ref itself is passed, not its value, so the window can follow later changes of the ticks.
  // printSheets likewise reads them when it is called.
  const openWaybills = () => openWaybillWindow({ orders: ticked, print: printSheets })

  return { transOrders, sendOrders, deleteOrders, openWaybills }
}
