/*
 * Reads a count and sends what changes it, from the first start to its revocation. Replies may
 * lack fields or carry figures in another form, so `toHeader`, `toSubOrders` and `toDetailRow`
 * bring them into the shape that callers keep. Requests that send a header share `postHeader`,
 * while the reading of pages and single counts goes its own way. Nothing is remembered between
 * calls, so number, warehouse and ticket come from the caller.
 */
import type { LineSerialNo } from '@/domain/lines/rules/types'
import { skuNameOf } from '@/domain/lines/rules/specTree'
import { getOrderSerialNos, SERIAL_FROM_TYPE } from '@/domain/lines/serialNoApi'
import { getStaffNames } from '@/domain/company/api'
import { setting } from '@/domain/company/settings'
import { groupBy } from '@/foundation/core/collections/collections'
import {
  accepted,
  diraServices,
  type Envelope,
  givenFields,
  pageOf,
  RequestError,
  type RowsPage,
  type SaveTicket,
  unlessRefused,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { cut, type Numeric, parseBig, toNumber } from '@/foundation/core/numbers/exact'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { COUNT } from './screens'
import {
  COUNT_STATUS,
  type CountHeader,
  type DetailRow,
  type SubOrder,
  type WireCountGoods,
  type WireSubOrder,
} from './types'

// A count as a whole, and its sub-orders. The requests about its lines are in `linesApi.ts`.

const STOCK_COUNT = 2

export const countPath = (action: string) => `/admin/inner/storehouse/${action}.ac`

export const quantityOf = (sent: Numeric) => cut(sent, ServerConfig.quantityPrecision)

/** One text is searched for in all three. */
export const searchFields = (key: string) => ({ goodsName: key, goodsSn: key, barCode: key })

/**
 * Spreads what was sent first and lays the cleaned fields over it, so the order matters. A missing
 * or null status stays undefined, since `Number(null)` is 0 and would pass for a status that was
 * sent; a status of "1" becomes 1.
 */
function toHeader(sent?: Sent<CountHeader> | null): CountHeader {
  const { orderNo, storehouseId, remark, status } = sent ?? {}
  return {
    ...(sent as CountHeader),
    orderNo: orderNo ?? '',
    storehouseId: Number(storehouseId),
    remark: remark ?? '',
    status: status == null ? undefined : Number(status),
  }
}

/**
 * Takes a missing list, and missing rows within it, as nothing: `[undefined]` from `startCount`
 * gives an empty list. The oldest sub-order comes first, and one without a creation time counts as
 * 0 and so goes ahead.
 */
async function toSubOrders(
  sent?: (Sent<WireSubOrder> | null | undefined)[] | null,
): Promise<SubOrder[]> {
  const staffNames = await getStaffNames()
  return (sent ?? [])
    .flatMap((row) => row ?? [])
    .map((row) => ({
      id: Number(row.id),
      handlerId: Number(row.handlerId),
      handlerName: staffNames.get(Number(row.handlerId)) ?? '',
      createTime: row.createTime ?? 0,
      updateTime: row.updateTime ?? 0,
      number: quantityOf(row.number),
      unitNumber: quantityOf(row.unitNumber),
    }))
    .sort((a, b) => a.createTime - b.createTime)
}

export async function getCountPage(query: object) {
  const reply = await diraServices.postEncode<RowsPage<CountHeader>>(
    COUNT.paths.list,
    givenFields(query),
  )
  return pageOf(unlessRefused(reply), toHeader)
}

/** What the reply lacks of a header that is `known` has not become blank. */
export async function getCount(orderNo: string, known?: CountHeader) {
  const reply = await diraServices.post<{ order: CountHeader; extraData: WireSubOrder[] }>(
    countPath('storeOrderGet'),
    undefined,
    { params: { orderNo } },
  )
  const { order } = reply
  if (!order) throw new RequestError('refused', { body: reply, message: '此单据不存在' })
  // Named apart from the spread, because a null in `order` would overwrite the known value there.
  // With 7 known and null sent, the header keeps 7, where the spread alone would end in
  // `Number(null)`, which is 0.
  const storehouseId = order.storehouseId ?? known?.storehouseId
  const header = toHeader({ ...known, ...order, storehouseId })
  return { header, subOrders: await toSubOrders(reply.extraData) }
}

type HeaderReply = Envelope<CountHeader>

/**
 * The header travels as JSON text in one form field, with `more` as fields beside it. The result
 * may be undefined, so callers read it with `?.` or fill it up. Copying and committing pass a
 * ticket; starting and drafts pass none.
 */
async function postHeader(action: string, header: object, more?: object, ticket?: SaveTicket) {
  const form = { storeOrder: JSON.stringify(header), ...more }
  return accepted(await diraServices.postEncode<HeaderReply>(countPath(action), form, { ticket }))
}

/**
 * The number is left blank, and the header is built from the reply alone. The count begins with
 * the one sub-order that the reply names, or with none.
 */
export async function startCount(storehouseId: number) {
  const blank = { orderType: STOCK_COUNT, storehouseId, remark: '', orderNo: '' }
  const started = await postHeader('storeOrderSaveInit', blank)
  return { header: toHeader(started), subOrders: await toSubOrders([started?.currentAffiliation]) }
}

/** Gives the number of the new count. */
export async function copyCount(order: Partial<CountHeader>, ticket: SaveTicket) {
  return (await postHeader('copyStoreOrder', order, {}, ticket))?.orderNo ?? ''
}

/** Gives the header as it is now. */
export async function saveDraft(header: CountHeader, subOrderId: number) {
  const draft = { ...header, status: COUNT_STATUS.draft }
  const storeOrderAffiliation = JSON.stringify({ id: subOrderId })
  const saved = await postHeader('storeOrderTmpSaveDraft', draft, { storeOrderAffiliation })
  return toHeader(filled<CountHeader>(draft, saved))
}

/** `lastUpdateTime` is that of the newest sub-order that the user has seen. */
export async function commitCount(header: CountHeader, lastUpdateTime: number, ticket: SaveTicket) {
  const committed = await postHeader('confirmStoreOrder', header, { lastUpdateTime }, ticket)
  return committed?.orderNo ?? header.orderNo
}

export async function deleteCount(orderNo: string, ticket?: SaveTicket) {
  const options = { params: { orderNo }, ticket, ignoreError: true }
  accepted(await diraServices.post<Envelope>(countPath('orderDelete'), undefined, options))
}

type SubOrdersReply = Envelope<WireSubOrder[]>

/** Gives all sub-orders of the count. */
export async function createSubOrder(orderNo: string, ticket: SaveTicket) {
  const path = countPath('createStoreOrderAffiliation')
  return toSubOrders(
    accepted(await diraServices.postEncode<SubOrdersReply>(path, { orderNo }, { ticket })),
  )
}

/** Gives the sub-orders that are left. */
export async function deleteSubOrder(id: number, ticket: SaveTicket) {
  const path = countPath('deleteStoreOrderAffiliation')
  // The form takes a list here, so the one id is wrapped: 12 goes out as the text `[12]`.
  const form = { affiliationIds: JSON.stringify([id]) }
  return toSubOrders(
    accepted(await diraServices.postArrParamEncode<SubOrdersReply>(path, form, { ticket })),
  )
}

/** The serial numbers that are chosen in any sub-order, by goods number. */
export async function getCountSerialNos(orderNo: string): Promise<Map<string, LineSerialNo[]>> {
  if (!setting('snlistEnable')) return new Map()
  const rows = await getOrderSerialNos(orderNo, SERIAL_FROM_TYPE.FROMCOUNT)
  // Rows without a goods number gather under the empty text, where a lookup by a real number does
  // not meet them.
  return groupBy(rows, (row) => row.goodsSn ?? '')
}

/**
 * Leaves a figure that cannot be read undefined, so that a price or sum that was not sent does not
 * look like 0.
 */
const figureOf = (sent: Numeric) => parseBig(sent)?.toNumber()

type GoodsNames = Pick<WireCountGoods, 'name' | 'goodName' | 'skuProperty'>

/**
 * The name may come in one of three fields, tried in turn with `||` so that an empty text is
 * passed over too. Without a `unitNumber`, `quantity` stands in: a quantity of "5" alone gives 5
 * for both.
 */
function toDetailRow(sent: Sent<DetailRow & GoodsNames>): DetailRow {
  const texts = { goodsSn: '', goodsName: '', specs: '', unit: '', mainUnitName: '', batchSn: '' }
  return {
    ...filled(texts, sent),
    goodsName: skuNameOf({
      name: sent.goodsName || sent.goodName || sent.name || '',
      skuProperty: sent.skuProperty ?? undefined,
    }),
    unitNumber: toNumber(sent.unitNumber ?? sent.quantity),
    quantity: toNumber(sent.quantity),
    number: toNumber(sent.number),
    factoryPrice: figureOf(sent.factoryPrice),
  }
}

type DetailSums = Record<'sumNumber' | 'sumProfitNumber' | 'sumProfitAmount', number>

export async function getDetailPage(
  { orderNo, storehouseId }: CountHeader,
  { page, searchKey, subOrderId }: { page: number; searchKey: string; subOrderId?: number },
) {
  const reply = await diraServices.postEncode<RowsPage<DetailRow> & DetailSums>(
    countPath('storeOrderDetailListJSON'),
    {
      page,
      ...searchFields(searchKey),
      storeOrderNo: orderNo,
      storehouseId,
      ...(subOrderId && { affiliationId: subOrderId }),
    },
  )
  const sent = unlessRefused(reply)
  const { rows, total } = pageOf(sent, toDetailRow)
  // Page and position make a key that depends on no field of the row and stays unique when pages
  // are joined: the third row of page 2 gets `2-2`.
  return {
    rows: rows.map((row, position) => ({ ...row, key: `${page}-${position}` })),
    total,
    sumNumber: figureOf(sent.sumNumber),
    sumProfitNumber: figureOf(sent.sumProfitNumber),
    sumProfitAmount: figureOf(sent.sumProfitAmount),
  }
}

export async function getLastCount() {
  const reply = await diraServices.post<HeaderReply>(countPath('getLastStoredOrder'))
  // Reads the status itself instead of using `accepted`, so a refusal and a reply without a number
  // end in the same error.
  const last = reply.statusCode === 1 ? reply.object : undefined
  if (!last?.orderNo) throw new RequestError('refused', { message: '请稍后重试！' })
  // Without a time the count is taken as changed just now, which lets it pass the seven-day test
  // before a revocation.
  return { orderNo: last.orderNo, updateTime: last.updateTime ?? Date.now() }
}

/** Gives the cloud's word on it. */
export async function revokeCount(orderNo: string, ticket: SaveTicket) {
  const reply = await diraServices.postEncode<Envelope>(COUNT.paths.revoke, { orderNo }, { ticket })
  // Comes before the content is read, so that a refused revocation does not hand its text on as a
  // success.
  accepted(reply)
  return reply.content
}
