/*
 * Holds the period and employees of a revenue tab and derives the query from them. Each call of
 * `useRevenue` creates its own refs, so tabs do not share choices.
 */
import { computed, shallowRef } from 'vue'
import type { Saler } from '@/domain/company/types'
import { validateDate } from '@/foundation/core/time/periods'
import { type Period, type PeriodRules, presetPeriod } from '@/foundation/widgets'
import { TIME_PERIODS } from '../timePeriods'
import type { RevenueQuery } from './types'

export const REVENUE_PERIODS: PeriodRules = {
  presets: Object.values(TIME_PERIODS),
  untilToday: true,
  maxDays: Infinity,
  // Returns undefined for a valid day, otherwise the message. `validateDate` says 'start' where
  // the picker says 'begin'.
  refuse(moved, day, { begin, end }) {
    const verdict = validateDate(moved === 'begin' ? 'start' : 'end', day, begin, end)
    return verdict.valid ? undefined : verdict.message
  },
}

/** Each tab has a period and employees of its own. */
export function useRevenue() {
  const period = shallowRef<Period>(presetPeriod('today'))
  const employees = shallowRef<readonly Saler[]>([])
  // The refs are shallow: replace the employee array, as a push would not update this.
  const query = computed<RevenueQuery>(() => ({
    beginTime: period.value.begin,
    endTime: period.value.end,
    userIds: employees.value.map(({ val }) => val),
  }))
  return { period, employees, query }
}
