import { AppContext } from '@/foundation/core/appContext'
import { remembered } from '@/foundation/core/remembered'
import { defineWindow } from '@/foundation/platform'

const GoodSearchRange = [
  { key: 'name', label: '名称' },
  { key: 'number', label: '货号' },
  { key: 'code', label: '条码' },
  { key: 'specs', label: '规格型号' },
  { key: 'remark', label: '备注' },
]

const chosenRange = remembered('goodSearchRange', { for: 'device', as: Array.isArray })

/** The fields that a search for goods can cover in this trade. */
export function getGoodSearchRangeList() {
  return GoodSearchRange.filter(
    ({ key }) => key !== 'number' || AppContext.industryConfig.showGoodsSn,
  )
}

/** Those that it covers on this device, in the order in which they were ticked. */
export function getUserGoodSearchRangeList(): string[] {
  const offered = getGoodSearchRangeList().map(({ key }) => key)
  const chosen = (chosenRange.value ?? []).filter((key) => offered.includes(key))
  return chosen.length > 0 ? chosen : offered
}

export function setUserGoodSearchRangeList(keys: readonly string[]): void {
  chosenRange.value = [...keys]
}

/** Lets the user choose them, and answers the keys once they are stored. */
export const editGoodSearchRange = defineWindow(
  () => import('../goodsPicker/SearchRangeWindow.vue'),
)
