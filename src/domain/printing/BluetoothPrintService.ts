import { OrderType } from '@/foundation/core/constants/orderType'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { go, toastShow, withSpinner } from '@/foundation/platform'
import { isPosDevice } from '@/foundation/plugins/deviceFacts'
import { getCloutPrintList } from './cloudApi'
import { printOnBluetooth, connectInnerPrint, printOnCloud } from './devices/channels'
import { oncePerJob } from './devices/underWay'
import { isExpressSheet, isPackageLabel } from './kinds'
import { packageLabelType } from './labels/packageLabelType'
import { chooseRoute } from './route/chooseRoute'
import {
  isAutoPrint,
  isBlePrinted,
  isCloudPrint,
  OrderPrintType,
  rememberedPrinter,
} from './settings/deviceSettings'
import type { ClientRecordDTO, PrintJob } from './types'

// Each operation tells the user of its outcome itself, and settles as soon as she can go on, although
// the printer may not have answered. The caller checks the right to print.

export { getOrderPrintCounts } from './api'
export { printPreview } from './preview/printPreview'
export type { PrintJob }
export { isAutoPrint, isBlePrinted, isCloudPrint }

/** Opens the printer list, where the user chooses a printer for the job. */
export async function goBluetoothPrintList(job: PrintJob): Promise<void> {
  await go('eventmenu.bluetoothPrintList', { job })
}

/** A statement has no number, and its printer is chosen each time. */
export function printDebtDetail(clientRecordDTO: ClientRecordDTO): Promise<void> {
  return goBluetoothPrintList({
    orderType: OrderType.clientDebtBilling,
    sn: '0000',
    clientRecordDTO,
  })
}

/** With `printRun`, a package label's settings also ask for the copies of that one print. */
export async function gotoPrintSetting(orderType: number, printRun?: { copies: number }) {
  if (orderType === OrderType.customLabel) return go('eventmenu.printCustomLabel')
  if (isPackageLabel(orderType))
    return go('eventmenu.printSettingDetailForPackeLabel', { printRun })
  const page = isExpressSheet(orderType) ? 'printSettingDetailForExpress' : 'printSettingDetail'
  return go(`eventmenu.${page}`, { typeId: orderType })
}

async function printNearby(job: PrintJob): Promise<unknown> {
  const route = chooseRoute({
    isPosDevice: isPosDevice(ServerConfig.commonConfig.posDevice),
    androidChannel: ServerConfig.androidChannel,
    printer: rememberedPrinter(job.orderType),
  })
  if (route.way === 'inner') return connectInnerPrint(job)
  if (route.way === 'printerList') toastShow('请选择您的蓝牙打印机')
  else if ((await printOnBluetooth(job, route.printer)) !== 'unreachable') return
  return goBluetoothPrintList(job)
}

async function printOnEnabled(job: PrintJob): Promise<unknown> {
  const lists = await withSpinner(getCloutPrintList(job.orderType)).catch(() => undefined)
  if (lists?.enabled.length) return printOnCloud(job, lists.enabled)
  toastShow(lists ? '请选择打印机进行打印' : '获取云打印机列表错误')
  return go('eventmenu.bluetoothPrintList', {
    job,
    checkedOrderPrintType: OrderPrintType.cloudPrint,
  })
}

/** Prints on the cloud printers that are enabled for the order type, however it was printed last. */
export const cloudPrint = (job: PrintJob) => oncePerJob(job, () => printOnEnabled(job))

/** The label for the parcel of a sale or a store-out document. Its printer is chosen each time. */
export const bluetoothPackeLabel = (sn: string) =>
  goBluetoothPrintList({ orderType: packageLabelType(), sn })

/**
 * Prints one order or a batch the way its order type was printed last: on the cloud printers, the
 * built-in printer or the remembered Bluetooth printer. Where there is none, the printer list opens.
 */
export function print(job: PrintJob): Promise<void> {
  return oncePerJob(job, () =>
    isCloudPrint(job.orderType) ? printOnEnabled(job) : printNearby(job),
  )
}

/** For an editor that has saved. It may open the printer list, so show the next screen first. */
export async function autoPrint(job: PrintJob): Promise<void> {
  if (isAutoPrint(job.orderType)) await print(job)
}
