/*
 * Answers requests about batches: searching and summing them, choosing one for a document's line,
 * and handing out a new number. The list and the sums run the same search, so they agree on what
 * was asked for. The endpoints for lines read one warehouse through `readBatches` and narrow the
 * result in memory.
 */
import { uniqueArray } from '@/foundation/core/collections/collections'
import { askedStorehouse } from '../../books/scope'
import { type Area, endpoint } from '../../frame/area'
import { isSameDay } from '../../frame/days'
import { ok, paging, rowsPage, sliceOf } from '../../frame/replies'
import { isExpired, searchBatches, sumBatches } from './batchSearch'
import { hasStock, nextBatchSn, readBatches, toGoodsBatch } from './batchStock'

const batchEndpoints = [
  endpoint('/admin/inner/batch/getBatchGoodsStoredList.ac', (call) => {
    // The whole search runs before the page is cut, since the reply also needs the total.
    const found = searchBatches(call)
    const page = paging(call.input.number('page'), call.input.number('pageSize'))
    return rowsPage(sliceOf(found, page), found.length, page)
  }),

  endpoint('/admin/inner/batch/getBatchGoodsStoredSumData.ac', 'goodsStoredView', (call) =>
    ok(sumBatches(searchBatches(call))),
  ),

  endpoint('/admin/inner/batch/getEarliestBatchGoodsStoredList.ac', (call) => {
    const { db, input } = call
    // `readBatches` sorts by production date, and the sort below is stable, so the expired batches
    // move to the back without losing that order. `uniqueArray` then has to keep the first of each
    // SKU. With March expired and April not, April is offered; with both expired, March.
    const all = readBatches(db, input, input.list('lstGoodsSn'), askedStorehouse(call))
    // Nobody is to sell expired goods without having chosen them, as long as there are others.
    const offered = all
      .filter(hasStock)
      .sort((one, other) => Number(isExpired(one)) - Number(isExpired(other)))
    return ok(uniqueArray(offered, 'goodsSn').map(({ expiredWarning, ...batch }) => batch))
  }),

  endpoint('/admin/inner/batch/batchQueryGoodsBatch.ac', (call) => {
    const { db, input } = call
    const storehouseId = askedStorehouse(call, 'lstStorehouseId')
    // Numbers and SKUs are two separate lists, so a batch number is looked for in all of the asked
    // SKUs.
    const batchSns = new Set(input.list('lstBatchSn'))
    const all = readBatches(db, input, input.list('lstGoodsSn'), storehouseId)
    return ok({
      lstGoodsBatch: all.filter((batch) => batchSns.has(batch.batchSn)).map(toGoodsBatch),
    })
  }),

  endpoint('/admin/inner/batch/queryGoodsBatch.ac', (call) => {
    const { db, input } = call
    const day = input.requiredNumber('produceDate')
    const all = readBatches(db, input, input.list('goodsSn'), askedStorehouse(call))
    // The time of day does not matter, and a batch without a production date never matches.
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
