/*
 * Turns a job into express sheets, hands them to a Bluetooth printer in one call and records which
 * orders had theirs. The first sheet alone and the full print come from the same builder, so both
 * carry the same text and number of copies. A print opens the printer, then loads the data, and
 * counts the orders once the plugin has taken the sheets. Request and plugin failures end as the
 * outcome "failed".
 */
import { isRequestFailure } from '@/foundation/core/http'
import { DATE, dateFormat } from '@/foundation/core/time/dates'
import { toastShow } from '@/foundation/platform'
import { PluginError, pluginProxy } from '@/foundation/plugins'
import { sheetElements } from '@/foundation/plugins/printData'
import { getTemplate } from '../api'
import { openPrinter, type PrintOutcome, updatePrintTime } from '../devices/connection'
import { type Attempt, untilHandedOver } from '../devices/underWay'
import { printKindOf } from '../kinds'
import { printTimes, rememberBluetooth } from '../settings/deviceSettings'
import type { PrintData } from '../source/printData'
import type { ChosenPrinter, PrintJob } from '../types'
import { eOrderPrintCount, setExpressPrintCounts } from './parcelApi'
import { getLogisticsPrintData, sheetSettingsOf } from './sheetGrid'

/** One sheet for each receiver, with the numbers of the orders that have one. */
async function logisticsOrderPrintData(job: PrintJob) {
  const { orderType } = job
  // Settings and receivers that the job brings itself take precedence over the template and the
  // loader of its kind. With neither source of receivers the list is empty.
  const [settings, receivers = []] = await Promise.all([
    job.sheetSettings?.() ?? getTemplate(orderType, { isCached: true }).then(sheetSettingsOf),
    job.receivers ?? printKindOf(orderType)?.loadReceivers?.(job),
  ])
  printTimes.set(orderType, settings.printTimes)
  const date = dateFormat(Date.now(), DATE)
  // A receiver without a number still gets a sheet but is not counted: three receivers, one of
  // them without, give three sheets and two numbers.
  return {
    sheets: receivers.map((to) => ({ content: getLogisticsPrintData(settings, to, date) })),
    orderSns: receivers.flatMap(({ orderSn }) => orderSn || []),
    copies: settings.printTimes,
  }
}

export async function getFirstSheet(job: PrintJob): Promise<PrintData | undefined> {
  const { sheets, copies } = await logisticsOrderPrintData(job)
  return sheets[0] && { elements: sheetElements(sheets[0]), paper: 'ep-basic', copies }
}

/** Records that these orders of a job have had their sheet. */
export async function countSheets({ orderType, isOfExpressOrders }: PrintJob, orderSns: string[]) {
  if (orderSns.length === 0) return
  // A kind with a count of its own replaces both counts below.
  const ownCount = printKindOf(orderType)?.countSheets
  if (ownCount) return ownCount(orderSns)
  void setExpressPrintCounts(orderSns)
  if (isOfExpressOrders) await eOrderPrintCount(orderSns)
}

async function send(
  job: PrintJob,
  printer: ChosenPrinter,
  attempt: Attempt,
): Promise<PrintOutcome> {
  const plugin = pluginProxy.sheetPrinter
  const opened = plugin && (await openPrinter({ id: printer.id }, attempt))
  if (!opened) return 'unreachable'
  const { sheets, orderSns, copies } = await logisticsOrderPrintData(job)
  if (sheets.length === 0) {
    toastShow('无打印数据')
    return 'failed'
  }
  // Stored before the send, so the printer is remembered even when the sheets then fail.
  rememberBluetooth(job.orderType, printer)
  const message = await opened.send(
    () => plugin.printExpressArray(sheets, String(copies), false),
    true,
  )
  if (message) toastShow(message)
  // Not reached when the send throws, so a failed print leaves the counts alone.
  void countSheets(job, orderSns)
  updatePrintTime(printer)
  return 'printed'
}

/** All sheets of a job go to the printer at once. */
export function connectBluetoothForExpress(
  job: PrintJob,
  printer: ChosenPrinter,
  attempt: Attempt,
): Promise<PrintOutcome> {
  const work = untilHandedOver(attempt, send(job, printer, attempt))
  return work.catch((error: unknown): PrintOutcome => {
    if (isRequestFailure(error)) toastShow('服务器开了个小差！')
    else if (!(error instanceof PluginError)) throw error
    else if (error.message) toastShow(error.message)
    return 'failed'
  })
}
