/*
 * Finds batches with their stock per warehouse, and draws sums and a count of expiring goods from
 * them. `findPlaces` settles which pairs of batch and warehouse match the request, and
 * `readBatches` works out how much each holds. `searchBatches` brings the two together, then
 * filters and sorts. `countExpiringGoods` starts from that same search, so the request's filters
 * apply to it too.
 */
import {
  BATCH_GOODS_STATE,
  type BatchSums,
  type ListedBatch,
  type StoredBatch,
} from '@/domain/goods/types/batches'
import { add } from '../../books/amounts'
import { seenStorehouse, stockWithin } from '../../books/scope'
import type { Call } from '../../frame/area'
import { hasStock, readBatches } from './batchStock'
import { goodsHoldWords, goodsWords } from '../goodsWords'

const HOUR = 60 * 60 * 1000
const SORT_KEYS = ['number', 'produceDate', 'expireDate'] as const

/**
 * `expiredWarning` is in hours: with a warning of 48, a batch with 30 hours left is near expiry,
 * and one with 0 left is expired. A batch without an expiry date never expires. The defaults stand
 * in for undefined only; a null date would count as 0 and so as expired, which is why
 * `readBatches` turns nulls into undefined.
 */
function stateOf({ expireDate = Infinity, expiredWarning = 0 }: StoredBatch): number {
  const hoursLeft = (expireDate - Date.now()) / HOUR
  if (hoursLeft <= 0) return BATCH_GOODS_STATE.expired
  return hoursLeft < expiredWarning ? BATCH_GOODS_STATE.nearExpiry : BATCH_GOODS_STATE.normal
}

export const isExpired = (batch: StoredBatch) => stateOf(batch) === BATCH_GOODS_STATE.expired

type Place = Omit<ListedBatch, 'batchSn' | 'number'>

/** Each batch with each warehouse that has held it. A pick-up time is that of a sale from it. */
function findPlaces(call: Call): Place[] {
  const { db, input, user } = call
  const storehouseId = input.number('storehouseId')
  // Starting from `stockMoves` leaves out warehouses that the batch never passed through, and the
  // grouping folds its many moves into one row. A missing warehouse or missing dates switch their
  // condition off, and one of the two dates is enough to switch the period on.
  const sql = `
    SELECT batchId, storehouseId, goodsSn, goods.name AS goodsName, unit, goods.shelfLife,
      shelfLifeType, storehouses.name AS storehouseName
    FROM stockMoves JOIN batches ON batches.id = batchId JOIN goods ON goods.id = batches.goodsId
    JOIN spus ON spus.id = spuId JOIN storehouses ON storehouses.id = storehouseId
    WHERE storehouseId = coalesce(:storehouseId, storehouseId) AND ${stockWithin(user.scope.stock)}
      AND ${goodsHoldWords(`:batchSn != '' AND instr(lower(batchSn), lower(:batchSn))`)}
      AND (coalesce(:begin, :end) IS NULL OR documentId IN (SELECT id FROM documents
        WHERE pickUpTime BETWEEN coalesce(:begin, 0) AND coalesce(:end, pickUpTime)))
    GROUP BY batchId, storehouseId`
  return db.all<Place>(sql, {
    ...goodsWords(input),
    storehouseId: storehouseId && seenStorehouse(call, storehouseId),
    batchSn: input.text('searchBatchSn'),
    begin: input.number('beginPickUpTime'),
    end: input.number('endPickUpTime'),
  })
}

/** The earliest first, unless another order is asked for. */
export function searchBatches(call: Call): ListedBatch[] {
  const { db, input } = call
  const places = findPlaces(call)
  // `readBatches` answers for one warehouse at a time, hence the round per warehouse.
  const found = [...new Set(places.map((place) => place.storehouseId))].flatMap((storehouseId) => {
    const here = places.filter((place) => place.storehouseId === storehouseId)
    const byBatch = new Map(here.map((place) => [place.batchId, place]))
    const goodsSns = here.map((place) => place.goodsSn)
    return readBatches(db, input, goodsSns, storehouseId).flatMap((batch) => {
      // `readBatches` returns all batches of these SKUs, also those that the search did not match;
      // they have no place here and drop out.
      const place = byBatch.get(batch.batchId)
      return place ? { ...place, ...batch } : []
    })
  })
  const state = input.number('batchGoodsState')
  const key = SORT_KEYS.find((known) => known === input.text('sidx')) ?? 'produceDate'
  // A batch without the date counts as the latest: last in rising order, first in falling order.
  const figure = (batch: StoredBatch) => batch[key] ?? Number.MAX_SAFE_INTEGER
  const way = input.text('sord') === 'desc' ? -1 : 1
  // Just an exact 0 is dropped here. An oversold batch has a negative number and stays.
  return found
    .filter((batch) => input.flag('zeroNumber') || batch.number !== 0)
    .filter((batch) => !state || stateOf(batch) === state)
    .sort((a, b) => way * (figure(a) - figure(b)))
}

export function sumBatches(batches: StoredBatch[]): BatchSums {
  // Without a state all batches count. Batches of 5 normal, 3 near expiry and 2 expired give 3, 2
  // and 10.
  const sumOf = (state?: number) =>
    add(...batches.filter((one) => !state || stateOf(one) === state).map((one) => one.number))
  return {
    warningBatchStoredSum: sumOf(BATCH_GOODS_STATE.nearExpiry),
    expireBatchStoredSum: sumOf(BATCH_GOODS_STATE.expired),
    batchStoredSum: sumOf(),
  }
}

/** Goods of which a batch in stock is expired or about to. */
export function countExpiringGoods(call: Call): number {
  // Two expiring batches of one SKU, or one batch in two warehouses, count once.
  const expiring = searchBatches(call).filter(
    (batch) => hasStock(batch) && stateOf(batch) !== BATCH_GOODS_STATE.normal,
  )
  return new Set(expiring.map(({ goodsSn }) => goodsSn)).size
}
