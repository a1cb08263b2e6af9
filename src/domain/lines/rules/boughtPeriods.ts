import {
  dateFormat,
  type DateLike,
  getDayBegin,
  getDayEnd,
  toDayjs,
} from '@/foundation/core/time/dates'

export interface BoughtPeriod {
  begin: number
  end: number
  /** Only a period that was counted from a moment has a name of its own. */
  text?: string
}

/** Calendar months back from this very moment. A month too short ends at its last day. */
export function lastMonths({ text, months }: { text: string; months: number }, now: number) {
  return { text, begin: toDayjs(now).subtract(months, 'month').valueOf(), end: now }
}

/** The same for the list of goods items, where a day that the earlier month lacks runs over into the next. */
export function runningMonths({ months }: { months: number }, now: number) {
  const begin = new Date(now)
  begin.setMonth(begin.getMonth() - months)
  return { begin: begin.getTime(), end: now }
}

/** The periods on offer for what a client has bought. A month too short ends at its last day. */
export function boughtPeriods(now: DateLike): { text: string; period?: BoughtPeriod }[] {
  const since = (count: number, unit: 'day' | 'month') => ({
    begin: getDayBegin(toDayjs(now).subtract(count, unit).valueOf()).getTime(),
    end: getDayEnd(now).getTime(),
  })
  return [
    { text: '不限时间' },
    { text: '近30天', period: since(30, 'day') },
    { text: '近3个月', period: since(3, 'month') },
    { text: '近一年', period: since(12, 'month') },
  ]
}

/** Days that equal a period on offer go by its name. */
export function boughtPeriodText(period: BoughtPeriod | undefined, now: DateLike): string {
  if (period?.text) return period.text
  const offered = boughtPeriods(now).find(
    (other) => other.period?.begin === period?.begin && other.period?.end === period?.end,
  )
  return (
    offered?.text ?? [period?.begin, period?.end].map((day) => dateFormat(day, 'MM/dd')).join('-')
  )
}
