import dayjs from 'dayjs'

const DAYS_AHEAD = 30

export interface DatingRules {
  /** How far back an order may be dated. */
  daysBack: number
  mayBackdate: boolean
  mayDateAhead: boolean
}

export function businessTimeRange(now: number, rules: DatingRules) {
  return {
    earliest: dayjs(now).subtract(rules.daysBack, 'day').valueOf(),
    latest: dayjs(now)
      .add(rules.mayDateAhead ? DAYS_AHEAD : 0, 'day')
      .valueOf(),
  }
}

/** Why a picked business date cannot be taken, if so. */
export function checkBusinessTime(picked: number, now: number, rules: DatingRules) {
  const isPast = dayjs(picked).isBefore(now, 'day')
  return isPast && !rules.mayBackdate ? '没有补录权限，选择的日期必须为今天' : undefined
}
