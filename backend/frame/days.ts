import dayjs from 'dayjs'
import type { Input } from './input'
import { refuse } from './replies'

/**
 * A time arrives as ISO text with its zone, as wall time in Beijing, or as the device's own time.
 * The device is this machine.
 */
export function readTime(input: Input, name: string, zone?: '+08:00'): number | undefined {
  const text = input.text(name)
  if (!text) return undefined
  const time = dayjs(zone ? new Date(text.replace(' ', 'T') + zone) : text)
  return time.isValid() ? time.valueOf() : refuse(`参数 ${name} 不正确`)
}

/** For `IN_PERIOD`. The end is the first moment that does not belong to it. */
export function periodOf(begin = 0, end = Number.MAX_SAFE_INTEGER) {
  // An order that is dated ahead is owed already, so a period that reaches today holds it.
  return { begin, end: end > Date.now() ? Number.MAX_SAFE_INTEGER : end }
}

export const readPeriod = (input: Input) =>
  periodOf(readTime(input, 'createTimeBegin'), readTime(input, 'createTimeEnd'))

export const IN_PERIOD = 'businessTime >= :begin AND businessTime < :end'
