import { lruPersistCache } from '@/foundation/core/accountStore'
import { isRecord } from '@/foundation/core/keyValueStore'
import { type OpenPeriod, presetOf } from '@/foundation/widgets'
import { handedPeriod } from './timePeriods'

interface Conditions {
  outStoreQueryCondition: string
  inStoreQueryCondition: string
  goodsSummaryQueryCondition: string
}

declare module '@/foundation/core/accountStore' {
  /** JSON texts: the days with which these reports open again. */
  interface PersistCacheValues extends Conditions {}
}

export function keepDays(key: keyof Conditions, { begin, end }: OpenPeriod) {
  const condition = { timePeriod: 'other', beginTime: begin, endTime: end }
  lruPersistCache.put(key, JSON.stringify(condition))
}

/** Only days that were chosen by their dates are kept, until others are. */
export const keepChosenDays = (key: keyof Conditions) => (period: OpenPeriod) => {
  if (period.begin && period.end && !presetOf(period)) keepDays(key, period)
}

export function lastDays(key: keyof Conditions): OpenPeriod | undefined {
  const kept: unknown = JSON.parse(lruPersistCache.get(key) ?? 'null')
  return isRecord(kept) ? handedPeriod(kept) : undefined
}
