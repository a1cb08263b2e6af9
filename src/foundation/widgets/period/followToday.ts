import { type Ref, watch } from 'vue'
import { useScreen } from '@/foundation/platform'
import { whenDayMayBeNew } from './newDay'
import { asOfToday, type OpenPeriod } from './period'

/** What is listed as "今天" must not be yesterday's. */
export function followToday<Span extends OpenPeriod>(
  read: () => Span | undefined,
  write: (period: Span) => unknown,
): void {
  const screen = useScreen()

  function follow() {
    const period = screen.isShown.value ? read() : undefined
    const now = period && asOfToday(period)
    if (now && now !== period) write(now)
  }
  watch(read, follow)
  whenDayMayBeNew(follow)
}

/** For a list whose period is one of its filters, and is shown by no `PeriodButton`. */
export function followTodayIn<Span extends OpenPeriod>(filters: {
  values: Readonly<Ref<{ period?: Span }>>
  set(change: { period: NoInfer<Span> }): void
}): void {
  followToday(
    () => filters.values.value.period,
    (period) => filters.set({ period }),
  )
}
