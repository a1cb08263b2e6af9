import { setting } from '@/domain/company/settings'
import { getUserAccResource } from '@/foundation/core/appContext'
import { toDayjs } from '@/foundation/core/time/dates'
import { toastShow } from '@/foundation/platform'
import { pickDate } from '@/foundation/widgets'
import { businessTimeRange, checkBusinessTime } from '../rules/businessTime'
import type { EditedDocument } from './types'

/** Answers another day at the present hour, if the user picks one that she may. */
export async function pickBusinessDate(
  former: number,
  { mayDateAhead = false, log }: { mayDateAhead?: boolean; log?: EditedDocument['log'] } = {},
): Promise<number | undefined> {
  const now = Date.now()
  const dating = {
    daysBack: setting('editOrderTimeEarlerLimit'),
    mayBackdate: getUserAccResource('changeBusinessTime'),
    mayDateAhead,
  }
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
