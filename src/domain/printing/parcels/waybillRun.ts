/*
 * Prints waybills, one or a run, by fetching each one's commands from the cloud and passing them
 * to the sheet plugin. A single waybill follows a `Way`, which decides whether the printer is
 * opened before or after the commands are fetched. A run opens the printer once and follows a
 * `RunPolicy` for its platform, which sets the request, the pause and what ends it. Both send
 * through `putOut`, which counts a waybill after the printer has taken it.
 */
import { OrderType } from '@/foundation/core/constants/orderType'
import { device } from '@/foundation/core/device'
import { isRequestFailure, StatusCode } from '@/foundation/core/http'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { sleep } from '@/foundation/core/time/clock'
import { showAlert, toastShow } from '@/foundation/platform'
import { type BleType, PluginError, pluginProxy } from '@/foundation/plugins'
import { withProgress } from '@/foundation/services'
import { getExistPrinterByMac } from '../api'
import {
  openPrinter,
  type OpenPrinter,
  type PrintOutcome,
  updatePrintTime,
} from '../devices/connection'
import { type Attempt, untilHandedOver } from '../devices/underWay'
import { type Outcome, runBatch } from '../route/runBatch'
import { rememberBluetooth } from '../settings/deviceSettings'
import type { ChosenPrinter, PrintJob } from '../types'
import {
  eOrderPrintCount,
  getAppLogisticOrderOnlinePrintData,
  getOrderOnlinePrinterCommand,
  type WaybillReply,
} from './parcelApi'
import type { WaybillPrinter } from './types'

// The cloud builds a waybill's commands. The app only carries them to the printer.

const PRINT_ERROR = { title: '打印错误', button: '确认' }

function alertNoCommands() {
  void showAlert('打印数据获取失败(getOrderOnlinePrinterCommand),请重试', { button: '确认' })
}

function alertRefusal({ statusCode, content, object }: WaybillReply) {
  // The cloud's own error needs both a code and a message. Failing that, the reply's content
  // counts only with a failure status, and otherwise the general text is shown.
  const reason =
    object?.errorCode && object.errorMsg
      ? `${object.errorMsg} ${object.errorCode}`
      : statusCode === StatusCode.failure && content
  void showAlert(reason || '打印失败，请重新选择单据进行打印', PRINT_ERROR)
}

/** A printer that cannot be looked up prints all the same. */
async function identify(address: string): Promise<WaybillPrinter[]> {
  const macAddress = address.toUpperCase()
  try {
    const known = await getExistPrinterByMac(macAddress)
    // An unknown printer is still described by its address, so the request names it.
    if (!known) return [{ macAddress }]
    const { brand, modelNumber, deviceNumber } = known
    return [{ brand, macAddress: known.macAddress, modelNumber, deviceNumber }]
  } catch (error) {
    if (!isRequestFailure(error)) throw error
    // Not awaited, so the print goes on behind the alert, with one empty entry in place of the
    // printer.
    void showAlert('MAC地址获取失败(getExistPrinterByMac),请重试', { button: '确认' })
    return [{}]
  }
}

interface PutOutOptions {
  awaitsSending?: boolean
  bleType?: BleType
  isLast: boolean
}

/** Only a waybill that the printer has taken is counted. */
async function putOut(
  orderSn: string,
  CPCL: string,
  { send }: OpenPrinter,
  { awaitsSending = false, bleType, isLast }: PutOutOptions,
) {
  const plugin = pluginProxy.sheetPrinter
  // Carries no message, so the caller's handling of printer failures chooses what to show.
  if (!plugin) throw new PluginError()
  const message = await send(
    () => plugin.printExpressArray([{ CPCL }], '1', awaitsSending, bleType),
    isLast,
  )
  // A send that throws skips this. It needs no waiting, as a lost count is swallowed in the
  // request itself.
  void eOrderPrintCount([orderSn])
  return message
}

function notePrinter(printer: ChosenPrinter) {
  rememberBluetooth(OrderType.eorder, printer)
  updatePrintTime(printer)
}

/** How a single waybill meets its printer. */
interface Way {
  /** Nothing when the printer had to be opened for it, and would not. */
  getCommands(
    orderSn: string,
    open: () => Promise<OpenPrinter | undefined>,
  ): Promise<WaybillReply | undefined>
  /**
   * Whether the printer's type goes along, both on opening it and on sending.
   */
  namesBleType: boolean
  tellPrinterFailure(message: string): unknown
}

/** It connects first, since an iPhone learns a printer's address only then. */
const FOR_THIS_PRINTER: Way = {
  async getCommands(orderSn, open) {
    const opened = await open()
    return opened && getOrderOnlinePrinterCommand(orderSn, await identify(opened.macAddress))
  },
  namesBleType: true,
  tellPrinterFailure: (message) => showAlert(message || '打印失败', PRINT_ERROR),
}

const FOR_ANY_PRINTER: Way = {
  getCommands: (orderSn) => getOrderOnlinePrinterCommand(orderSn),
  namesBleType: false,
  // Stays silent when the failure has no message, where the other way falls back on a general
  // text.
  tellPrinterFailure: (message) => message && toastShow(message),
}

