/**
 * Turns a time, read in the device's own time zone, into a Chinese greeting and a date label.
 */
export function greetingAt(time: Date): string {
  const hour = time.getHours()
  // Evening runs past midnight: 23:00 and 03:59 both land here.
  if (hour < 4 || hour >= 18) return '晚上好'
  if (hour < 11) return '早上好'
  return hour < 13 ? '中午好' : '下午好'
}

export function dayLabel(time: Date): string {
  return `${time.getMonth() + 1}月${time.getDate()}日 星期${'日一二三四五六'[time.getDay()]}`
}
