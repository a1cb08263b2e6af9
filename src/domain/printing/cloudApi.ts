/*
 * Manages the company's cloud printers and hands documents to them. Each request goes through
 * `post`, which keeps failures quiet, and apart from the printer list the replies are returned as
 * they come. The list joins two replies: the printers themselves, and the status rows that say
 * which of them are on for an order type. They are matched by `deviceId`, compared as text.
 */
import { diraServices, type Envelope, ifAccepted } from '@/foundation/core/http'
import { filled } from '@/foundation/core/http/sent'
import { isOn } from '@/foundation/core/numbers/flags'
import { ServerConfig } from '@/foundation/core/serverConfig'
import type { CloudPrinter, CloudPrinterStatus, DocumentRequest } from './types'

/** The callers have their own words for a failure. */
function post<Payload = undefined>(path: string, body: object, params?: object) {
  const address = ServerConfig.cloudServer + path
  return diraServices.fullPathHttpPost<Envelope<Payload>>(address, body, {
    params,
    ignoreError: true,
  })
}

const OPERATE = '/cloudprint/printer/zel/operatePrinter.ac'

interface CloudPrinterLists {
  enabled: CloudPrinter[]
  others: CloudPrinter[]
}

/** The company's cloud printers, by whether this account prints the order type on them. */
export async function getCloutPrintList(orderType: number): Promise<CloudPrinterLists> {
  // Neither request needs the other, so they run together. If either rejects there are no lists at
  // all, which `printOnEnabled` reports as an error in fetching them.
  const [printers, statuses] = await Promise.all([
    post<CloudPrinter[]>(OPERATE, { action: 'list' }),
    post<CloudPrinterStatus[]>(
      '/cloudprint/printerStatus/zel/list.ac',
      { action: 'list', orderType },
      { orderType },
    ),
  ])
  // Without status rows no printer counts as enabled, and all of them end up in `others`.
  const rows = ifAccepted(statuses) ?? []
  // A row's id may be a number: 123 there matches the printer '123'. A printer without an id is
  // never enabled.
  const isEnabled = ({ deviceId }: CloudPrinter) =>
    !!deviceId && rows.some((row) => String(row.deviceId) === deviceId && isOn(row.status))
  const all = (printers.object ?? []).map(({ deviceId, ...printer }) =>
    // A number that is made of digits alone does not arrive as text.
    filled<CloudPrinter>({ deviceId: String(deviceId ?? ''), name: '' }, printer),
  )
  return { enabled: all.filter(isEnabled), others: all.filter((printer) => !isEnabled(printer)) }
}

/** Binds a new printer, or renames one that is bound. */
export function saveCloudPrinter(printer: CloudPrinter) {
  // `action` follows the spread, so a field of that name in the printer cannot change the
  // operation.
  return post<{ statusMsg: string }>(OPERATE, { ...printer, action: 'save' })
}

export async function removeCloudPrinter(printer: CloudPrinter) {
  // The printer and its status rows are removed at the same time. The caller sees only the first
  // reply, but a rejection of either request rejects the whole.
  const [reply] = await Promise.all([
    post(OPERATE, { ...printer, action: 'remove' }),
    post('/cloudprint/printerStatus/zel/delete.ac', { deviceId: printer.deviceId }),
  ])
  return reply
}

export function savePrinterStatus(row: CloudPrinterStatus) {
  return post('/cloudprint/printerStatus/zel/batchSaveOrUpdate.ac', [row], {
    orderType: row.orderType,
  })
}

export function sendToPrinter(request: DocumentRequest, printers: CloudPrinter[], border?: string) {
  return post('/cloudprint/order/zel/sendToPrinter.ac', { ...request, printers, border })
}
