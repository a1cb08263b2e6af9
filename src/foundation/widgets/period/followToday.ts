import { onScopeDispose, shallowRef, watch } from 'vue'
import { useScreen } from '@/foundation/platform'
import { pluginProxy } from '@/foundation/plugins'
import { asOfToday, type OpenPeriod, presetPeriod } from './period'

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
}

/** For figures of today, which would otherwise be yesterday's in the morning. */
export function onNewDay(load: () => unknown): void {
  const day = shallowRef(presetPeriod('today'))
  followToday(
    () => day.value,
    (now) => (day.value = now),
  )
  watch(day, load)
}
