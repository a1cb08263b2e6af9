import { inject, onScopeDispose, shallowReactive, type Component, type InjectionKey } from 'vue'
import { onSessionEnd } from '@/foundation/core/appContext'
import { onBackButton, Priority } from '../backButton'
import { keyboardHide } from '../keyboard/keyboard'
import { loadAhead, loadOnDemand } from '../loadOnDemand'
import { hideHint } from '../toast'
import {
  allowedBy,
  currentVisit,
  visits,
  type LeaveGuard,
  type OpenWindow,
  type Visit,
} from '../visits'

type AllProps<Window> = Window extends new () => { $props: infer Props }
  ? Props
  : Window extends (props: infer Props, ...rest: never[]) => unknown
    ? Props
    : never

type WindowProps<Window> = Omit<AllProps<Window>, 'onClose'>

/** What the window hands to its `close` event. */
type WindowAnswer<Window> =
  AllProps<Window> extends { onClose?: (...answer: infer Answer) => unknown }
    ? Answer[0]
    : undefined

type PropsArgument<Window> =
  Record<string, never> extends WindowProps<Window>
    ? [props?: WindowProps<Window>]
    : [props: WindowProps<Window>]

/** Windows that lie over every screen and belong to none. */
export const dialogs = shallowReactive<OpenWindow[]>([])

export const windowKey: InjectionKey<OpenWindow> = Symbol('window')

let lastWindowId = 0

async function dismiss(window: OpenWindow) {
  if (await allowedBy(window.guards)) window.answer()
}

function show<Answer>(
  component: Component,
  props: object,
  { owner, isNotice }: { owner?: Visit; isNotice?: boolean },
) {
  const layer = owner?.windows ?? dialogs
  const opener = document.activeElement === document.body ? null : document.activeElement
  keyboardHide()
  hideHint()

  return new Promise<Answer | undefined>((resolve) => {
    const window: OpenWindow = {
      id: ++lastWindowId,
      component,
      props,
      opener,
      guards: new Set(),
      isNotice,
      answer(result) {
        if (!layer.includes(window)) return
        layer.splice(layer.indexOf(window), 1)
        releaseBackButton()
        resolve(result as Answer | undefined)
      },
    }
    const priority = owner ? Priority.window : Priority.dialog
    const releaseBackButton = onBackButton(priority, () => dismiss(window), owner)
    layer.push(window)
  })
}

type LoadWindow = () => Promise<{ default: Component }>

const notLoadedAhead = new Set<LoadWindow>()
const basicWindows = new WeakSet<LoadWindow>()
/** The first seconds on a screen are for what she has opened it for. */
const LOAD_AHEAD_AFTER_MS = 5000
const FIRST_PAUSE_MS = 1000
const LOADED_AT_ONCE = 4
const PAUSE_AFTER_A_TAP_MS = 250
let isLoadingAhead = false

export const areWindowsAhead = () => !isLoadingAhead

/** Each window that loads would hold up what she does just then, so few load while she taps or scans. */
function watchWork() {
  let actedAt = -Infinity
  const noteAct = () => (actedAt = Date.now())
  const acts = ['click', 'keydown']
  acts.forEach((act) => window.addEventListener(act, noteAct, true))
  return {
    comesFirst() {
      const isAtWork = Date.now() - actedAt < PAUSE_AFTER_A_TAP_MS
      return new Promise((resolve) => setTimeout(resolve, isAtWork ? PAUSE_AFTER_A_TAP_MS : 0))
    },
    release: () => acts.forEach((act) => window.removeEventListener(act, noteAct, true)),
  }
}

/**
 * For a screen whose work must go on when the network drops. Once it stands, the windows that the
 * code in the page can open are loaded, and then the windows that those can open. After the basic
 * ones the screen's own come first, which the newest code defines. What did not arrive is asked for
 * again, ever more rarely.
 *
 * Answers a function for work that cannot wait for them: it begins at once, and ends when each has
 * been tried or the screen has gone.
 */
export function useWindowsAhead(): () => Promise<void> {
  /** Tells whether all have arrived. One that got stuck holds up no other. */
  async function loadRound(): Promise<boolean> {
    const newest = [...notLoadedAhead].reverse()
    const isBasic = (load: LoadWindow) => basicWindows.has(load)
    const waiting = [...newest.filter(isBasic), ...newest.filter((load) => !isBasic(load))]
    let isWhole = true
    const work = watchWork()
    async function loadInTurn() {
      for (let load = waiting.shift(); load; load = waiting.shift()) {
        await work.comesFirst()
        if (await loadAhead(load)) notLoadedAhead.delete(load)
        else isWhole = false
      }
    }
    await Promise.all(Array.from({ length: LOADED_AT_ONCE }, loadInTurn))
    work.release()
    return isWhole
  }

  let isOver = false
  async function loadAll(pause = FIRST_PAUSE_MS) {
    const isWhole = (await loadRound()) && (await loadRound())
    isLoadingAhead = false
    if (!isWhole && !isOver) timer = setTimeout(loadAll, pause * 2, pause * 2)
  }
  let loading: Promise<void> | undefined
  const begin = () => (loading ??= loadAll())

  isLoadingAhead = true
  let timer = setTimeout(begin, LOAD_AHEAD_AFTER_MS)
  const gone = new Promise<void>((resolve) => {
    onScopeDispose(() => {
      isOver = true
      clearTimeout(timer)
      resolve()
    })
  })
  return () => Promise.race([begin(), gone])
}

/**
 * Makes the function that opens a window over the current screen and answers once: with what the
 * window gave to its `close` event, or with nothing when it was dismissed. The window is hidden
 * and shown again with its screen, and goes with it. A basic window is one that nearly every screen
 * opens.
 */
export function defineWindow<Window extends Component>(
  load: () => Promise<{ default: Window }>,
  { isBasic = false } = {},
) {
  let isLoading = false
  if (isBasic) basicWindows.add(load)
  notLoadedAhead.add(load)
  // One that a controller defines would keep its whole screen in memory.
  onScopeDispose(() => notLoadedAhead.delete(load), true)
  return async (...[props]: PropsArgument<Window>): Promise<WindowAnswer<Window> | undefined> => {
    // Until the window covers the screen, a second tap can ask for it again.
    if (isLoading) return undefined
    isLoading = true
    const owner = currentVisit()
    const component = await loadOnDemand(load).finally(() => (isLoading = false))
    if (!owner || !visits.includes(owner)) return undefined
    return show<WindowAnswer<Window>>(component, props ?? {}, { owner })
  }
}

/** Opens a window over whatever screen is shown. It stays when the screen changes. */
export function openDialog<Window extends Component>(
  component: Window,
  props: WindowProps<Window>,
  kind: Pick<OpenWindow, 'isNotice'> = {},
) {
  return show<WindowAnswer<Window>>(component, props, kind)
}

onSessionEnd(() => [...dialogs].forEach((dialog) => dialog.answer()))

/** The window that the calling component stands in. */
export function useWindow() {
  const window = inject(windowKey)
  if (!window) throw new Error('useWindow() was called outside a window')
  return {
    /** Closes it without an answer, as the back button does. */
    dismiss: () => dismiss(window),
    /** Asked before it is dismissed. It may ask the user. */
    beforeDismiss(guard: LeaveGuard) {
      window.guards.add(guard)
      onScopeDispose(() => window.guards.delete(guard))
    },
  }
}
