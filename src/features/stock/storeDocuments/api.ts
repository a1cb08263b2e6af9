import type { DocumentPage } from '@/domain/documents/documentApi'
import { loadedDelivery } from '@/domain/documents/rules/delivery'
import { getStorageLocationsByGoodsSnList } from '@/domain/goods/api/locations'
import {
  accepted,
  diraServices,
  type Envelope,
  givenFields,
  pageOf,
  RequestError,
  type SaveTicket,
  StatusCode,
  unlessFailed,
  unlessRefused,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { toastShow } from '@/foundation/platform'
import { type Door, IN, OUT, type Stage } from './doors'
import { toStoreLines, toStoreOrder } from './rules/records'
import {
  STORE_STATUS,
  type StoreHeader,
  type StoreLine,
  type StoreOrder,
  type StoreRequest,
  type WireStoreDocument,
} from './types'

const onCloud = (path: string) => ServerConfig.cloudServer + path

const SMS_TYPE = 'outStoreTips'

export const sendStoreOutSms = (targetName: string, cellphone: string, ticket: SaveTicket) =>
  diraServices.fullPathHttpPost<Envelope>(
    onCloud('/push/mss/sms/zel/sendSms.ac'),
    {},
    { params: { paramJson: JSON.stringify({ type: SMS_TYPE, targetName, cellphone }) }, ticket },
  )

/** `orderNo` always goes along. Any other condition that is not chosen is left out. */
export async function getStorePage(
  door: Door,
  stage: Stage,
  query: object,
): Promise<DocumentPage<StoreOrder>> {
  const reply = await diraServices.postEncode<Envelope & DocumentPage<StoreHeader>>(
    `${door.base}/${door.actions[stage]}ListJSON.ac`,
    { orderNo: '', ...givenFields(query) },
  )
  return pageOf(reply.rows ? reply : unlessRefused(reply), (row) => toStoreOrder(door, row))
}

/** The lists match parts of numbers; this keeps the row that has exactly the number. */
export async function findStoreOrder(door: Door, stage: Stage, orderNo: string) {
  const { rows } = await getStorePage(door, stage, { orderNo })
  return rows.find((row) => [row.orderSn, row.pendingSn, row.doneSn].includes(orderNo))
}

/**
 * The document comes without an envelope. A failure has one, and so has what the back end wants to
 * say of a document that can be worked on all the same.
 */
export async function getStoreDocument(door: Door, stage: Stage, ordersSn: string) {
  const reply = await diraServices.post<Envelope & WireStoreDocument>(
    `${door.base}/${door.actions[stage]}Get.ac`,
    undefined,
    { params: { ordersSn } },
  )
  if (!reply.order) throw new RequestError('refused', { status: 200, body: reply })
  if (reply.statusCode === StatusCode.failure && reply.content) toastShow(reply.content)
  return {
    order: toStoreOrder(door, reply.order),
    lines: toStoreLines(door, reply),
    orderDelivery: loadedDelivery(reply.orderDelivery),
    expressInfo: reply.expressInfo ?? undefined,
  }
}

export type StoreDocument = Awaited<ReturnType<typeof getStoreDocument>>

/** Gives the new document, and what went wrong beside it, if anything. */
export async function storeGoods(door: Door, request: StoreRequest, ticket: SaveTicket) {
  const reply = await diraServices.post<Envelope<StoreHeader>>(
    `${door.base}/approvalConfirm.ac`,
    request,
    { ticket },
  )
  const hasWarning = reply.statusCode === StatusCode.savedWithoutNotice
  const header = hasWarning ? reply.object : accepted(reply)
  return { order: toStoreOrder(door, header ?? {}), warning: hasWarning && reply.content }
}

/** A document that a batch could not store, and why. */
export interface StoreFailure {
  orderSn: string
  tipsMessage: string
}

interface BatchResult {
  errorWinSn: Record<string, string>
  storeWoutOrdersResult: { errorWoutSn: StoreFailure[] }
}

export const toStoreFailure = (sent: Sent<StoreFailure>) =>
  filled({ orderSn: '', tipsMessage: '' }, sent)

/** For a reply that does not say which documents failed. */
async function findLeftBehind(pendingSn: string): Promise<StoreFailure[]> {
  const order = await unlessFailed(findStoreOrder(OUT, 'pending', pendingSn))
  if (order?.status === STORE_STATUS.done) return []
  return [{ orderSn: pendingSn, tipsMessage: order ? '仍待出库' : '未能确认是否已出库，请核对' }]
}

/** Stores whole pending documents. Gives those that failed. */
export async function storeWholeDocuments(door: Door, sns: string[], ticket: SaveTicket) {
  const result = accepted(
    await diraServices.post<Envelope<BatchResult>>(
      `${door.base}/batchApprovalConfirm.ac`,
      door === IN
        ? { lstWinSn: sns, wechatOnsaleStatus: false, postStatus: false }
        : { lstWoutSn: sns },
      { ticket, ignoreError: true },
    ),
  )
  if (door === IN) {
    const failures = Object.entries(result?.errorWinSn ?? {})
    return failures.map(([orderSn, why]) => toStoreFailure({ orderSn, tipsMessage: why }))
  }
  const failures = result?.storeWoutOrdersResult?.errorWoutSn
  return failures?.map(toStoreFailure) ?? (await Promise.all(sns.map(findLeftBehind))).flat()
}

/** Gives the lines their goods' storage locations in that warehouse. */
export async function queryStorageLocations(
  lines: Pick<StoreLine, 'goodsSn' | 'storageLocations'>[],
  storehouseId?: number,
): Promise<void> {
  const found = await getStorageLocationsByGoodsSnList([
    ...new Set(lines.map((line) => line.goodsSn)),
  ])
  const here = found.filter((entry) => entry.storehouseId === storehouseId)
  const byGoods = new Map(here.map((entry) => [entry.goodsSn, entry.storageLocationNames]))
  for (const line of lines) line.storageLocations = byGoods.get(line.goodsSn) ?? []
}
