import { sumBy } from '@/foundation/core/numbers/exact'
import type { DayOfOrders } from '../settingsTypes'

/** Of all days, and of the last one, which is today. */
export function orderFigures(days: readonly DayOfOrders[]) {
  const today = days[days.length - 1]
  return {
    ordersNumber: Number(sumBy(days, ({ number }) => number)),
    ordersAmount: Number(sumBy(days, ({ amount }) => amount)),
    todayOrdersNumber: today?.number ?? 0,
    todayOrdersAmount: today?.amount ?? 0,
  }
}

const CHINA_OFFSET_MS = 8 * 60 * 60 * 1000
const HAS_ZONE = /(Z|[+-]\d\d:?\d\d)$/

/** The maker writes its times as China's clocks show them, wherever this phone is. */
export function isStillRunning(endTime: string | undefined, now: number): boolean {
  const text = (endTime ?? '').trim().replace(/[ ](?=\d\d:)/, 'T')
  const isDate = text.length <= 10
  const end = Date.parse(isDate || HAS_ZONE.test(text) ? text : `${text}Z`) - CHINA_OFFSET_MS
  return now <= end
}
