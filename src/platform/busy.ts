import { computed, ref } from 'vue'
import { onSessionEnd } from '@/core/appContext'

const underWay = ref(new Set<symbol>())
onSessionEnd(() => underWay.value.clear())

export const isBusy = computed(() => underWay.value.size > 0)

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
