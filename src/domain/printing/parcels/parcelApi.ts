/*
 * Holds the requests of parcel printing: two that fetch a waybill's commands, one that hands an
 * order to cloud printers and two that raise print counts. The first three pass a failed request
 * on to their caller. The counts swallow it, so they can be fired without waiting, and mark the
 * affected lists stale once the reply allows it.
 */
import { diraServices, type Envelope, type FormFields, StatusCode } from '@/foundation/core/http'
import type { Sent } from '@/foundation/core/http/sent'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { markStale } from '@/foundation/platform'
import type { CloudPrinter } from '../types'
import type { WaybillCommands, WaybillPrinter } from './types'

const quiet = { ignoreError: true }

export type WaybillReply = Sent<Envelope<WaybillCommands>>

/**
 * Without printers the request carries only the order's number, and the commands are not tied to a
 * particular printer.
 */
export function getOrderOnlinePrinterCommand(orderSn: string, printers?: WaybillPrinter[]) {
  const address = `${ServerConfig.cloudServer}/cloudprint/order/zel/getOrderOnlinePrinterCommand.ac`
  return diraServices.fullPathHttpPost<Envelope<WaybillCommands>>(
    address,
    { orderSn, printers },
    quiet,
  )
}

export function getAppLogisticOrderOnlinePrintData(orderSn: string) {
  const address = `${ServerConfig.webServer}/admin/inner/delivery/orderonline/getAppLogisticOrderOnlinePrintData.ac`
  return diraServices.fullPathHttpPost<Envelope<WaybillCommands>>(address, { orderSn }, quiet)
}

export function sendOrderOnlineToPrinter(
  orderType: number,
  orderSn: string,
  printers: CloudPrinter[],
) {
  const address = `${ServerConfig.cloudServer}/cloudprint/order/zel/sendOrderOnlineToPrinter.ac`
  return diraServices.fullPathHttpPost<Envelope>(address, { orderType, orderSn, printers }, quiet)
}

/** The paper is out, so a count that is lost is not worth a message. */
const count = (path: string, form: FormFields) =>
  diraServices.postEncode<Envelope>(path, form, quiet).catch(() => undefined)

export async function setExpressPrintCounts(orderSn: string[]): Promise<void> {
  // Any reply marks the documents stale, whatever its status; only a lost request leaves them.
  const reply = await count('/admin/inner/sale/addDeliveryPrintCounts.ac', { orderSn })
  if (reply) markStale('documents')
}

/** Takes the numbers of express orders or of their documents. */
export async function eOrderPrintCount(orderSns: string[]): Promise<void> {
  const reply = await count('/admin/inner/express/addExpressOrderPrintCounts.ac', { orderSns })
  // Stricter than the count above: the status must be success as well.
  if (reply?.statusCode === StatusCode.success) markStale('expressOrders')
}
