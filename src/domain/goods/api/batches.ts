import { setting } from '@/domain/company/settings'
import {
  accepted,
  diraServices,
  type Envelope,
  pageOf,
  type RowsPage,
  unlessRefused,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import type { BatchPlace, GoodsBatch, StoredBatch } from '../types/batches'

const PAGE_SIZE = 200

/** Asks for stock less what other drafts hold, where the company counts that way. */
export function draftStockQuery(ordersSn: string | undefined) {
  if (!setting('isSupportBatchStoreDeductionDraftOrder') || !setting('goodsBatchEnable')) return {}
  return { reduceDraftInventoryFlag: true, ignoreReduceOrdersSn: ordersSn }
}

function placeQuery({ storehouseId = -1, ordersSn, isForSale }: BatchPlace) {
  return { storehouseId, ...(isForSale && draftStockQuery(ordersSn)) }
}

const toStoredBatch =
  ({ storehouseId = -1 }: BatchPlace) =>
  (sent: Sent<StoredBatch>) =>
    filled<StoredBatch>({ batchId: 0, batchSn: '', goodsSn: '', storehouseId, number: 0 }, sent)

const toGoodsBatch = (sent: Sent<GoodsBatch>) =>
  filled<GoodsBatch>({ id: 0, batchSn: '', number: 0 }, sent)

interface BatchSearch {
  goodsSn: string
  /** Any part of a number. */
  batchSn: string
  page: number
  /** Also those without stock, which then come last. */
  zeroNumber?: boolean
}

/** The SKU's batches that have stock, the earliest first. */
export async function getBatchGoodsStoredList(
  { goodsSn, batchSn, page, zeroNumber }: BatchSearch,
  place: BatchPlace,
): Promise<RowsPage<StoredBatch>> {
  const query = {
    goodsSn,
    page,
    pageSize: PAGE_SIZE,
    ordersSn: place.ordersSn,
    ...placeQuery(place),
    ...(zeroNumber && { zeroNumber: 1, sidx: 'number', sord: 'desc' }),
  }
  const path = '/admin/inner/batch/getBatchGoodsStoredList.ac'
  const reply = unlessRefused(await diraServices.post<RowsPage<StoredBatch>>(path, query))
  // The back end searches for one text at a time, and finds it in any part of a goods number. It also
  // lists batches that were sold beyond their stock, from which nothing can be taken.
  const isWanted = (batch: StoredBatch) =>
    batch.goodsSn === goodsSn &&
    (zeroNumber || batch.number > 0) &&
    batch.batchSn.toLowerCase().includes(batchSn.toLowerCase())
  const { rows, total } = pageOf(reply, toStoredBatch(place))
  return { rows: rows.filter(isWanted), page, total }
}

/** For each of these SKUs that has one, the earliest batch with stock. */
export async function getEarliestBatchGoodsStoredList(lstGoodsSn: string[], place: BatchPlace) {
  const reply = await diraServices.post<Envelope<StoredBatch[]>>(
    '/admin/inner/batch/getEarliestBatchGoodsStoredList.ac',
    { lstGoodsSn, ...placeQuery(place) },
  )
  return (accepted(reply) ?? []).map(toStoredBatch(place))
}

/** The batches of these SKUs that bear one of these numbers. */
export async function batchQueryGoodsBatch(
  wanted: { lstGoodsSn: string[]; lstBatchSn: string[] },
  place: BatchPlace,
) {
  const { storehouseId, ...query } = placeQuery(place)
  const reply = await diraServices.post<Envelope<{ lstGoodsBatch: GoodsBatch[] }>>(
    '/admin/inner/batch/batchQueryGoodsBatch.ac',
    { ...wanted, ...query, lstStorehouseId: [storehouseId] },
  )
  return (accepted(reply)?.lstGoodsBatch ?? []).map(toGoodsBatch)
}

/** The SKU's batches that were produced on this day. */
export async function queryGoodsBatch(goodsSn: string, produceDate: number, place: BatchPlace) {
  const reply = await diraServices.post<Envelope<{ goodsBatch: GoodsBatch[] }>>(
    '/admin/inner/batch/queryGoodsBatch.ac',
    { goodsSn, produceDate, page: 1, ...placeQuery(place) },
  )
  return (accepted(reply)?.goodsBatch ?? []).map(toGoodsBatch)
}

/** The next batch number in the company's own format. */
export async function generatorOneBatchSn(goodsSn: string) {
  const path = '/admin/inner/batch/generatorOneBatchSn.ac'
  return accepted(await diraServices.post<Envelope<string>>(path, { goodsSn })) ?? ''
}
