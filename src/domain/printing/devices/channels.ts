import { OrderType } from '@/foundation/core/constants/orderType'
import { showAlert, withSpinner } from '@/foundation/platform'
import { pluginProxy } from '@/foundation/plugins'
import { isExpressSheet, isPackageLabel } from '../kinds'
import { connectBluetoothForExpress } from '../parcels/expressSheets'
import { printWaybills } from '../parcels/waybillRun'
import { isServerBuilt } from '../route/chooseRoute'
import { OrderPrintType, rememberBluetooth, rememberChannel } from '../settings/deviceSettings'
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

const labelSenders = () => import('../labels/labelSenders')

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

/** A printer that opens is the order type's printer from then on. */
export async function printOnBluetooth(
  job: PrintJob,
  printer: ChosenPrinter,
): Promise<PrintOutcome> {
  if (isExpressSheet(job.orderType)) return connectBluetoothForExpress(job, printer)
  if (job.orderType === OrderType.eorder) return printWaybills(job, printer)

  const [connection, modes] = await withSpinner(
    Promise.all([connectBluetooth(printer), getPrintModeConfigs().catch(() => [])]),
  )
  if (!connection) return 'unreachable'
  rememberBluetooth(job.orderType, printer)

  if (job.clientRecordDTO && connection.isUnidentified) {
    void showAlert('Mac地址获取失败(getExistPrinterByMac)')
  }

  const send = repeated(await senderOf(job, connection, modes), job.copies)
  if (!(await runJob(job, send, PRINTER_VOICE))) return 'failed'
  updatePrintTime(printer)
  return 'printed'
}

export async function connectInnerPrint(job: PrintJob): Promise<boolean> {
  const plugin = pluginProxy.bluetoothPrinter
  return !!plugin && runJob(job, printOnInnerPrinter(job, plugin), PRINTER_VOICE)
}

export async function printOnCloud(job: PrintJob, printers: CloudPrinter[]): Promise<boolean> {
  rememberChannel(job.orderType, OrderPrintType.cloudPrint)
  const send = job.goodsLabels
    ? (await labelSenders()).printLabelsOnCloud(job.goodsLabels, printers)
    : cloudPrintOrderData(job, printers)
  return runJob(job, repeated(send, job.copies), CLOUD_VOICE)
}
