import { computed, ref, watch } from 'vue'
import { onSessionEnd } from '@/foundation/core/appContext'
import { pluginProxy, quietly } from '@/foundation/plugins'

const underWay = ref(new Set<symbol>())
onSessionEnd(() => underWay.value.clear())

export const isBusy = computed(() => underWay.value.size > 0)

/** How many scanned codes are being looked up. That holds off no tap, but the user is told of it. */
export const codeLookUps = ref(0)

/** Work that ends sooner shows no spinner, and one step that follows another no flicker. */
const NATIVE_DELAY_MS = 150

const nativeSpinner = pluginProxy.spinner
export const hasNativeSpinner = nativeSpinner !== undefined

if (nativeSpinner) {
  let isShown = false
  watch(isBusy, (busy, _before, onCleanup) => {
    const timer = setTimeout(() => {
      if (busy !== isShown) void quietly(busy ? nativeSpinner.show(true) : nativeSpinner.hide())
      isShown = busy
    }, NATIVE_DELAY_MS)
    onCleanup(() => clearTimeout(timer))
  })
}

/** Shows the spinner and holds off taps until the work has ended, however it ends. It is no lock. */
export async function withSpinner<Result>(work: Promise<Result>): Promise<Result> {
  const token = Symbol()
  underWay.value.add(token)
  try {
    return await work
  } finally {
    underWay.value.delete(token)
  }
}
