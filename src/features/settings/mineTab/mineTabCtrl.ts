/*
 * Supplies the state of the "mine" tab: the collection amount, the number of unread messages and
 * whether a tip shows. Each entry to the screen starts the two loaders side by side, and they
 * write their refs independently. When a loader gets no result, its ref keeps the former value.
 */
import { computed, ref } from 'vue'
import { getProxyAccount } from '@/features/finance/proxyApi'
import { AppContext, getUserAccResource } from '@/foundation/core/appContext'
import { unlessFailed } from '@/foundation/core/http'
import { tip } from '@/foundation/core/remembered'
import { useScreen } from '@/foundation/platform'
import { useScanner } from '@/foundation/services'
import { askForRatingOnce } from '../help/appStore'
import { getMyCounselorInfo } from '../help/consultant'
import { getMessageTypes } from '../messages/api'

const isTipDue = tip('isHideMineTabIndustryTips', { for: 'device', closed: '1' })
/**
 * Fourteen days of 86,400,000 ms each, 1,209,600,000 ms together.
 */
const TIP_AFTER_MS = 14 * 86_400_000
const QUIET = { ignoreError: true }

export function useMineTab() {
  const screen = useScreen()
  /** Nothing until it is known. */
  const collectionAmount = ref<number>()
  const unreadCount = ref(0)

  async function loadCollectionAmount() {
    // Without the right, the amount becomes 0 instead of staying undefined, and no account is
    // requested.
    if (!getUserAccResource('proxyAccountCashView')) return void (collectionAmount.value = 0)
    const account = await unlessFailed(getProxyAccount(QUIET))
    if (account) collectionAmount.value = account.balance
  }

  async function countUnread() {
    const types = await unlessFailed(getMessageTypes())
    // Types with 2, 0 and 3 unread messages give 5.
    if (types) unreadCount.value = types.reduce((sum, type) => sum + type.unread, 0)
  }

  // The scanner stays connected, but a code means nothing here.
  useScanner()
  void getMyCounselorInfo()
  // On every entry, as she may come back from a withdrawal or from reading.
  screen.onEnter(() => Promise.all([loadCollectionAmount(), countUnread(), askForRatingOnce()]))

  return {
    collectionAmount,
    unreadCount,
    showsTip: computed(() => {
      // A company without a creation time shows no tip, since its age cannot be told.
      const since = AppContext.mainCompany?.createTime
      return isTipDue.value && !!since && Date.now() - since >= TIP_AFTER_MS
    }),
    dismissTip: () => (isTipDue.value = false),
  }
}
