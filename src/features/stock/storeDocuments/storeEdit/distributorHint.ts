import { ref } from 'vue'
import { userKey } from '@/foundation/core/accountStore'
import { AppContext } from '@/foundation/core/appContext'
import { getPartAppVersion } from '@/foundation/core/commonDataInterface'
import { device } from '@/foundation/core/device'
import { unlessFailed } from '@/foundation/core/http'
import { localStore } from '@/foundation/core/keyValueStore'
import { type Door, OUT } from '../doors'

const [PENDING, SEEN] = ['1', '0']

/** Points the distributor out, until her first tap, to a user who joined before that field came. */
export function useDistributorHint(door: Door) {
  const key = userKey('isShowDistributionUserTips')
  const isPending = ref(false)
  const isUnseen = () => (localStore.get(key) ?? PENDING) === PENDING

  async function decide() {
    const times = (await unlessFailed(getPartAppVersion()))?.distributionUserVersion
    const cameAt = device.platform === 'ios' ? times?.IOSUpdateTime : times?.androidUpdateTime
    isPending.value = isUnseen() && Number(cameAt) > Number(AppContext.mainUserInfo?.createTime)
  }
  if (door === OUT && isUnseen()) void decide()

  function clear() {
    isPending.value = false
    localStore.set(key, SEEN)
  }

  return { isPending, clear }
}
