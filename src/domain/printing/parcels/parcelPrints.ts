import { OrderType } from '@/foundation/core/constants/orderType'
import { device } from '@/foundation/core/device'
import { goBluetoothPrintList } from '../BluetoothPrintService'
import { printOnBluetooth } from '../devices/channels'
import { alertUnreachable } from '../devices/connection'
import { oncePerJob } from '../devices/underWay'
import { rememberedPrinter } from '../settings/deviceSettings'
import type { PrintJob } from '../types'

// The prints of a parcel as other rooms ask for them. The caller checks the right to print.

/** On the printer that printed such a job last. The printer list opens where there is none. */
function fastPrint(job: PrintJob, whenUnreachable: () => Promise<unknown>): Promise<void> {
  return oncePerJob(job, async () => {
    const printer = rememberedPrinter(job.orderType)
    if (!printer) await goBluetoothPrintList(job)
    else if ((await printOnBluetooth(job, printer)) === 'unreachable') await whenUnreachable()
  })
}

const sheetsOf = (sn: string[]): PrintJob => ({
  orderType: OrderType.logisticsOrder,
  sn,
  isOfExpressOrders: true,
})

/** The sheets of express orders. */
export function orderFastPrint(orderSns: string[]): Promise<void> {
  return fastPrint(sheetsOf(orderSns), () => expressArrayBluetooth(orderSns))
}

/** The sheets of express orders, on a printer that the user chooses. */
export const expressArrayBluetooth = (orderSns: string[]) =>
  goBluetoothPrintList(sheetsOf(orderSns))

/** The waybill of an express order. */
export function orderOnlineFastPrint(sn: string): Promise<void> {
  return fastPrint({ orderType: OrderType.eorder, sn }, alertUnreachable)
}

/** The waybill of a sale or a store-out, by the document's number. */
export function eOrderFastPrint(sn: string): Promise<void> {
  const isForAnyPrinter = device.platform !== 'android'
  return fastPrint({ orderType: OrderType.eorder, sn, isForAnyPrinter }, alertUnreachable)
}

/** One waybill or a run of them, on a printer that the user chooses. */
export const eorderBluetooth = (sn: string | string[]) =>
  goBluetoothPrintList({ orderType: OrderType.eorder, sn })
