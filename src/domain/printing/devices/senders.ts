/*
 * Builds the functions that print one order, one for each channel and way of producing the data. A
 * document is either laid out by the app as elements, fetched from the server as printer commands,
 * or left to the cloud to print. The senders share `catchingFailures`, which turns expected errors
 * into an `Outcome`, so a batch can go on to its next order. `repeated` wraps a finished sender
 * when the job itself asks for several copies.
 */
import { OrderType } from '@/foundation/core/constants/orderType'
import { device } from '@/foundation/core/device'
import { type Envelope, isRequestFailure, StatusCode } from '@/foundation/core/http'
import type { Sent } from '@/foundation/core/http/sent'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { type BluetoothPrinter, PluginError } from '@/foundation/plugins'
import type { PrintElement, PrintInstructions } from '@/foundation/plugins/printData'
import { getPrintInstruct } from '../api'
import { sendToPrinter } from '../cloudApi'
import { isExpressSheet } from '../kinds'
import { countSheets } from '../parcels/expressSheets'
import { eOrderPrintCount, sendOrderOnlineToPrinter } from '../parcels/parcelApi'
import { getPrintTime } from '../route/pacing'
import type { Outcome } from '../route/runBatch'
import { printBorder, printTimes } from '../settings/deviceSettings'
import { describeDocument, getPrintData, type PrintData } from '../source/printData'
import type { CloudPrinter, PrintJob } from '../types'
import type { Connection } from './connection'
import type { Attempt } from './underWay'

/** Brings one order of a job onto paper, with `isLast` the last one. It says nothing to the user. */
export type Send = (orderSn: string, isLast?: boolean) => Promise<Outcome>

const NO_DATA: Outcome = { result: 'failed', message: '无打印数据' }
const DATA_FAILED: Outcome = { result: 'failed', message: '获取打印数据异常！' }
const CLOUD_FAILED = '打印失败,请检查后重试！'
const CLOUD_PAUSE = 3000

/** After a sign-out the error passes, and so ends a batch. */
export function catchingFailures(send: Send, failedRequest = DATA_FAILED): Send {
  return (orderSn, isLast) =>
    send(orderSn, isLast).catch((error: unknown): Outcome => {
      // A failed request gets the caller's outcome, since its wording and pause depend on the
      // channel. A plugin error keeps its own message, and anything else is thrown on.
      if (isRequestFailure(error)) return failedRequest
      if (error instanceof PluginError) return { result: 'failed', message: error.message }
      throw error
    })
}

/** A receipt that the app lays out goes to the printer once, with the number of copies. */
function laidOutByApp(
  getData: (orderSn: string) => Promise<PrintData | undefined>,
  send: Attempt['ask'],
  print: BluetoothPrinter['print'],
  brand = '',
): Send {
  // The brand is recognised by its Latin name in any case, or by its Chinese name anywhere in the
  // text. Only the first element carries the mark, and it is copied so that the fetched data stays
  // unchanged.
  const isJolimark = brand.toUpperCase() === 'JOLIMARK' || brand.includes('映美')
  const mark = (element: PrintElement, index: number) =>
    isJolimark && index === 0 ? { ...element, printerBrand: 'JOLIMARK' } : element
  return catchingFailures(async (orderSn, isLast) => {
    const data = await getData(orderSn)
    // Missing data and a layout without elements are treated alike, and nothing is sent to the
    // printer.
    if (!data?.elements.length) return NO_DATA
    const elements = data.elements.map(mark)
    // The count goes to the plugin as text: three copies are one call with '3', not three calls.
    // What `send` resolves to becomes the message for the user.
    const message = await send(() => print(elements, String(data.copies)), isLast)
    return { result: 'printed', message }
  })
}

export function printByOrderData(job: PrintJob, { plugin, identity, send }: Connection): Send {
  return laidOutByApp(
    (orderSn) => getPrintData(orderSn, job),
    send,
    (data, times) => plugin.print(data, times),
    identity.brand,
  )
}

export function printOnInnerPrinter(
  job: PrintJob,
  plugin: BluetoothPrinter,
  { ask }: Attempt,
): Send {
  // This uses the attempt's `ask` directly, because there is no Bluetooth connection to restore.
  // No brand is passed, so no element is marked.
  return laidOutByApp(
    (orderSn) => getPrintData(orderSn, job),
    ask,
    (data, times) => plugin.innerPrint(data, times),
  )
}

