import { isInDays } from '@/foundation/core/time/periods'

/** When this device first showed a banner, in milliseconds. */
export interface SeenBanner {
  id: number
  time: number
}

const IGNORED_AFTER_DAYS = 7

/** Of the banners that are served now: those to remember, and those that were ignored for a week. */
export function ageBanners(servedIds: number[], stored: SeenBanner[], now: number) {
  const served = servedIds.map((id) => stored.find((seen) => seen.id === id) ?? { id, time: now })
  const isFresh = ({ time }: SeenBanner) => isInDays(time, now, IGNORED_AFTER_DAYS)
  return { kept: served.filter(isFresh), ignored: served.filter((seen) => !isFresh(seen)) }
}
