import { setting } from '@/domain/company/settings'
import { userKey } from '@/foundation/core/accountStore'
import { computed, reactive, ref, watch } from 'vue'
import { localStore } from '@/foundation/core/keyValueStore'
import { StoreTypeList, withStoredFlags } from '../rules/stock/stockPanel'

/** The stock types on offer and the chosen one. The device keeps their filters for each user. */
export function useStoreTypes() {
  const deviceKey = userKey('goodsDetailSetList')
  // All types are stored, so that those not on offer at present keep their filters.
  const all = reactive(withStoredFlags(localStore.getJson(deviceKey, Array.isArray) ?? []))
  watch(all, () => localStore.setJson(deviceKey, all))

  const offered = setting('woutOrWinStore') ? all : all.slice(0, 1)
  const chosenVal = ref(StoreTypeList[0].val)
  const chosen = computed(() => all.find(({ val }) => val === chosenVal.value) ?? StoreTypeList[0])
  return { offered, chosenVal, chosen }
}
