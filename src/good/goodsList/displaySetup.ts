import { reactive, watch } from 'vue'
import { localStorageByAccount } from '@/core/accountStore'
import { isRecord } from '@/core/keyValueStore'

const DEVICE_KEY = 'goodsListDisplaySetup'

/** What the rows of goods show. A client may be looking over the user's shoulder. */
export function useDisplaySetup() {
  const stored = localStorageByAccount(DEVICE_KEY)
  const isOn = (name: string) => !isRecord(stored) || stored[name] !== false
  const display = reactive({ factoryPrice: isOn('factoryPrice'), stock: isOn('stock') })
  watch(display, () => localStorageByAccount(DEVICE_KEY, display))
  return display
}

export type DisplaySetup = ReturnType<typeof useDisplaySetup>