async function printOne(
  orderSn: string,
  printer: ChosenPrinter,
  way: Way,
  attempt: Attempt,
): Promise<PrintOutcome> {
  const bleType = way.namesBleType ? printer.bleType : undefined
  let opening: Promise<OpenPrinter | undefined> | undefined
  // Keeps the first promise, so a way that has already opened the printer and the call below share
  // one connection instead of opening it twice.
  const open = () => (opening ??= openPrinter({ ...printer, bleType }, attempt))
  try {
    const reply = await way.getCommands(orderSn, open)
    // Comes from a way that had to open the printer first and could not.
    if (!reply) return 'unreachable'
    const commands = reply.object?.cmdContent
    if (!commands) {
      alertRefusal(reply)
      return 'failed'
    }
    // For any printer this is the first opening, so a refusal above never touches the printer.
    const opened = await open()
    if (!opened) return 'unreachable'
    const message = await putOut(orderSn, commands, opened, { bleType, isLast: true })
    if (message) toastShow(message)
    // After the send, so that a printer that fails is not remembered.
    notePrinter(printer)
    return 'printed'
  } catch (error) {
    if (isRequestFailure(error)) alertNoCommands()
    else if (error instanceof PluginError) void way.tellPrinterFailure(error.message)
    else throw error
    return 'failed'
  }
}

/** What the run over several waybills does differently from one platform to another. */
interface RunPolicy {
  getCommands(orderSn: string): Promise<WaybillReply>
  /** The printer answers only once it has all the data. */
  awaitsSending: boolean
  /** Milliseconds after a printed waybill. */
  pause: number
  endsOnPrinterFailure: boolean
  tellRequestFailure(): unknown
  afterEach?(): void
  afterAll?(): void
}

function iosPolicy(printer: ChosenPrinter): RunPolicy {
  // Remembered before the first waybill, so even a run in which nothing prints keeps this printer.
  rememberBluetooth(OrderType.eorder, printer)
  // The configured pause is in seconds: 3 gives 3000 ms, while 0 or no value gives 2000 ms.
  return {
    getCommands: getAppLogisticOrderOnlinePrintData,
    awaitsSending: true,
    pause: (ServerConfig.commonConfig.eOrderPrintTime || 2) * 1000,
    endsOnPrinterFailure: false,
    tellRequestFailure: () =>
      showAlert('打印过程中出现未知错误,请稍后重试···', { title: PRINT_ERROR.title }),
    afterAll: () => updatePrintTime(printer),
  }
}

/**
 * The printer is identified once, and its description serves every request of the run.
 */
function usualPolicy(printer: ChosenPrinter, printers: WaybillPrinter[]): RunPolicy {
  return {
    getCommands: (orderSn) => getOrderOnlinePrinterCommand(orderSn, printers),
    awaitsSending: false,
    pause: 5000,
    endsOnPrinterFailure: true,
    tellRequestFailure: alertNoCommands,
    afterEach: () => notePrinter(printer),
  }
}

/** What ends the run has been told by the time it answers. */
async function step(
  orderSn: string,
  opened: OpenPrinter,
  policy: RunPolicy,
  isLast: boolean,
): Promise<Outcome> {
  try {
    const commands = (await policy.getCommands(orderSn)).object?.cmdContent
    // Counts as failed without a pause, and the run goes on with the next waybill.
    if (!commands) return { result: 'failed' }
    await putOut(orderSn, commands, opened, { awaitsSending: policy.awaitsSending, isLast })
    policy.afterEach?.()
    return { result: 'printed', wait: policy.pause }
  } catch (error) {
    // A lost request ends the run under either policy. A printer failure ends it only where the
    // policy says so and otherwise counts as one failed waybill.
    if (isRequestFailure(error)) void policy.tellRequestFailure()
    else if (!(error instanceof PluginError)) throw error
    else if (policy.endsOnPrinterFailure) void FOR_THIS_PRINTER.tellPrinterFailure(error.message)
    else return { result: 'failed' }
    return { result: 'refused' }
  }
}

const progressText = (place: number) => `正在发送第${place}条数据,请等待打印机进行打印····`

async function printRun(
  orderSns: string[],
  printer: ChosenPrinter,
  attempt: Attempt,
): Promise<PrintOutcome> {
  const run = async (report: (fraction: number, text: string) => void) => {
    const opened = await openPrinter({ ...printer, bleType: undefined }, attempt)
    if (!opened) return undefined
    const policy =
      device.platform === 'ios'
        ? iosPolicy(printer)
        : usualPolicy(printer, await identify(opened.macAddress))
    // Waybills go out over the one connection opened above, and `isLast` travels through `step` to
    // its send.
    const counts = await runBatch({
      orderSns,
      send: (orderSn, isLast) => step(orderSn, opened, policy, isLast),
      sleep,
      // Places count from 1, so the third of four reports (3 - 1) / 4 = 0.5: what lies behind it,
      // not the waybill in hand.
      onProgress: (place) => report((place - 1) / orderSns.length, progressText(place)),
    })
    // A run that ended early skips the closing step.
    if (!counts.refusal) policy.afterAll?.()
    return counts
  }
  // The printer may never answer.
  const summary = await withProgress(progressText(1), run, { closable: true })
  if (!summary) return 'unreachable'
  const { successNumber, failNumber, refusal } = summary
  // The reason has been shown by the step that ended the run, so no summary follows.
  if (refusal) return 'failed'
  void showAlert(`所有数据发送完成,成功${successNumber}条,失败${failNumber}条`, {
    title: '发送完成',
  })
  // One printed waybill is enough for the run to count as printed.
  return successNumber > 0 ? 'printed' : 'failed'
}

export function printWaybills(
  { sn, isForAnyPrinter }: PrintJob,
  printer: ChosenPrinter,
  attempt: Attempt,
): Promise<PrintOutcome> {
  // An array is a run even with a single number in it, and `isForAnyPrinter` has no effect there.
  if (Array.isArray(sn)) return printRun(sn, printer, attempt)
  const way = isForAnyPrinter ? FOR_ANY_PRINTER : FOR_THIS_PRINTER
  return untilHandedOver(attempt, printOne(sn, printer, way, attempt))
}
