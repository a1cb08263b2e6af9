import { computed, onScopeDispose, ref, shallowReactive, watch } from 'vue'
import { codeLookUps, reportFailure, toastShow } from '@/foundation/platform'
import { reconnectClassic } from '../bluetooth/classicScanner'
import { scanCode } from './cameraScanner'
import { addReceiver, awaitWindow, type ReadCode } from './codeReceivers'
import { useIsOnTop } from './useIsOnTop'

/**
 * Gives the calling screen or window the codes of Bluetooth, built-in and keyboard scanners while it
 * is on top. Codes are handled one at a time, in order: the next waits until `handle` has settled,
 * also when it asks the user something. `readAt` is when the scanner read it, however long it waited.
 * Without `handle`, a scan does nothing there.
 */
export function useScanner(handle?: (code: string, readAt: number) => unknown) {
  const { isShown, isOnTop } = useIsOnTop()
  const waiting = shallowReactive<ReadCode[]>([])
  const isHandling = ref(false)
  /** Also while codes wait under a window: they are not in what the caller holds, and would miss a save. */
  const hasCodes = computed(() => isHandling.value || waiting.length > 0)

  async function handleWaiting(): Promise<void> {
    const next = isHandling.value || !isOnTop.value ? undefined : waiting.shift()
    if (!next) return
    isHandling.value = true
    try {
      await handle?.(next.code, next.readAt)
    } catch (error) {
      reportFailure(error)
    }
    isHandling.value = false
    void handleWaiting()
  }

  function add(code: string, readAt: number): void {
    waiting.push({ code, readAt })
    void handleWaiting()
  }
  const take = (code: string) => add(code, Date.now())

  const removeReceiver = addReceiver({
    isShown: () => isShown.value,
    isOnTop: () => isOnTop.value,
    isBusy: () => hasCodes.value,
    ignoresAll: !handle,
    take: add,
  })
  watch(isOnTop, handleWaiting)
  // What it asks the user lies over the caller, and is sign enough.
  watch(
    () => isHandling.value && isOnTop.value,
    (isLookingUp, _before, onCleanup) => {
      if (!isLookingUp) return
      codeLookUps.value++
      onCleanup(() => codeLookUps.value--)
    },
  )
  watch(isShown, (shown) => shown && reconnectClassic(), { immediate: true })
  onScopeDispose(() => {
    removeReceiver()
    waiting.length = 0
  })

  /** A window waits for this before it closes, or its last codes would go with it. */
  async function allHandled(): Promise<true> {
    if (isHandling.value) await new Promise((resolve) => watch(isHandling, resolve, { once: true }))
    return true
  }

  /** While codes are handled she may tap for another window. Only that one opens. */
  let lastAsked: unknown

  /**
   * Opens a window that takes codes itself. Those that came before are handled first, or they would
   * wait unseen until it closes; those that come while it loads are for the window.
   */
  async function openAfterCodes<Answer>(open: () => Promise<Answer>): Promise<Answer | undefined> {
    lastAsked = open
    const wasOnTop = isOnTop.value
    if (isHandling.value) toastShow('正在查找扫到的商品，请稍候')
    await allHandled()
    if (open !== lastAsked) return undefined
    // A window that lay here before has its own codes. A later one shows that the user has gone on.
    if (!isOnTop.value) return isShown.value && !wasOnTop ? open() : undefined
    const stopAwaiting = awaitWindow()
    const stopWatching = watch(isOnTop, stopAwaiting)
    return open().finally(() => {
      stopWatching()
      stopAwaiting()
    })
  }

  return {
    isHandling: hasCodes,
    allHandled,
    openAfterCodes,
    /** Puts a code from elsewhere, such as `ScanCamera`, into the same queue. */
    take,
    /** For the scan button: reads one code with the camera and handles it like the others. */
    async scanWithCamera() {
      const code = await scanCode()
      if (code) take(code)
    },
  }
}
