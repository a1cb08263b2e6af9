import { computed, ref } from 'vue'
import { userKey } from '@/foundation/core/accountStore'
import { getUserAccResource } from '@/foundation/core/appContext'
import { localStore } from '@/foundation/core/keyValueStore'
import { watermark } from '@/foundation/services/pictures/watermark'

/** Whoever may set a watermark and has none is told of it, until she closes that or opens the menu. */
export function useWatermarkHint() {
  const key = userKey('albumWatermarkHint')
  const isWanted = ref(!localStore.get(key) && getUserAccResource('systemConfigEdit'))

  function hideHint() {
    if (isWanted.value) localStore.set(key, '1')
    isWanted.value = false
  }

  const hasHint = computed(() => isWanted.value && !watermark.watermarkApplyConfig.some(Boolean))
  return { hasHint, hideHint }
}
