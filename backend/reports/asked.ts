import type { Call } from '../frame/area'
import { readTime } from '../frame/days'

/** The periods of these requests end with the last moment that belongs to them. */
export function askedDays({ input }: Call) {
  const end = readTime(input, 'endTime')
  return { begin: readTime(input, 'beginTime') ?? 0, end: end && end + 1 }
}

/** A JSON list for SQL. None means everybody. */
export function askedStaff({ input }: Call): string | undefined {
  const userIds = input.list('userIds').map(Number)
  return userIds.length > 0 ? JSON.stringify(userIds) : undefined
}
