import { computed, inject, onMounted, onScopeDispose, ref, shallowRef, watch } from 'vue'
import { onBackButton, Priority } from './backButton'
import { onAppEvent, onStaleMark, type AppEvents, type StaleMarks } from './events'
import { movesOf } from './navigation'
import type { ScreenName, ScreenParams } from './screens'
import { currentVisit, paramsKey, partShownKey, visitKey, visits, type LeaveGuard } from './visits'

/**
 * The visit that the calling component, or the window that it stands in, belongs to.
 * What is registered through it during set-up goes with that component.
 */
export function useScreen<Name extends ScreenName = never>() {
  const visit = inject(visitKey)
  if (!visit) throw new Error('useScreen() was called outside a screen')

  const isShown = computed(() => currentVisit() === visit)
  const isPartShown = inject(partShownKey, ref(true))
  const releases = new Set<() => void>()
  onScopeDispose(() => releases.forEach((release) => release()))

  function keep(release: () => void) {
    releases.add(release)
    return () => {
      releases.delete(release)
      release()
    }
  }

  /** Runs each time the screen is shown again after another one covered it. */
  function onReturn(handle: () => unknown) {
    watch(isShown, (shown) => shown && handle(), { flush: 'post' })
  }

  const onBack = (priority: number, handle: () => unknown) =>
    keep(onBackButton(priority, handle, visit))

  return {
    name: visit.name,
    params: inject(paramsKey, visit.params) as Readonly<ScreenParams[Name]>,
    isShown,
    /** The screen is shown, and no window lies over it. */
    isOnTop: computed(() => isShown.value && visit.windows.length === 0),
    /** False once the screen has left the history: a late reply should then open nothing. */
    isAlive: () => visits.includes(visit),
    /** For when what the windows over the screen are about is gone. They end without an answer. */
    closeWindows: () => [...visit.windows].forEach((window) => window.answer()),
    ...movesOf(visit),
    onReturn,

    /** Runs each time the screen is shown, the first time too. */
    onEnter(handle: () => unknown) {
      onMounted(() => isShown.value && handle())
      onReturn(handle)
    },

    /** Runs each time the screen stops being shown, covered or gone. */
    onHide(handle: () => unknown) {
      let wasShown = isShown.value
      watch(isShown, (shown) => {
        wasShown = shown
        if (!shown) return handle()
      })
      keep(() => void (wasShown && handle()))
    },

    /** Asked before the screen leaves the history. It may ask the user. */
    beforeLeave(guard: LeaveGuard) {
      visit.guards.add(guard)
      return keep(() => visit.guards.delete(guard))
    },

    onBack,

    /** While this is so, as while rows are sorted or ticked, the back button ends it. */
    endOnBack(isOn: () => boolean, end: () => unknown) {
      watch(isOn, (on, _before, onCleanup) => {
        if (on) onCleanup(onBack(Priority.search, end))
      })
    },

    on: <Event extends keyof AppEvents>(
      event: Event,
      hear: (payload: AppEvents[Event]) => unknown,
    ) => keep(onAppEvent(event, hear)),

    /**
     * Runs once for all marks that have gathered, as soon as the screen is shown. A tab that is shown
     * again stands beside new figures, so it runs there without a mark, too.
     */
    onStale<Mark extends keyof StaleMarks>(
      subjects: Mark | readonly Mark[],
      refresh: (marks: StaleMarks[Mark][]) => unknown,
    ) {
      const gathered = shallowRef<StaleMarks[Mark][]>([])
      for (const mark of typeof subjects === 'string' ? [subjects] : subjects) {
        keep(onStaleMark(mark, (payload) => (gathered.value = [...gathered.value, payload])))
      }
      watch([isShown, isPartShown, gathered], ([shown, partShown, marks], [, wasPartShown]) => {
        if (!shown || !partShown || (wasPartShown && marks.length === 0)) return
        gathered.value = []
        return refresh(marks)
      })
    },
  }
}
