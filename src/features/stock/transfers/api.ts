/*
 * Talks to the server about transfers: it reads pages and single documents, saves, deletes and
 * handles pictures. A header that is read goes through `toOrder`, which works out its state and
 * what still waits, and then through `withNames`; its lines go through `toLine`. Saving takes two
 * steps, since `saveTransfer` hands back the bare envelope and `toSavedTransfer` has to accept it
 * before anything in it is used.
 */
import { getAllStorehouses } from '@/domain/company/api'
import { getDocumentPage } from '@/domain/documents/documentApi'
import { ORDER_STATE } from '@/domain/documents/types'
import { toSavedRow } from '@/domain/lines/wire'
import {
  accepted,
  diraServices,
  type Envelope,
  type FormFields,
  RequestError,
  type SaveTicket,
  unlessFailed,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { add, product, quotient, roundHalfUp } from '@/foundation/core/numbers/exact'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { type AttachedRow, toAttachedPicture } from '@/foundation/services/attachments/rows'
import type { StoredPictures } from '@/foundation/services/attachments/types'
import { withoutNoise } from '../rules/quantities'
import { TRANSFER, TRANSFER_PATH } from './kind'
import {
  type SentTransferLine,
  type Transfer,
  TRANSFER_STATUS,
  type TransferHeader,
  type TransferLine,
  type TransferOrder,
  type TransferSerialNo,
  type WireTransferLine,
} from './types'

/**
 * A header that comes without a status counts as done, so nothing of it is taken to wait.
 */
const BLANK_HEADER: TransferHeader = {
  id: 0,
  orderNo: '',
  status: TRANSFER_STATUS.done,
  submitUserName: '',
  remark: '',
  outStorehouseId: 0,
  outStorehouseName: '',
  inStorehouseId: 0,
  inStorehouseName: '',
}

/**
 * Derives what waits from three running totals. Of 10 to move, with 6 gone out and 4 come in, 10 −
 * 6 = 4 wait to go out and 6 − 4 = 2 wait to come in.
 */
function toOrder(sent?: Sent<TransferHeader> | null): TransferOrder {
  const header = filled(BLANK_HEADER, sent)
  const { status, transferNumber, outNumber, inNumber } = header
  // One of the three numbers is enough to count by. Without any, the waiting quantities stay
  // undefined, which means unknown and must not be read as 0.
  const isTold = [transferNumber, outNumber, inNumber].some((number) => number !== undefined)
  function pending(due?: number, done = 0) {
    // Done comes first: then nothing waits, whatever the numbers say or leave out.
    if (status === TRANSFER_STATUS.done) return 0
    return isTold ? add(due, -done) : undefined
  }
  // Only draft and revoked keep their own value. The steps between booking and done all become
  // `sold`, and the waiting numbers tell them apart.
  const isPlain = status === ORDER_STATE.draft || status === ORDER_STATE.revoked
  return {
    ...header,
    state: isPlain ? status : ORDER_STATE.sold,
    woutNumber: pending(transferNumber, outNumber),
    winNumber: pending(outNumber, inNumber),
  }
}

/** Names the warehouses of which a reply gives only the ids. */
async function withNames(orders: TransferOrder[]): Promise<TransferOrder[]> {
  // Spares the request where no name is missing.
  if (orders.every((order) => order.outStorehouseName && order.inStorehouseName)) return orders
  // A failed lookup must not cost the user the document, so the names then fall back to a dash.
  const storehouses = (await unlessFailed(getAllStorehouses())) ?? []
  const nameOf = (wanted: number) => storehouses.find(({ id }) => id === wanted)?.name ?? '—'
  return orders.map((order) => ({
    ...order,
    outStorehouseName: order.outStorehouseName || nameOf(order.outStorehouseId),
    inStorehouseName: order.inStorehouseName || nameOf(order.inStorehouseId),
  }))
}

const BLANK_LINE = { goodName: '', imgUrl: '', unit: '', mainUnitName: '' }
type TransferFacts = Partial<WireTransferLine> & typeof BLANK_LINE

/**
 * Quantity and price come per main unit, and the line also needs them per its own unit. With a
 * rate of 12, a quantity of 24 gives a `unitQuantity` of 2, and a price of 1.5 becomes 18. The
 * explicit fields stand after both spreads so that they win over them. A line without an id gets
 * its place, counted from 1.
 */
function toLine(sent: Sent<WireTransferLine>, place: number): TransferLine {
  // Its own id would pass for that of its goods, which some lines name by their number alone.
  const { id, ...line } = filled<TransferFacts>(BLANK_LINE, sent)
  const row = toSavedRow(line)
  const quantity = sent.transferNumber ?? sent.quantity ?? 0
  const price = roundHalfUp(product(sent.price, row.rate), ServerConfig.pricePrecision)
  return {
    ...line,
    ...row,
    quantity,
    price,
    truePrice: price,
    discount: 100,
    trueAmount: sent.amount ?? 0,
    id: id ?? place + 1,
    unit: row.unitName || line.unit,
    mainUnitName: line.mainUnitName,
    unitQuantity: withoutNoise(quotient(quantity, row.rate)),
  }
}

export async function getTransferPage(query: object) {
  const page = await getDocumentPage<TransferHeader>(TRANSFER, query)
  // The whole page goes to `withNames` at once, so that it costs one lookup at most and not one
  // per row.
  return { ...page, rows: await withNames(page.rows.map(toOrder)) }
}

interface TransferReply {
  order: TransferHeader
  orderGoods: WireTransferLine[]
  goodsSerialnoList: TransferSerialNo[]
}

/**
 * Gives the order twice: worked out as `order`, and as it came in `stored`, which the editor keeps
 * with a draft. `hasPrices` looks at the lines as sent, because `toLine` turns a missing amount
 * into 0; a sent amount of 0 still counts as a price.
 */
export async function getTransfer(orderNo: string): Promise<Transfer> {
  const reply = await diraServices.post<Envelope & TransferReply>(
    `${TRANSFER_PATH}/storeTransferOrderGet.ac`,
    undefined,
    { params: { orderNo } },
  )
  accepted(reply)
  const lines = reply.orderGoods ?? []
  // An accepted reply may still lack its order, and nothing can be shown without one.
  if (!reply.order) throw new RequestError('badReply')
  const order = toOrder(reply.order)
  return {
    order: (await withNames([order]))[0] ?? order,
    stored: reply.order,
    goodsGroup: lines.map(toLine),
    serialNos: (reply.goodsSerialnoList ?? []).map((sent) =>
      filled({ goodsSn: '', serialNo: '', storehouseId: 0 }, sent),
    ),
    hasPrices: lines.some((line) => line.amount != null),
  }
}

export function toSavedTransfer(reply: unknown) {
  // An accepted reply without a header still passes through `toOrder`, which then gives the blank
  // id and number.
  const header = accepted(reply as Sent<Envelope<TransferHeader>>) ?? {}
  const { id, orderNo: ordersSn, optimisticLockVersion } = toOrder(header)
  return { id, ordersSn, optimisticLockVersion, header }
}

export interface TransferSave {
  storeTransferOrder: Sent<TransferHeader>
  goods: SentTransferLine[]
  isWout: boolean
  goodsSerialnoList: TransferSerialNo[]
}

/**
 * The form carries text only, so each part is turned into JSON or a string by itself. A draft and
 * a booking differ in the action's name alone.
 */
export function saveTransfer(isDraft: boolean, save: TransferSave, ticket: SaveTicket) {
  return diraServices.postEncode<Envelope>(
    `${TRANSFER_PATH}/${isDraft ? 'storeTransferOrderSave' : 'storeTransfer'}.ac`,
    {
      storeTransferOrder: JSON.stringify(save.storeTransferOrder),
      goods: JSON.stringify(save.goods),
      isWout: String(save.isWout),
      goodsSerialnoList: JSON.stringify(save.goodsSerialnoList),
    },
    { ticket },
  )
}

export async function deleteTransfer(orderNo: string, ticket: SaveTicket): Promise<void> {
  const path = `${TRANSFER_PATH}/orderDelete.ac`
  accepted(await diraServices.post<Envelope>(path, undefined, { params: { orderNo }, ticket }))
}

export function transferPictures(orderNo: string): StoredPictures {
  // The document's number goes along in the query of each picture request; the form holds only
  // what the action needs.
  const post = <Payload>(action: string, form?: FormFields, ignoreError = false) =>
    diraServices.postEncode<Envelope<Payload>>(
      `/admin/inner/storehouse/images/${action}.ac`,
      form,
      { params: { orderNo }, ignoreError },
    )
  return {
    async list() {
      const reply = await post<AttachedRow[]>('storeTransferImgs', undefined, true)
      return (accepted(reply) ?? []).map(toAttachedPicture)
    },
    // Several pictures go in one request: ids 3 and 5 are sent as `3,5`.
    async attach(imgIds) {
      accepted(await post('uploadStoreTransferImage', { imgIds: imgIds.join(',') }))
    },
    async remove(imgId) {
      accepted(await post('deleteStoreTransferImage', { imgId }))
    },
  }
}
