import { onScopeDispose, type Ref, shallowRef, watch } from 'vue'
import { getDayEnd } from '@/foundation/core/time/dates'
import { useScreen } from '@/foundation/platform'
import { pluginProxy } from '@/foundation/plugins'
import { asOfToday, type OpenPeriod, presetPeriod } from './period'

const MINUTE_MS = 60_000

/** Until midnight, but a minute at most: timers stand still while a phone sleeps. */
const untilNextLook = () => Math.min(MINUTE_MS, getDayEnd(Date.now()).getTime() + 1 - Date.now())

/** The app stays open over night, and what is listed as "今天" must not be yesterday's. */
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
  screen.onReturn(follow)
  onScopeDispose(pluginProxy.app.onResume(follow))

  // She may also be at work at midnight.
  let timer = setTimeout(look, untilNextLook())
  function look() {
    follow()
    timer = setTimeout(look, untilNextLook())
  }
  onScopeDispose(() => clearTimeout(timer))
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

/** For figures of today, which would otherwise be yesterday's in the morning. */
export function onNewDay(load: () => unknown): void {
  const day = shallowRef(presetPeriod('today'))
  followToday(
    () => day.value,
    (now) => (day.value = now),
  )
  watch(day, () => load())
}
