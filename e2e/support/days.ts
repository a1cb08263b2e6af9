import { wallClock } from '../../backend/frame/days'

/** The day that lies so many days after the shop's today. The tests' own clock may still show yesterday. */
export const shopDay = (after = 0) => wallClock().add(after, 'day').startOf('day')

export const DAY_FORMAT = 'YYYY-MM-DD'
