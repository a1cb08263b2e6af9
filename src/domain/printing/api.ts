/*
 * Sends the printing requests that go to the back end, the cloud server and the share server, and
 * brings their replies into the shapes the rest of printing uses. Paths of the back end go through
 * `diraServices` directly, while addresses built from `ServerConfig` use its full-path calls.
 * Requests that carry `quiet` leave the wording of a failure to the callers. Some functions unwrap
 * the reply, and others hand it back whole because the caller reads its status and text too. A
 * template is read through a cache, which a save has to clear.
 */
import {
  accepted,
  type CloudResult,
  diraServices,
  type Envelope,
  ifAccepted,
  inEnvelope,
  pageOf,
  type RowsPage,
  type SaveTicket,
  unlessRefused,
} from '@/foundation/core/http'
import { filled } from '@/foundation/core/http/sent'
import { readDocument } from '@/foundation/core/commonDataInterface/remoteDocuments'
import { setAliLog } from '@/foundation/core/log'
import { ServerConfig } from '@/foundation/core/serverConfig'
import type { PrintInstructions } from '@/foundation/plugins/printData'
import type { WaybillPrinter } from './parcels/types'
import type {
  DocumentRequest,
  PrinterIdentity,
  PrintTemplate,
  QrcodeShop,
  UserBluetoothInfo,
} from './types'

// Printing has its own words for most failures.
const quiet = { ignoreError: true }

/**
 * This string is also the key under which the cached reply is removed, so reading and saving must
 * both build it here. A change to the query in one place alone would leave an old template in the
 * cache.
 */
const templatePath = (orderType: number) =>
  `/admin/system/printTemplate/getOnePrintTemplateMobile.ac?orderType=${orderType}`

/** The company's template of an order type, if it has saved one. */
export async function getTemplate(orderType: number, { isCached }: { isCached: boolean }) {
  const source = isCached ? diraServices.httpCacheGet : diraServices
  const reply = await source.get<Envelope<PrintTemplate>>(templatePath(orderType), quiet)
  const stored = accepted(reply)
  // An order type without a stored template gives undefined, not an empty template, so the caller
  // can tell the two apart.
  return stored ? filled<PrintTemplate>({ orderType }, stored) : undefined
}

export async function saveTemplate(template: PrintTemplate, ticket: SaveTicket) {
  const path = '/admin/system/printTemplate/printTemplateMobileSaveOrUpdate.ac'
  try {
    const reply = await diraServices.post<Envelope<PrintTemplate>>(path, template, {
      ...quiet,
      ticket,
    })
    // The fixed text replaces the reply's own `content` before `accepted` looks at it, so the back
    // end's words do not reach the user from here.
    return filled(template, accepted({ ...reply, content: '保存过程中出错！' }))
  } finally {
    // This stands in `finally` because a save that seems to fail, for instance by a lost reply,
    // may still have been stored. The next cached read then has to ask again.
    diraServices.httpCacheGet.remove(templatePath(template.orderType))
  }
}

/** A made-up document, in the form of the back end's reply for its kind. */
export function getPreviewSample<Reply>(kind: string): Promise<Reply> {
  const folder = `${ServerConfig.cdnServer}/res/business/download/zel/appPrintPreviewData`
  return readDocument(`${folder}/${kind}/all.json`)
}

/**
 * The path differs by kind of document and comes from the caller. The reply is not looked at, so
 * only a rejected request shows that the count was not added.
 */
export async function addPrintCounts(path: string, orderSn: string): Promise<void> {
  await diraServices.post(path, undefined, { ...quiet, params: { orderSn } })
}

/** How often each order was printed. It never fails: what cannot be told is left out. */
export async function getOrderPrintCounts(orderSns: readonly string[]) {
  if (orderSns.length === 0) return new Map<string, number>()
  const rows = await diraServices
    .post<Envelope<{ orderSn: string; printCounts: number }[]>>(
      '/admin/inner/print/queryPrintCount.ac',
      orderSns,
      quiet,
    )
    .then(accepted)
    .catch(() => undefined)
  // After a failed request `rows` is undefined, and the map is simply empty. A count of 0 is kept,
  // since only a missing one is dropped: rows of A with 0 and B with null give a map that holds A
  // alone.
  return new Map(
    rows?.flatMap(({ orderSn, printCounts }): [string, number][] =>
      orderSn && printCounts != null ? [[orderSn, printCounts]] : [],
    ),
  )
}

