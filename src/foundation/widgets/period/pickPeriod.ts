import { defineWindow } from '@/foundation/platform'
import type { OpenPeriod, Period, PeriodRules } from './period'

const openPeriodWindow = defineWindow(() => import('./PeriodWindow.vue'))

/** Answers `{ period }`, in which no period means all time, or nothing when it was dismissed. */
export function pickPeriod<Span extends OpenPeriod = Period>(
  period?: Span,
  rules: PeriodRules = {},
) {
  // An end is missing only under `openEnded`, whose callers hold an `OpenPeriod`.
  return openPeriodWindow({ period, rules }) as Promise<{ period?: Span } | undefined>
}
