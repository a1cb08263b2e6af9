import { defineWindow } from '@/foundation/platform'
import type { Period, PeriodRules } from './period'

const openPeriodWindow = defineWindow(() => import('./PeriodWindow.vue'))

/** Answers `{ period }`, in which no period means all time, or nothing when it was dismissed. */
export function pickPeriod(period?: Period, rules: PeriodRules = {}) {
  return openPeriodWindow({ period, rules })
}
