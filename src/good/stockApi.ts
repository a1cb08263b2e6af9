import { accepted, diraServices, type Envelope, type SaveTicket } from '@/core/http'
import { getSNListArray } from './rules/serialNos'
import type { SerialRow, SkuStock, StockCount } from './types'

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

export async function getSerialGroups(goodsSn: string) {
  const reply = await diraServices.get<Envelope<SerialRow[] | undefined>>(
    '/admin/inner/goods/goodssn/goodsSnListJSON.ac',
    { params: { goodsSn } },
  )
  return getSNListArray(accepted(reply) ?? [])
}