export async function getPrintInstruct(request: DocumentRequest, printer: PrinterIdentity) {
  // `preview` and `printers` come after the spread so that they win over anything of the same name
  // in the request. The commands are built for this one printer.
  const sent = { ...request, preview: false, printers: [printer] }
  setAliLog('blueServieces_data_log_params', JSON.stringify(sent))
  const address = `${ServerConfig.cloudServer}/cloudprint/order/zel/v2/getPrinterCommand.ac`
  const reply = await diraServices.fullPathHttpPost<PrintInstructions>(address, sent, quiet)
  // The commands are split off so that the log gets their length in place of their text, which
  // grows with the document. A reply without commands is not logged here, but is still returned
  // for `lackOfCommands` to explain.
  const { cmdContent, ...facts } = reply.object ?? {}
  if (cmdContent) {
    const logged = { ...facts, cmdContentLength: cmdContent.length }
    setAliLog('blueServieces_data_log_object', JSON.stringify(logged))
  }
  return reply
}

type KnownPrinter = Partial<PrinterIdentity> & WaybillPrinter

/** What the maker knows of a printer that it has sold. */
export async function getExistPrinterByMac(macAddress: string) {
  // A rejected request must pass through. `identify` catches it as null, and by that marks the
  // printer as one the cloud could not be asked about.
  const reply = await diraServices.fullPathHttpPost<CloudResult<KnownPrinter>>(
    `${ServerConfig.cloudServer}/ths/zel/printer/getExistPrinterByMac.ac`,
    undefined,
    { ...quiet, params: { macAddress } },
  )
  const known = ifAccepted(inEnvelope(reply))
  return known && filled<KnownPrinter>({}, known)
}

export async function getUserBluetoothInfoList(): Promise<UserBluetoothInfo[]> {
  // The list is asked for as one page, so notes beyond the first 10,000 would not be seen.
  const reply = await diraServices.post<RowsPage<UserBluetoothInfo>>(
    '/admin/system/userBluetoothInfo/getUserBluetoothInfoList.ac',
    { page: 1, pageSize: 10_000 },
    quiet,
  )
  return pageOf(unlessRefused(reply), ({ bluetoothId, ...note }) =>
    // A name of digits alone arrives as a number.
    bluetoothId ? filled<UserBluetoothInfo>({ bluetoothId: String(bluetoothId) }, note) : [],
  ).rows
}

/** What the note does not name stays as it is. */
export function saveUserBluetoothInfo(note: UserBluetoothInfo) {
  return diraServices.post<Envelope>(
    '/admin/system/userBluetoothInfo/userBluetoothInfoSaveOrUpdate.ac',
    note,
    quiet,
  )
}

export async function getUserQrcodeConfigs() {
  const path = '/admin/companyQrcode/getUserQrcodeShops.ac?isAllType=1'
  const reply = await diraServices.post<Envelope<QrcodeShop[]>>(path, undefined, quiet)
  return accepted(reply) ?? []
}

export async function saveOrUpdateUserQrcode(rows: QrcodeShop[]): Promise<void> {
  const path = '/admin/companyQrcode/saveOrUpdateUserQrcodeShops.ac'
  // The rows travel as JSON text in a single field. The payload of the reply is not used, and
  // `accepted` is called for its check alone.
  accepted(await diraServices.postEncode<Envelope>(path, { qrcodeShops: JSON.stringify(rows) }))
}

export async function shortenLink(longUrl: string): Promise<string | undefined> {
  const address = `${ServerConfig.shareServer}/shorten`
  const reply = await diraServices.fullPathPostEncode<Envelope<string>>(address, { longUrl }, quiet)
  // An empty link counts as none, so callers have only undefined to test for.
  return reply.object || undefined
}
