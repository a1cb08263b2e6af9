import { onScopeDispose, ref } from 'vue'
import { tip } from '@/foundation/core/remembered'

const isDue = tip('isShowSelectGoodsWechatSelfOrderNoticeModal', { for: 'user', closed: 'true' })
const SHOWN_MS = 10_000

/** The tip shows once for each user, on whichever screen of the batch share she sees first. */
export function useNewFunctionTip() {
  const isShown = ref(isDue.value)
  if (!isShown.value) return isShown
  isDue.value = false
  const timer = setTimeout(() => (isShown.value = false), SHOWN_MS)
  onScopeDispose(() => clearTimeout(timer))
  return isShown
}
