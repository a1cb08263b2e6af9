import { reactive, watch } from 'vue'
import { intersect } from '@/foundation/core/collections/records'
import { rememberedByAccount } from '@/foundation/core/remembered'

const lastDisplay = rememberedByAccount('goodsListDisplaySetup')
const ALL_SHOWN = { factoryPrice: true, stock: true }

/** What the rows of goods show. A client may be looking over the user's shoulder. */
export function useDisplaySetup() {
  const stored = intersect(ALL_SHOWN, lastDisplay.value)
  const display = reactive({ ...ALL_SHOWN, ...stored })
  watch(display, () => (lastDisplay.value = display))
  return display
}

export type DisplaySetup = ReturnType<typeof useDisplaySetup>
