/*
 * Decides whether a store-out points out its distributor field, by comparing when the field came
 * to the user's platform with when the main user was created. The times arrive later, so
 * `isPending` starts as false.
 */
import { ref } from 'vue'
import { AppContext } from '@/foundation/core/appContext'
import { getPartAppVersion } from '@/foundation/core/commonDataInterface'
import { device } from '@/foundation/core/device'
import { unlessFailed } from '@/foundation/core/http'
import { remembered } from '@/foundation/core/remembered'
import { type Door, OUT } from '../doors'

const isUnseen = remembered('isShowDistributionUserTips', {
  for: 'user',
  as: ['1', '0'],
  usual: true,
})

/** Points the distributor out, until her first tap, to a user who joined before that field came. */
export function useDistributorHint(door: Door) {
  const isPending = ref(false)

  async function decide() {
    const times = (await unlessFailed(getPartAppVersion()))?.distributionUserVersion
    const cameAt = device.platform === 'ios' ? times?.IOSUpdateTime : times?.androidUpdateTime
    // `isUnseen` is asked again, since she may have tapped during the wait. Without a time the
    // comparison is with NaN, which is false.
    isPending.value = isUnseen.value && Number(cameAt) > Number(AppContext.mainUserInfo?.createTime)
  }
  if (door === OUT && isUnseen.value) void decide()

  function clear() {
    isPending.value = false
    isUnseen.value = false
  }

  return { isPending, clear }
}
