/*
 * Keeps chosen days in the persistent cache as JSON, one entry per key, and reads them back as a
 * period.
 */
import { lruPersistCache } from '@/foundation/core/lruPersistCache'
import { isRecord } from '@/foundation/core/keyValueStore'
import { type OpenPeriod, presetOf } from '@/foundation/widgets'
import { ANY_DAYS } from './stockReports'
import { handedPeriod } from './timePeriods'

type Condition = `${'outStore' | 'inStore' | 'goodsSummary'}QueryCondition`

export function keepDays(key: Condition, { begin, end }: OpenPeriod) {
  const condition = { timePeriod: 'other', beginTime: begin, endTime: end }
  lruPersistCache.put(key, JSON.stringify(condition))
}

/** Only days that were chosen by their dates are kept, until others are. */
export const keepChosenDays = (key: Condition) => (period: OpenPeriod) => {
  // A period that lacks an end leaves the earlier entry untouched.
  if (period.begin && period.end && !presetOf(period, ANY_DAYS.presets)) keepDays(key, period)
}

export function lastDays(key: Condition): OpenPeriod | undefined {
  // Where nothing is kept, the text 'null' is parsed to null, which is no record, so the caller
  // gets undefined.
  const kept: unknown = JSON.parse(lruPersistCache.get(key) ?? 'null')
  return isRecord(kept) ? handedPeriod(kept) : undefined
}
