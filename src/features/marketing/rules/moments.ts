import { getDayBegin } from '@/foundation/core/time/dates'

const timeOfDay = (time: number) => time - getDayBegin(time).getTime()

/** The picked day, at the time of day that it had. */
export const onDay = (time: number, picked: number) =>
  getDayBegin(picked).getTime() + timeOfDay(time)

/** The same day, at the picked time. */
export const atTimeOfDay = (time: number, picked: number) =>
  getDayBegin(time).getTime() + timeOfDay(picked)
