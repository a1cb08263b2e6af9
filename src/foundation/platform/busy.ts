import { computed, readonly, ref, watch } from 'vue'
import { AppContext, onSessionEnd } from '@/foundation/core/appContext'
import { pluginProxy, quietly } from '@/foundation/plugins'

/** With what the user is told meanwhile. */
const underWay = ref(new Map<symbol, string | undefined>())
onSessionEnd(() => underWay.value.clear())

/** Work behind the gesture lock goes on unseen, so that the pattern can be drawn meanwhile. */
export const isBusy = computed(() => underWay.value.size > 0 && !AppContext.isLocked)
export const waitingText = computed(() => [...underWay.value.values()].find(Boolean))

/** How many scanned codes are being looked up. That holds off no tap, but the user is told of it. */
export const codeLookUps = ref(0)

const SPINNER_DELAY_MS = 150

/** Whether this has been so for some time. Drawing a notice of work that ends sooner would delay it. */
export function hasLasted(isSo: () => boolean, delay = SPINNER_DELAY_MS) {
  const lasts = ref(false)
  watch(
    isSo,
    (so, _before, onCleanup) => {
      lasts.value = false
      if (!so) return
      const timer = setTimeout(() => (lasts.value = true), delay)
      onCleanup(() => clearTimeout(timer))
    },
    { immediate: true },
  )
  return readonly(lasts)
}

const NOTICE_DELAY_MS = 400
export const wantsSpinner = hasLasted(() => isBusy.value)
export const isLookingUpCodes = hasLasted(() => codeLookUps.value > 0, NOTICE_DELAY_MS)

const nativeSpinner = pluginProxy.spinner
/** The phone's own spinner says nothing. */
export const hasNativeSpinner = computed(() => nativeSpinner !== undefined && !waitingText.value)

if (nativeSpinner) {
  let isShown = false
  const isWanted = () => isBusy.value && hasNativeSpinner.value
  watch(isWanted, (busy, _before, onCleanup) => {
    const timer = setTimeout(() => {
      if (busy !== isShown) void quietly(busy ? nativeSpinner.show(true) : nativeSpinner.hide())
      isShown = busy
    }, SPINNER_DELAY_MS)
    onCleanup(() => clearTimeout(timer))
  })
}

/**
 * Shows the spinner and holds off taps until the work has ended, however it ends. It is no lock. What
 * may never end, such as a device's work, names the milliseconds after which the user goes on. With
 * `text` she reads what she is waiting for.
 */
export async function withSpinner<Result>(
  work: Promise<Result>,
  patience?: number,
  text?: string,
): Promise<Result> {
  const token = Symbol()
  const uncover = () => underWay.value.delete(token)
  underWay.value.set(token, text)
  const timer = patience && setTimeout(uncover, patience)
  try {
    return await work
  } finally {
    clearTimeout(timer)
    uncover()
  }
}

/** Shows the spinner for as long as this is so, and no longer than the screen that asks for it lives. */
export function useSpinner(isSo: () => boolean) {
  watch(isSo, (so, _before, onCleanup) => {
    if (!so) return
    const token = Symbol()
    underWay.value.set(token, undefined)
    onCleanup(() => underWay.value.delete(token))
  })
}
