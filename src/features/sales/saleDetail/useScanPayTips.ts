/*
 * Shows an invitation to open scan-to-pay until it is closed, and keeps the closing in the user's
 * configuration, which is read once when the composable is called.
 */
import { computed, ref } from 'vue'
import { AppContext } from '@/foundation/core/appContext'
import { saveOrUpdateUserConfig, userConfigRecord } from '@/foundation/core/commonDataInterface'
import { setAliLog } from '@/foundation/core/log'
import { openScanPayPage } from '@/foundation/services/links/destinations'
import { isAutoOpenScanPayTips } from '../rules/scanPayTips'

const KEY = 'isShowOpenScanPayTips'

/** The invitation to open scan-to-pay, for a company without it. */
export function useScanPayTips() {
  const { val, updateTime } = userConfigRecord(KEY)
  // A time that is absent or not a number counts as 0.
  const isClosed = ref(!(Number(val) === 1 || isAutoOpenScanPayTips(Number(updateTime) || 0)))

  return {
    isShow: computed(() => !AppContext.isScanPayOpen && !isClosed.value),

    async gotoOpenScanPay() {
      await openScanPayPage()
      setAliLog('ScanPayTip_clickTip')
    },

    async closeScanPayTips() {
      // The flag turns before the write, so the invitation goes without waiting for it.
      isClosed.value = true
      await saveOrUpdateUserConfig(KEY, { val: 0, updateTime: Date.now() }, { device: null })
    },
  }
}