/**
 * The server's own words are used only when it refused. A reply that reports success but holds no
 * commands counts as a document without data.
 */
export function lackOfCommands({ statusCode, content }: PrintInstructions): Outcome {
  return statusCode !== StatusCode.success && content
    ? { result: 'failed', message: content }
    : NO_DATA
}

/** Commands that the server builds go once for each copy. One refused copy fails the order. */
export function printByInstructData(
  job: PrintJob,
  { plugin, printer, identity, send }: Connection,
): Send {
  return catchingFailures(async (orderSn, isLast) => {
    const reply = await getPrintInstruct(await describeDocument(job, orderSn), identity)
    if (!reply.object?.cmdContent) return lackOfCommands(reply)
    const instructions = { ...reply, printerBrand: identity.brand }
    const times = printTimes.get(job.orderType) ?? '1'
    // A `printCopy` of 0 or none still prints one copy.
    const copies = reply.object.printCopy || 1
    let message: string | undefined
    // Each copy waits for the one before it. With three copies of a job's last order, only the
    // third is sent as the last. An error leaves the loop, so the later copies are not sent.
    for (let copy = 1; copy <= copies; copy++) {
      message = await send(
        () => plugin.printInstructions(instructions, times, printer.bleType),
        isLast && copy === copies,
      )
    }
    // The pause is handed back, not waited for here, so that the batch run can space its orders by
    // it.
    const wait = getPrintTime(reply, device.platform, ServerConfig.commonConfig.batchPrintConfig)
    return { result: 'printed', message, wait }
  })
}

async function cloudPrintOrderOnlineData(orderSn: string, printers: CloudPrinter[]) {
  const reply = await sendOrderOnlineToPrinter(OrderType.eorder, orderSn, printers)
  // The count is added only once the cloud has taken the waybill, and the print does not wait for
  // it.
  if (reply.statusCode === StatusCode.success) void eOrderPrintCount([orderSn])
  return reply
}

/** Sends by one request to the cloud, which says whether it has taken the job. */
export function cloudSender(request: (orderSn: string) => Promise<Sent<Envelope<unknown>>>): Send {
  return catchingFailures(
    async (orderSn) => {
      // An answer other than success is "refused", while a request that fails is only "failed".
      // `printBatch` tells the two apart: after a refusal it shows that message in place of the
      // totals.
      const reply = await request(orderSn)
      return reply.statusCode === StatusCode.success
        ? { result: 'printed', message: '打印成功,请等待打印机打印！', wait: CLOUD_PAUSE }
        : { result: 'refused', message: CLOUD_FAILED + (reply.content ?? '') }
    },
    { result: 'failed', message: CLOUD_FAILED, wait: CLOUD_PAUSE },
  )
}

/** Of the others a cloud printer puts out the whole document, as a Bluetooth printer does. */
const KINDS_OF_CHOSEN_LINES: number[] = [OrderType.pickGoodsOrder, OrderType.storeWoutOrder]

export function cloudPrintOrderData(job: PrintJob, printers: CloudPrinter[]): Send {
  return cloudSender(async (orderSn) => {
    // Waybills have a request of their own, so they leave before a document is described.
    if (job.orderType === OrderType.eorder) return cloudPrintOrderOnlineData(orderSn, printers)
    const document = await describeDocument(job, orderSn)
    if (!KINDS_OF_CHOSEN_LINES.includes(job.orderType)) delete document.orderDetailIds
    const reply = await sendToPrinter(document, printers, printBorder.get(job.orderType))
    const isTaken = reply.statusCode === StatusCode.success
    // Express sheets are counted by their own call, with each request that the cloud has taken.
    if (isTaken && isExpressSheet(job.orderType)) void countSheets(job, [orderSn])
    return reply
  })
}

/** Ends at the first copy that does not print. */
export function repeated(send: Send, copies = 1): Send {
  if (copies === 1) return send
  return async (orderSn, isLast) => {
    // The first copy is sent without `isLast` because another is to follow. With three copies of
    // the last order the flags are undefined, false and true. If the second fails, the third is
    // not sent and the second's outcome stands for the order.
    let outcome = await send(orderSn)
    for (let copy = 2; copy <= copies && outcome.result === 'printed'; copy++) {
      outcome = await send(orderSn, isLast && copy === copies)
    }
    return outcome
  }
}
