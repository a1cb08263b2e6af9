import { dateFormat, toDayjs } from '@/foundation/core/time/dates'

/** Short, so that a narrow phone has room for the whole number beside it. */
export function recordTime({ createTime }: { createTime?: number | null }): string {
  const isThisYear = createTime && toDayjs(createTime).isSame(Date.now(), 'year')
  return dateFormat(createTime, isThisYear ? 'MM-dd hh:mm' : 'yyyy-MM-dd')
}
