import { getDocumentPage } from '@/domain/documents/documentApi'
import { ORDER_STATE } from '@/domain/documents/types'
import { toUnitRow } from '@/domain/lines/wire'
import { accepted, diraServices, type Envelope, type SaveTicket } from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { product, quotient, roundHalfUp, sum, toNumber } from '@/foundation/core/numbers/exact'
import { ServerConfig } from '@/foundation/core/serverConfig'
import type { AttachedPicture, StoredPictures } from '@/foundation/services/attachments/types'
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

const BLANK_HEADER: TransferHeader = {
  ...{ id: 0, orderNo: '', status: TRANSFER_STATUS.done, optimisticLockVersion: 0 },
  ...{ businessTime: 0, createTime: 0, updateTime: 0, submitUserName: '', remark: '' },
  ...{ outStorehouseId: 0, outStorehouseName: '', inStorehouseId: 0, inStorehouseName: '' },
  ...{ printCounts: 0, transferNumber: 0, outNumber: 0, inNumber: 0 },
}

function toOrder(sent?: Sent<TransferHeader> | null): TransferOrder {
  const header = filled(BLANK_HEADER, sent)
  const { status, transferNumber, outNumber, inNumber } = header
  const pending = (due: number, done: number) =>
    status === TRANSFER_STATUS.done ? 0 : toNumber(sum([due, -done]))
  const isPlain = status === ORDER_STATE.draft || status === ORDER_STATE.revoked
  return {
    ...header,
    state: isPlain ? status : ORDER_STATE.sold,
    woutNumber: pending(transferNumber, outNumber),
    winNumber: pending(outNumber, inNumber),
  }
}

function toLine(sent: Sent<WireTransferLine>, place: number): TransferLine {
  const { pricePrecision, quantityPrecision } = ServerConfig
  const line = filled({ goodName: '', imgUrl: '', unit: '', mainUnitName: '' }, sent)
  const row = toUnitRow({ ...line, name: line.goodName, imagine: line.imgUrl })
  const quantity = sent.transferNumber ?? sent.quantity ?? 0
  const price = roundHalfUp(product(sent.price, row.rate), pricePrecision)
  return {
    ...line,
    ...row,
    ...{ quantity, price, truePrice: price, discount: 100, trueAmount: sent.amount ?? 0 },
    id: sent.id ?? place + 1,
    unit: row.unitName || line.unit,
    mainUnitName: line.mainUnitName,
    unitQuantity: roundHalfUp(quotient(quantity, row.rate), quantityPrecision),
  }
}

export async function getTransferPage(query: object) {
  const page = await getDocumentPage<Sent<TransferHeader>>(TRANSFER, query)
  return { ...page, rows: page.rows.map(toOrder) }
}

type TransferReply = Sent<{
  order: TransferHeader
  orderGoods: WireTransferLine[]
  goodsSerialnoList: TransferSerialNo[]
}>

export async function getTransfer(orderNo: string): Promise<Transfer> {
  const reply = await diraServices.post<Envelope & TransferReply>(
    `${TRANSFER_PATH}/storeTransferOrderGet.ac`,
    undefined,
    { params: { orderNo } },
  )
  accepted(reply)
  const lines = reply.orderGoods ?? []
  return {
    order: toOrder(reply.order),
    goodsGroup: lines.map(toLine),
    serialNos: (reply.goodsSerialnoList ?? []).map((sent) =>
      filled({ goodsSn: '', serialNo: '', storehouseId: 0 }, sent),
    ),
    hasPrices: lines.some((line) => line.amount != null),
  }
}

/** The header that the cloud last gave, whose members all go back with the next save. */
export function headerOf({ state, woutNumber, winNumber, ...header }: TransferOrder) {
  return header
}

export function toSavedTransfer(reply: unknown) {
  const header = accepted(reply as Envelope<Partial<TransferHeader> | null>) ?? {}
  const { id, orderNo: ordersSn, optimisticLockVersion } = toOrder(header)
  return { id, ordersSn, optimisticLockVersion, header }
}

export interface TransferSave {
  storeTransferOrder: Partial<TransferHeader>
  goods: SentTransferLine[]
  isWout: boolean
  goodsSerialnoList: TransferSerialNo[]
}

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

export async function deleteTransfer(orderNo: string): Promise<void> {
  const path = `${TRANSFER_PATH}/orderDelete.ac`
  accepted(await diraServices.post<Envelope>(path, undefined, { params: { orderNo } }))
}

export function transferPictures(orderNo: string): StoredPictures {
  const post = async <Payload>(action: string, form?: object) =>
    accepted(
      await diraServices.postEncode<Envelope<Payload>>(
        `/admin/inner/storehouse/images/${action}.ac`,
        form,
        { params: { orderNo } },
      ),
    )
  return {
    async list() {
      const rows = await post<Sent<AttachedPicture & { url: string }>[] | null>('storeTransferImgs')
      return (rows ?? []).map(({ imgId, imgUrl, url }) => ({
        imgId: imgId ?? 0,
        imgUrl: url ?? imgUrl ?? '',
      }))
    },
    attach: (imgIds) => post('uploadStoreTransferImage', { imgIds: imgIds.join(',') }),
    remove: (imgId) => post('deleteStoreTransferImage', { imgId }),
  }
}
