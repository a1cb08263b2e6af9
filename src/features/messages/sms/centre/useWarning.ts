import { reactive, watch, type Ref } from 'vue'
import { useUnsavedGuard } from '@/foundation/widgets'
import type { SmsAccount } from '../types'

/** When and where the company is warned of a low balance, as it is being changed. */
export function useWarning(account: Readonly<Ref<SmsAccount | undefined>>) {
  const edited = reactive({ alertRemainTimes: '', emergencyMobile: '' })
  const { markSaved } = useUnsavedGuard(() => edited)
  // What was typed outlasts a fresh balance.
  watch(
    [() => account.value?.alertRemainTimes, () => account.value?.emergencyMobile],
    ([alertRemainTimes, emergencyMobile]) => {
      edited.alertRemainTimes = String(alertRemainTimes ?? '')
      edited.emergencyMobile = emergencyMobile ?? ''
      markSaved()
    },
  )
  return { edited, markSaved }
}
