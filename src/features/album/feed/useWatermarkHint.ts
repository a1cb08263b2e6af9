import { computed } from 'vue'
import { getUserAccResource } from '@/foundation/core/appContext'
import { tip } from '@/foundation/core/remembered'
import { watermark } from '@/foundation/services/pictures/watermark'

const isDue = tip('albumWatermarkHint', { for: 'user', closed: '1' })

/** Whoever may set a watermark and has none is told of it, until she closes that or opens the menu. */
export function useWatermarkHint() {
  const isWanted = () => isDue.value && getUserAccResource('systemConfigEdit')

  function hideHint() {
    if (isWanted()) isDue.value = false
  }

  const hasHint = computed(() => isWanted() && !watermark.watermarkApplyConfig.some(Boolean))
  return { hasHint, hideHint }
}
