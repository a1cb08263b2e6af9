/*
 * Carries a job to one of three channels: a Bluetooth printer, the built-in printer or the cloud
 * printers. Each channel supplies a `connect` function that yields a sender, and `runJob` uses it
 * to print the orders and tell the user. On Bluetooth, waybills and express sheets take ways of
 * their own, and other jobs go through `printDocuments`. The attempt taken from the job is passed
 * along so that all steps of one print share it.
 */
import { OrderType } from '@/foundation/core/constants/orderType'
import { showAlert, toastShow } from '@/foundation/platform'
import { currentVisit } from '@/foundation/platform/visits'
import { pluginProxy } from '@/foundation/plugins'
import { isExpressSheet, isPackageLabel } from '../kinds'
import { connectBluetoothForExpress } from '../parcels/expressSheets'
import { printWaybills } from '../parcels/waybillRun'
import { isServerBuilt } from '../route/chooseRoute'
import { rememberBluetooth } from '../settings/deviceSettings'
import { getPrintModeConfigs } from '../settings/printConfigs'
import type { ChosenPrinter, CloudPrinter, PrintJob, PrintKindConfig } from '../types'
import { connectBluetooth, type Connection, type PrintOutcome, updatePrintTime } from './connection'
import { CLOUD_VOICE, PRINTER_VOICE, runJob } from './runJob'
import {
  cloudPrintOrderData,
  printByInstructData,
  printByOrderData,
  printOnInnerPrinter,
  repeated,
} from './senders'
import { type Attempt, attemptOf, keepConnected } from './underWay'

/**
 * The label code is loaded only when a job first needs it.
 */
const labelSenders = () => import('../labels/labelSenders')

/**
 * The order of the tests matters: labels that the job brings with it go first, whatever its order
 * type. Of the rest, statements, package labels and the types set so in `modes` get commands from
 * the server, and the others are laid out by the app.
 */
async function senderOf(job: PrintJob, connection: Connection, modes: PrintKindConfig[]) {
  const { orderType, goodsLabels, labelArray, qrCodeSetting } = job
  if (goodsLabels) return (await labelSenders()).printLabelsByInstruct(goodsLabels, connection)
  if (labelArray && qrCodeSetting) {
    return (await labelSenders()).printQrCodeLabels(labelArray, qrCodeSetting, connection)
  }
  const isByServer =
    !!job.clientRecordDTO || isPackageLabel(orderType) || isServerBuilt(modes, orderType)
  return (isByServer ? printByInstructData : printByOrderData)(job, connection)
}

async function printDocuments(
  job: PrintJob,
  printer: ChosenPrinter,
  attempt: Attempt,
): Promise<PrintOutcome> {
  const connect = async () => {
    // Print modes that cannot be fetched do not stop the print. With an empty list, the choice of
    // sender rests on the remaining tests.
    const [connection, modes] = await Promise.all([
      connectBluetooth(printer, attempt),
      getPrintModeConfigs().catch(() => []),
    ])
    // Returning nothing makes `runJob` answer "unreachable", and leaves the remembered printer as
    // it was.
    if (!connection) return undefined
    // A printer that opens is the order type's printer from then on.
    rememberBluetooth(job.orderType, printer)
    if (job.clientRecordDTO && connection.isUnidentified) {
      // The alert is not awaited, so the statement is sent while the message is still open.
      void showAlert('Mac地址获取失败(getExistPrinterByMac)')
    }
    return repeated(await senderOf(job, connection, modes), job.copies)
  }
  const outcome = await runJob(job, attempt, connect, PRINTER_VOICE)
  if (outcome === 'printed') updatePrintTime(printer)
  return outcome
}

/**
 * All three ways take the same arguments and answer with a `PrintOutcome`, so `printOnBluetooth`
 * can treat them alike.
 */
function wayOf({ orderType }: PrintJob) {
  if (isExpressSheet(orderType)) return connectBluetoothForExpress
  return orderType === OrderType.eorder ? printWaybills : printDocuments
}

/** "unreachable" is for the caller to tell: where the user has gone on meanwhile, she has been told. */
export async function printOnBluetooth(
  job: PrintJob,
  printer: ChosenPrinter,
): Promise<PrintOutcome> {
  const attempt = attemptOf(job)
  // The visit is noted before the first wait, so that a change of screen during the connection can
  // be noticed afterwards.
  const visit = currentVisit()
  const outcome = await keepConnected(attempt, () => wayOf(job)(job, printer, attempt))
  // `printNearby` opens the printer list on "unreachable". Once the user is on another screen the
  // answer becomes "failed", which keeps the list from opening over it.
  if (outcome !== 'unreachable' || currentVisit() === visit) return outcome
  toastShow('设备连接失败')
  return 'failed'
}

export async function connectInnerPrint(job: PrintJob): Promise<void> {
  const plugin = pluginProxy.bluetoothPrinter
  const attempt = attemptOf(job)
  if (!plugin) return
  // The built-in printer needs no opening, so the sender is ready before `runJob` asks for it.
  const send = printOnInnerPrinter(job, plugin, attempt)
  await runJob(job, attempt, async () => send, PRINTER_VOICE)
}

export async function printOnCloud(job: PrintJob, printers: CloudPrinter[]): Promise<PrintOutcome> {
  const connect = async () => {
    // The same sender serves all the chosen printers, since the whole list goes with each request.
    const send = job.goodsLabels
      ? (await labelSenders()).printLabelsOnCloud(job.goodsLabels, printers)
      : cloudPrintOrderData(job, printers)
    return repeated(send, job.copies)
  }
  return runJob(job, attemptOf(job), connect, CLOUD_VOICE)
}
