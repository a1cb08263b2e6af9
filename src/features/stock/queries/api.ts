/*
 * Posts the stock, batch and serial number queries and shapes the replies for their lists. Page
 * requests send the filters with a page number, pass the reply through `unlessRefused` and fill
 * each row from a blank one, so that the screens can rely on the fields their types require. Flow
 * rows also get a key by their place, and the sums are fetched apart from the pages.
 */
import type { BatchSums } from '@/domain/goods/types/batches'
import {
  diraServices,
  type Envelope,
  pageOf,
  type RowsPage,
  unlessRefused,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import type {
  BatchMovement,
  BatchStockRow,
  Movement,
  SerialMovement,
  StockRow,
  StockSummary,
} from './types'

/**
 * The blank must hold every required field of `Row`, which the compiler checks; optional fields
 * may stay missing after the filling.
 */
async function postForPage<Row extends object>(path: string, body: object, blank: Row) {
  const reply = await diraServices.post<RowsPage<Row>>(`/admin/inner/${path}.ac`, body)
  return pageOf(unlessRefused(reply), (sent: Sent<Row>) => filled<Row>(blank, sent))
}

const BLANK_STOCK: StockRow = {
  goodsId: 0,
  goodsSn: '',
  goodsName: '',
  specs: '',
  imgUrl: '',
  unit: '',
  storageLocationNames: [],
  serialnoEnable: 0,
  batchEnable: 0,
}

/**
 * `page` comes after the spread, so a page left in the query cannot override the one asked for.
 */
export const getStockPage = (page: number, query: object) =>
  postForPage('storehouse/goodsStoredListJSON', { ...query, page }, BLANK_STOCK)

export const getWarningPage = (page: number, query: object) =>
  postForPage('storehouse/goodsStoredWarnListJSON', { ...query, page }, BLANK_STOCK)

export async function getStockSummary(query: object) {
  const path = '/admin/inner/storehouse/getGoodsStoredSumData.ac'
  const reply = unlessRefused(await diraServices.post<StockSummary>(path, query))
  // Turns null into undefined and leaves a total of 0 as it is, so a missing total can be told
  // from an empty stock. The fields are read from the reply itself, whereas the batch sums lie
  // under `object`.
  return {
    totalQuantity: reply.totalQuantity ?? undefined,
    totalCost: reply.totalPurchaseAmount ?? undefined,
  }
}

const PAGE_SIZE = 20

const BLANK_BATCH: BatchStockRow = {
  batchId: 0,
  batchSn: '',
  goodsSn: '',
  goodsName: '',
  unit: '',
  storehouseId: 0,
  storehouseName: '',
}

export const getBatchStockPage = (page: number, query: object) =>
  postForPage('batch/getBatchGoodsStoredList', { ...query, page, pageSize: PAGE_SIZE }, BLANK_BATCH)

export async function getBatchSums(query: object) {
  const reply = await diraServices.post<Envelope<BatchSums>>(
    '/admin/inner/batch/getBatchGoodsStoredSumData.ac',
    { ...query, page: 1, pageSize: PAGE_SIZE },
  )
  // Sums missing from the reply become 0 here, unlike in `getStockSummary`, where they stay
  // undefined.
  const none = { warningBatchStoredSum: 0, expireBatchStoredSum: 0, batchStoredSum: 0 }
  return filled<BatchSums>(none, unlessRefused(reply).object)
}

/**
 * The fields that batch and serial number movements share; each query spreads it and adds its own,
 * so the constant itself is not changed.
 */
export const BLANK_MOVEMENT: Movement = {
  ordersSn: '',
  businessItemName: '',
  goodsName: '',
  goodsSn: '',
  storehouseName: '',
}

/** Gives each row a key by its place, as the cloud is not known to send an id. */
export const keyed = <Row>({ rows, ...found }: RowsPage<Row>, page: number) => ({
  ...found,
  rows: rows.map((row, place) => ({ ...row, key: `${page}-${place}` })),
})

/**
 * The third row of page 2 gets the key 2-2, as places count from 0. The page must be the one
 * requested, or rows of different pages would share keys.
 */
export async function getBatchFlowPage(page: number, query: object) {
  const blank: BatchMovement = { ...BLANK_MOVEMENT, batchSn: '', unit: '' }
  const body = { ...query, page, pageSize: PAGE_SIZE }
  return keyed(await postForPage('batch/getBatchGoodsStoredRecordList', body, blank), page)
}

/**
 * `number` is optional in the row and absent from the blank, so a batch without a quantity is not
 * shown as having 0.
 */
export const getGoodsBatchPage = (page: number, place: { storehouseId: number; goodsSn: string }) =>
  postForPage<Pick<BatchStockRow, 'batchSn' | 'number'>>(
    'batch/queryGoodsBatchPage',
    { ...place, page, pageSize: PAGE_SIZE },
    { batchSn: '' },
  )

/**
 * Repeats the steps of `postForPage` because this request goes out through `postEncode`, and it
 * sends no page size.
 */
export async function getSerialNoPage(page: number, query: object) {
  const reply = await diraServices.postEncode<RowsPage<SerialMovement>>(
    '/admin/inner/goods/goodssn/goodsSnRecordListJSON.ac',
    { ...query, page },
  )
  const blank: SerialMovement = { ...BLANK_MOVEMENT, serialNo: '' }
  return keyed(
    pageOf(unlessRefused(reply), (sent) => filled<SerialMovement>(blank, sent)),
    page,
  )
}
