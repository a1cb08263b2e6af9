import { computed } from 'vue'
import { remembered } from '@/foundation/core/remembered'
import { showActions } from '@/foundation/widgets'
import { type Definition, DEFINITIONS } from './rules'

const isHigh = remembered('monitorLiveType', { for: 'user', as: ['hd.live', 'live'] })

/** How sharp the live picture is, as the user last chose it on this device. */
export function useDefinition() {
  const liveType = computed((): Definition => (isHigh.value ? 'hd.live' : 'live'))

  const showSheet = (options?: Parameters<typeof showActions>[1]) =>
    showActions(
      DEFINITIONS.map(({ value, text }) => ({
        text: value === liveType.value ? `${text}(当前选择)` : text,
        run: () => (isHigh.value = value === 'hd.live'),
      })),
      options,
    )

  return { liveType, showSheet }
}
