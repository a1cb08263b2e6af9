import { setting } from '@/domain/company/settings'
import { accepted, diraServices, type Envelope, type RowsPage } from '@/foundation/core/http'
import type { BatchPlace, GoodsBatch, StoredBatch } from '../types/batches'

const PAGE_SIZE = 20

/** Asks for stock less what other drafts hold, where the company counts that way. */
export function draftStockQuery(ordersSn: string | undefined) {
  if (!setting('isSupportBatchStoreDeductionDraftOrder') || !setting('goodsBatchEnable')) return {}
  return { reduceDraftInventoryFlag: true, ignoreReduceOrdersSn: ordersSn }
}

function placeQuery({ storehouseId = -1, ordersSn }: BatchPlace) {
  return { storehouseId, ordersSn, ...draftStockQuery(ordersSn) }
}

/** The SKU's batches that have stock, the earliest first. `batchSn` is any part of a number. */
export function getBatchGoodsStoredList(
  search: { goodsSn: string; batchSn: string; page: number },
  place: BatchPlace,
) {
  const query = { ...search, ...placeQuery(place), pageSize: PAGE_SIZE }
  return diraServices.post<RowsPage<StoredBatch>>(
    '/admin/inner/batch/queryGoodsBatchPage.ac',
    query,
  )
}

/** For each of these SKUs that has one, the earliest batch with stock. */
export async function getEarliestBatchGoodsStoredList(lstGoodsSn: string[], place: BatchPlace) {
  return accepted(
    await diraServices.post<Envelope<StoredBatch[]>>(
      '/admin/inner/batch/getEarliestBatchGoodsStoredList.ac',
      { lstGoodsSn, ...placeQuery(place) },
    ),
  )
}

/** The batches of these SKUs that bear one of these numbers. */
export async function batchQueryGoodsBatch(
  wanted: { lstGoodsSn: string[]; lstBatchSn: string[] },
  place: BatchPlace,
) {
  const { storehouseId, ...query } = placeQuery(place)
  const reply = await diraServices.post<Envelope<{ lstGoodsBatch?: GoodsBatch[] }>>(
    '/admin/inner/batch/batchQueryGoodsBatch.ac',
    { ...wanted, ...query, lstStorehouseId: [storehouseId] },
  )
  return accepted(reply).lstGoodsBatch ?? []
}

/** The SKU's batches that were produced on this day. */
export async function queryGoodsBatch(goodsSn: string, produceDate: number, place: BatchPlace) {
  const reply = await diraServices.post<Envelope<{ goodsBatch?: GoodsBatch[] }>>(
    '/admin/inner/batch/queryGoodsBatch.ac',
    { goodsSn, produceDate, page: 1, ...placeQuery(place) },
  )
  return accepted(reply).goodsBatch ?? []
}

/** The next batch number in the company's own format. */
export async function generatorOneBatchSn(goodsSn: string) {
  const path = '/admin/inner/batch/generatorOneBatchSn.ac'
  return accepted(await diraServices.post<Envelope<string>>(path, { goodsSn }))
}
