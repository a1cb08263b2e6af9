import { onScopeDispose } from 'vue'
import { getDayEnd } from '@/foundation/core/time/dates'
import { useScreen } from '@/foundation/platform'
import { pluginProxy } from '@/foundation/plugins'

const MINUTE_MS = 60_000

/** Until midnight, but a minute at most: timers stand still while a phone sleeps. */
const untilNextLook = () => Math.min(MINUTE_MS, getDayEnd(Date.now()).getTime() + 1 - Date.now())

/** Runs whenever a new day may have begun on the screen: the app stays open over night. */
export function whenDayMayBeNew(look: () => void): void {
  const screen = useScreen()
  const lookIfShown = () => screen.isShown.value && look()
  screen.onReturn(lookIfShown)
  onScopeDispose(pluginProxy.app.onResume(lookIfShown))

  // She may also be at work at midnight.
  let timer = setTimeout(lookAgain, untilNextLook())
  function lookAgain() {
    lookIfShown()
    timer = setTimeout(lookAgain, untilNextLook())
  }
  onScopeDispose(() => clearTimeout(timer))
}

/** For figures of today, which would otherwise be yesterday's in the morning. */
export function onNewDay(load: () => unknown): void {
  const endOfToday = () => getDayEnd(Date.now()).getTime()
  let shown = endOfToday()
  whenDayMayBeNew(() => {
    if (shown === endOfToday()) return
    shown = endOfToday()
    load()
  })
}
