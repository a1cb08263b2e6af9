import { accepted, diraServices, type Envelope, type SaveTicket } from '@/foundation/core/http'
import type { CountedLine } from '../types/list'
import { getSNListArray } from '../rules/serialNos'
import type { SerialRow, SkuStock, StockCount } from '../types'

const CONFIRMED = 1
const STOCK_COUNT = 2

/** The stock of every SKU of a goods item, in the warehouses that have ever held it. */
export async function getSpuStock(spuId: number): Promise<SkuStock[]> {
  const reply = await diraServices.get<Envelope<{ goodsStoreHouoseDTOList?: SkuStock[] }>>(
    '/admin/inner/v2/goods/getSpuStored.ac',
    { params: { spuId } },
  )
  return accepted(reply).goodsStoreHouoseDTOList ?? []
}

/** Sets stock to the counted numbers. Each warehouse among them gets a count document. */
export async function batchUpdateStoredNumber(counts: StockCount[], ticket: SaveTicket) {
  const path = '/admin/inner/storehouse/batchUpdateStoredNumber.ac'
  accepted(await diraServices.post<Envelope>(path, counts, { ticket, ignoreError: true }))
}

export async function getGoodsStoredCount(storehouseId: number, goodsSn: string): Promise<number> {
  const goodsStoredVO = JSON.stringify({ storehouseId, goodsSn })
  const path = '/admin/inner/storehouse/getGoodsStoredCount.ac'
  // The reply is the bare quantity, and has an envelope only to say no.
  const reply = await diraServices.postEncode<number | Envelope<number>>(path, { goodsStoredVO })
  return Number(typeof reply === 'object' ? accepted(reply) : reply)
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

export async function getSerialGroups(goodsSn: string) {
  const reply = await diraServices.get<Envelope<SerialRow[] | undefined>>(
    '/admin/inner/goods/goodssn/goodsSnListJSON.ac',
    { params: { goodsSn } },
  )
  return getSNListArray(accepted(reply) ?? [])
}
