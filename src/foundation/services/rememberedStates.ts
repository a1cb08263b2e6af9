import dayjs from 'dayjs'
import { isRecord, localStore } from '@/foundation/core/keyValueStore'

const PUSH_DAY_BEGINS_AT = 5

/** Whether a screen has fetched its own push today. Asking counts as fetching it. */
export function isPush(screenKey: string, now = Date.now()): boolean {
  const key = `isPush-${screenKey}`
  const period = localStore.getJson(key, isRecord)
  if (Number(period?.startTime) <= now && now < Number(period?.endTime)) return true
  const start = dayjs(now).startOf('day').hour(PUSH_DAY_BEGINS_AT)
  localStore.setJson(key, { startTime: start.valueOf(), endTime: start.add(1, 'day').valueOf() })
  return false
}

/** Lets the next document open, and print, in its own order of lines. */
export const clearLocalSortInfo = () => localStore.remove('localSortInfo')
