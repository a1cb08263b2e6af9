import { onScopeDispose, ref } from 'vue'
import { userKey } from '@/foundation/core/accountStore'
import { localStore } from '@/foundation/core/keyValueStore'

const SEEN = 'isShowSelectGoodsWechatSelfOrderNoticeModal'
const SHOWN_MS = 10_000

/** The tip shows once for each user, on whichever screen of the batch share she sees first. */
export function useNewFunctionTip() {
  const isShown = ref(!localStore.get(userKey(SEEN)))
  if (!isShown.value) return isShown
  localStore.set(userKey(SEEN), 'true')
  const timer = setTimeout(() => (isShown.value = false), SHOWN_MS)
  onScopeDispose(() => clearTimeout(timer))
  return isShown
}
