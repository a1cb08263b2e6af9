import { setting } from '@/domain/company/settings'
import { getUserAccResource } from '@/foundation/core/appContext'
import { toDayjs } from '@/foundation/core/time/dates'
import { toastShow } from '@/foundation/platform'
import { pickDate } from '@/foundation/widgets'
import { businessTimeRange, checkBusinessTime, type DatingRules } from '../rules/businessTime'
import type { EditedDocument } from './types'

const datingRules = (mayDateAhead = false): DatingRules => ({
  daysBack: setting('editOrderTimeEarlerLimit'),
  mayBackdate: getUserAccResource('changeBusinessTime'),
  mayDateAhead,
})

/** Whether she could choose that day herself. */
function mayChooseDay(time: number): boolean {
  const dating = datingRules()
  const { earliest, latest } = businessTimeRange(Date.now(), dating)
  const isOffered = time >= toDayjs(earliest).startOf('day').valueOf() && time <= latest
  return isOffered && !checkBusinessTime(time, Date.now(), dating)
}

/**
 * What corrects a revoked document is for the same day, as its money moved on that day, unless she could not choose
 * it herself.
 */
export function dayOfCorrection({ businessTime }: { businessTime?: number }, now: number) {
  const keepsDay = !!businessTime && mayChooseDay(businessTime)
  return { businessTime: keepsDay ? businessTime : now, followsClock: !keepsDay }
}

/** Answers another day at the present hour, if the user picks one that she may. */
export async function pickBusinessDate(
  former: number,
  { mayDateAhead, log }: { mayDateAhead?: boolean; log?: EditedDocument['log'] } = {},
): Promise<number | undefined> {
  const now = Date.now()
  const dating = datingRules(mayDateAhead)
  const { earliest, latest } = businessTimeRange(now, dating)
  const limits = { minDate: toDayjs(earliest).startOf('day').valueOf(), maxDate: latest }
  const picked = await pickDate({ title: '业务日期', date: former, ...limits })
  if (!picked || toDayjs(picked).isSame(former, 'day')) return undefined
  const midnight = toDayjs(now).startOf('day').valueOf()
  const time = toDayjs(picked).startOf('day').valueOf() + (now - midnight)
  const objection = checkBusinessTime(time, now, dating)
  log?.('选择业务日期', { changeBusinessTime: dating.mayBackdate, picked: time, midnight, former })
  return objection ? void toastShow(objection) : time
}
