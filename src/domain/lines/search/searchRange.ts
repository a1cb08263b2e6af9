import { AppContext } from '@/foundation/core/appContext'
import { localStore } from '@/foundation/core/keyValueStore'
import { defineWindow } from '@/foundation/platform'

const GoodSearchRange = [
  { key: 'name', label: '名称' },
  { key: 'number', label: '货号' },
  { key: 'code', label: '条码' },
  { key: 'specs', label: '规格型号' },
  { key: 'remark', label: '备注' },
]

const STORAGE_KEY = 'goodSearchRange'

/** The fields that a search for goods can cover in this trade. */
export function getGoodSearchRangeList() {
  return GoodSearchRange.filter(
    ({ key }) => key !== 'number' || AppContext.industryConfig.showGoodsSn,
  )
}

/** Those that it covers on this device, in the order in which they were ticked. */
export function getUserGoodSearchRangeList(): string[] {
  const offered = getGoodSearchRangeList().map(({ key }) => key)
  const stored = localStore.getJson(STORAGE_KEY, Array.isArray) ?? []
  const chosen = stored.filter((key) => offered.includes(key))
  return chosen.length > 0 ? chosen : offered
}

export function setUserGoodSearchRangeList(keys: readonly string[]): void {
  localStore.setJson(STORAGE_KEY, keys)
}

/** Lets the user choose them, and answers the keys once they are stored. */
export const editGoodSearchRange = defineWindow(
  () => import('../goodsPicker/SearchRangeWindow.vue'),
)
