import { figure } from './records'
import {
  accepted,
  diraServices,
  type Envelope,
  type SaveTicket,
  unlessRefused,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import type { CountedLine } from '../types/list'
import { getSNListArray } from '../rules/stock/serialNos'
import type { SerialRow, SkuStock, StockCount } from '../types/stock'

const CONFIRMED = 1
const STOCK_COUNT = 2

/** The stock of every SKU of a goods item, in the warehouses that have ever held it. */
export async function getSpuStock(spuId: number): Promise<SkuStock[]> {
  const reply = await diraServices.get<Envelope<{ goodsStoreHouoseDTOList: SkuStock[] }>>(
    '/admin/inner/v2/goods/getSpuStored.ac',
    { params: { spuId } },
  )
  return (accepted(reply)?.goodsStoreHouoseDTOList ?? []).map((sku) => ({
    goodsSn: sku.goodsSn ?? '',
    goodsStoredVOList: (sku.goodsStoredVOList ?? []).flatMap(({ storehouseId, number: sent }) => {
      const number = figure(sent)
      return storehouseId && number !== undefined ? { storehouseId, number } : []
    }),
  }))
}

/** Sets stock to the counted numbers. Each warehouse among them gets a count document. */
export async function batchUpdateStoredNumber(counts: StockCount[], ticket: SaveTicket) {
  const path = '/admin/inner/storehouse/batchUpdateStoredNumber.ac'
  accepted(await diraServices.post<Envelope>(path, counts, { ticket, ignoreError: true }))
}

export async function getGoodsStoredCount(storehouseId: number, goodsSn: string) {
  const goodsStoredVO = JSON.stringify({ storehouseId, goodsSn })
  const path = '/admin/inner/storehouse/getGoodsStoredCount.ac'
  // The reply is the bare quantity, and a record only to say no or nothing.
  const reply = await diraServices.postEncode<number | Envelope<number>>(path, { goodsStoredVO })
  return figure(typeof reply === 'object' ? unlessRefused(reply).object : reply)
}

/** Books a count document of one line. */
export async function storeCount(storehouseId: number, line: CountedLine, ticket: SaveTicket) {
  const form = {
    storeOrder: JSON.stringify({ status: CONFIRMED, orderType: STOCK_COUNT, storehouseId }),
    goods: JSON.stringify([line]),
  }
  const path = '/admin/inner/storehouse/store.ac'
  accepted(await diraServices.postEncode<Envelope>(path, form, { ticket }))
}

type SerialReply = Envelope<SerialRow[]>

const SERIAL_NOS = '/admin/inner/goods/goodssn/goodsSnListJSON.ac'

function toSerialGroups(rows?: Sent<SerialRow>[] | null) {
  const blank = { storehouseId: 0, storehouseName: '' }
  return getSNListArray((rows ?? []).map((sent) => filled<SerialRow>(blank, sent)))
}

/** A SKU's serial numbers in one warehouse or in all, for showing them. */
export async function getSerialGroups(goodsSn: string, storehouseId?: number) {
  const params = { goodsSn, storehouseId: storehouseId ?? '' }
  return toSerialGroups(
    accepted(await diraServices.post<SerialReply>(SERIAL_NOS, undefined, { params })),
  )
}

/** The same for the editor, which the back end answers by GET. */
export async function getEditedSerialGroups(goodsSn: string) {
  const reply = await diraServices.get<SerialReply>(SERIAL_NOS, { params: { goodsSn } })
  return toSerialGroups(unlessRefused(reply).object)
}
