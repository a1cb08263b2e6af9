import { reactive, watch } from 'vue'
import { localStorageByAccount } from '@/foundation/core/accountStore'
import { intersect } from '@/foundation/core/collections/records'

const DEVICE_KEY = 'goodsListDisplaySetup'
const ALL_SHOWN = { factoryPrice: true, stock: true }

/** What the rows of goods show. A client may be looking over the user's shoulder. */
export function useDisplaySetup() {
  const stored = intersect(ALL_SHOWN, localStorageByAccount(DEVICE_KEY))
  const display = reactive({ ...ALL_SHOWN, ...stored })
  watch(display, () => localStorageByAccount(DEVICE_KEY, display))
  return display
}

export type DisplaySetup = ReturnType<typeof useDisplaySetup>
