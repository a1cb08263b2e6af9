import { cut } from '@/foundation/core/numbers/exact'
import { HOUR } from '@/foundation/core/time/clock'
import type { GoodsBatch, LineBatch, StoredBatch } from '../../types/batches'

export const EXPIRE_STATE = { expired: 0, normal: 1, nearExpiry: 2 } as const
type ExpireState = (typeof EXPIRE_STATE)[keyof typeof EXPIRE_STATE]

export function expireState(
  { expireDate, expiredWarning }: Pick<StoredBatch, 'expireDate' | 'expiredWarning'>,
  now: number,
): ExpireState {
  if (!expireDate) return EXPIRE_STATE.normal
  if (expireDate <= now) return EXPIRE_STATE.expired
  const hoursLeft = Math.floor((expireDate - now) / HOUR)
  return hoursLeft < (expiredWarning ?? 0) ? EXPIRE_STATE.nearExpiry : EXPIRE_STATE.normal
}

export function toLineBatch(batch: StoredBatch | GoodsBatch, places: number): LineBatch {
  const { batchSn, produceDate, expireDate, number } = batch
  const batchId = 'batchId' in batch ? batch.batchId : batch.id
  return { batchId, batchSn, produceDate, expireDate, batchSnNumber: cut(number, places) }
}

/** The batch for a warehouse that does not know it: it is created there by its number. */
export const asNewBatch = (batch: LineBatch): LineBatch => ({
  ...batch,
  batchId: undefined,
  batchSnNumber: 0,
})

export type BatchDate = 'produceDate' | 'expireDate'

type BatchDates = Pick<LineBatch, BatchDate>

/**
 * Either date gives the other, by the goods' shelf life in hours. Without one nobody knows when they
 * expire, and they count as made on the day that they expire until somebody enters another.
 */
export function datesFrom(
  picked: BatchDate,
  time: number,
  { produceDate, expireDate }: BatchDates,
  shelfLife?: number,
): BatchDates & { produceDate: number } {
  const span = Math.round((shelfLife ?? 0) * HOUR)
  if (picked === 'produceDate') {
    return { produceDate: time, expireDate: span ? time + span : expireDate }
  }
  const isEntered = !span && produceDate && produceDate !== expireDate
  return { produceDate: isEntered ? produceDate : time - span, expireDate: time }
}
