import { setting } from '@/domain/company/settings'
import { computed, reactive, ref, watch } from 'vue'
import { remembered } from '@/foundation/core/remembered'
import { StoreTypeList, withStoredFlags } from '../rules/stock/stockPanel'

// All types are stored, so that those not on offer at present keep their filters.
const filters = remembered('goodsDetailSetList', { for: 'user', as: Array.isArray })

/** The stock types on offer and the chosen one. */
export function useStoreTypes() {
  const all = reactive(withStoredFlags(filters.value ?? []))
  watch(all, () => (filters.value = all))

  const offered = setting('woutOrWinStore') ? all : all.slice(0, 1)
  const chosenVal = ref(StoreTypeList[0].val)
  const chosen = computed(() => all.find(({ val }) => val === chosenVal.value) ?? StoreTypeList[0])
  return { offered, chosenVal, chosen }
}
