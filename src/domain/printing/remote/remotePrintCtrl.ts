/*
 * Runs the station that prints what colleagues request. While the screen is shown, a timer moves
 * requests from the inbox into the queue and lets the queue take one step; the queue starts
 * `printItem`, which reports the outcome back through `finish`. Reception and a chosen printer are
 * both needed to print, but reception alone is enough to collect. On hiding, unfinished items
 * return to the inbox, so they survive the screen.
 */
import { reactive, shallowRef } from 'vue'
import { getUserAccResource } from '@/foundation/core/appContext'
import { device } from '@/foundation/core/device'
import { remembered } from '@/foundation/core/remembered'
import {
  defineWindow,
  reportFailure,
  showAlert,
  showConfirm,
  toastShow,
  useScreen,
} from '@/foundation/platform'
import { pluginProxy, quietly } from '@/foundation/plugins'
import { addPrintCounts } from '../api'
import { printKindOf } from '../kinds'
import type { ChosenPrinter } from '../types'
import { handlePrint } from './handlePrint'
import { ownCompany, putBack, takeReceived } from './inbox'
import { createPrintQueue, type QueueItem } from './printQueue'
import { countPathOf } from './remoteRules'
import { useReception } from './useReception'

const openDevices = defineWindow(() => import('./StationPrinterWindow.vue'))

/**
 * In milliseconds. The queue moves one step per tick, so the next item starts on a later tick than
 * the one that saw the last item's end.
 */
const TICK = 1500

const stationId = remembered('remoteBluePrinterId', { for: 'device' })
const stationName = remembered('remoteBluePrinterName', { for: 'device' })
const stationMac = remembered('remoteBluePrinterMac', { for: 'device' })
const stationBleType = remembered('remoteBluePrinterBleType', { for: 'device' })

function stationPrinter(): ChosenPrinter | undefined {
  const id = stationId.value
  // The text 'null' counts as no printer, just like a missing id.
  if (!id || id === 'null') return undefined
  // Only '1' is restored. `rememberStationPrinter` writes '2' or 'undefined' for the rest, and
  // both read back as `undefined`.
  const bleType = stationBleType.value === '1' ? 1 : undefined
  return { id, name: stationName.value ?? '', mac: stationMac.value, bleType }
}

function rememberStationPrinter({ id, name, mac, bleType }: ChosenPrinter): void {
  stationId.value = id
  stationName.value = name
  stationMac.value = mac
  stationBleType.value = String(bleType)
}

function mayPrint({ orderType }: QueueItem): boolean {
  const right = printKindOf(Number(orderType))?.remotePrintRight
  // An order type without a remote print right of its own may be printed by anyone.
  return !right || getUserAccResource(right)
}

export function useRemotePrint() {
  const screen = useScreen()
  // Read once at the start, since the session may have ended by the time `onHide` puts items back.
  const company = ownCompany()
  const printer = shallowRef(stationPrinter())
  const items = reactive<QueueItem[]>([])
  const queue = createPrintQueue(items, {
    now: Date.now,
    mayPrint,
    // Printing is not awaited, so ticks go on and can time the item out.
    start: (item) => void printItem(item).catch(reportFailure),
  })

  async function printItem(item: QueueItem) {
    if (!printer.value) return
    // Emptying `items` on hide, or the queue's time limit, turns this false and so stops the
    // remaining copies.
    const isWanted = () => items.includes(item) && item.printState === 'inPrint'
    const { result, message } = await handlePrint(item, printer.value, isWanted)
    // A printer that fails without a word may still be at work: that item ends by its time.
    if (!isWanted() || (result !== 'printed' && !message)) return
    queue.finish(item, result === 'printed' ? 'havePrint' : 'errorPrint')
    if (message) toastShow(message)
    const countPath = result === 'printed' && countPathOf(item.orderSn)
    // Only a finished print is counted, and a failed count is ignored because the paper is already
    // out.
    if (countPath) await addPrintCounts(countPath, item.orderSn).catch(() => undefined)
  }

  async function openSelectEquipment() {
    const chosen = await openDevices({ rememberedId: printer.value?.id })
    if (!chosen) return
    rememberStationPrinter(chosen)
    printer.value = chosen
  }

  async function judgeConnectPrint() {
    // Reading the switch takes time, and the screen may be hidden by then. Requests then stay in
    // the inbox.
    if (!screen.isShown.value) return
    queue.take(takeReceived())
    if (printer.value) return
    const advice = device.isPhone
      ? '您未选择打印设备，请先选择打印设备！'
      : '您未选择打印设备，请先点击右上角‘设备’进行选择正确的打印设备！'
    await showAlert(advice, { button: '确认' })
    await openSelectEquipment()
  }

  const reception = useReception(judgeConnectPrint)
  const isPrinting = () => reception.isOn.value && !!printer.value

  function tick() {
    // Requests are collected even without a printer, so they are listed and wait for one to be
    // chosen.
    if (reception.isOn.value) queue.take(takeReceived())
    if (isPrinting()) queue.step()
  }

  let timer: ReturnType<typeof setInterval> | undefined
  screen.onEnter(() => {
    timer = setInterval(tick, TICK)
    return reception.read()
  })

  screen.onHide(() => {
    clearInterval(timer)
    // This has to come before `items` is emptied, or there would be nothing to put back. An item
    // in print goes back too, and starts afresh next time because the inbox reads back only the
    // request's own fields.
    putBack(queue.stack(), company)
    items.length = 0
    return quietly(pluginProxy.bluetoothPrinter?.close())
  })

  screen.beforeLeave(() => {
    const isBusy = isPrinting() && queue.stack().length > 0
    return (
      !isBusy || showConfirm('当前正在打印单据，确定退出吗？', { buttons: ['取消', '继续退出'] })
    )
  })

  return { items, printer, reception, openSelectEquipment }
}
