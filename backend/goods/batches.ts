/*
 * Answers which batches of goods a storehouse has, as a full page, one per goods number, by batch
 * number or by production day. Each query reads through readBatches with the request's goods
 * numbers and storehouse, then narrows the result in memory and shapes it for its caller. Nothing
 * here writes stock.
 */
import { uniqueArray } from '@/foundation/core/collections/collections'
import { type Area, endpoint } from '../frame/area'
import { isSameDay } from '../frame/days'
import { ok, paging, rowsPage, sliceOf } from '../frame/replies'
import { hasStock, nextBatchSn, readBatches, toGoodsBatch } from './batchStock'

const batchEndpoints = [
  endpoint('/admin/inner/batch/getBatchGoodsStoredList.ac', ({ db, input }) => {
    const found = readBatches(
      db,
      input,
      input.list('goodsSn'),
      input.requiredNumber('storehouseId'),
    ).filter(hasStock)
    // Paging comes after the stock filter, so the total counts the same batches that the pages
    // show.
    const page = paging(input.number('page'), input.number('pageSize'))
    return rowsPage(sliceOf(found, page), found.length, page)
  }),

  endpoint('/admin/inner/batch/getEarliestBatchGoodsStoredList.ac', ({ db, input }) => {
    const all = readBatches(
      db,
      input,
      input.list('lstGoodsSn'),
      input.requiredNumber('storehouseId'),
    )
    // The filter runs before the reduction by goodsSn, or a batch without stock could stand in for
    // its goods and hide one that has some.
    return ok(
      uniqueArray(all.filter(hasStock), 'goodsSn').map(({ expiredWarning, ...batch }) => batch),
    )
  }),

  endpoint('/admin/inner/batch/batchQueryGoodsBatch.ac', ({ db, input }) => {
    // Read as one number, although the goods and batch numbers beside it are lists.
    const storehouseId = input.requiredNumber('lstStorehouseId')
    const batchSns = new Set(input.list('lstBatchSn'))
    const all = readBatches(db, input, input.list('lstGoodsSn'), storehouseId)
    return ok({
      lstGoodsBatch: all.filter((batch) => batchSns.has(batch.batchSn)).map(toGoodsBatch),
    })
  }),

  endpoint('/admin/inner/batch/queryGoodsBatch.ac', ({ db, input }) => {
    const day = input.requiredNumber('produceDate')
    const all = readBatches(db, input, input.list('goodsSn'), input.requiredNumber('storehouseId'))
    // A batch without a production date matches no day.
    const ofDay = all.filter(({ produceDate }) => produceDate && isSameDay(day, produceDate))
    return ok({ goodsBatch: ofDay.map(toGoodsBatch).map(({ goodsSn, status, ...batch }) => batch) })
  }),

  endpoint('/admin/inner/batch/generatorOneBatchSn.ac', ({ db }) => ok(nextBatchSn(db))),
]

/** The batches that a document's lines can take. */
export const batchesArea: Area = {
  settings: {
    defaultEarliestBatchForOrder: 1,
    isSupportBatchStoreDeductionDraftOrder: 0,
    batchSnGenerator: { enable: 0, prefix: 'PC', length: 8 },
    unitConversionEnabled: 1,
  },
  endpoints: batchEndpoints,
}
