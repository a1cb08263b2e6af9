import { ref, shallowRef, watch, type Ref } from 'vue'
import { AppContext } from '@/foundation/core/appContext'
import { setAliLog } from '@/foundation/core/log'
import { defineWindow, useScreen } from '@/foundation/platform'
import { targetOfJump, targetOfPopupButton } from '@/foundation/services/links/targetRules'
import { openTarget } from '@/foundation/services/links/targets'
import { doJpushActivity, jpushActivityItem } from '@/foundation/services/push/activities'
import {
  getOptActivitySite,
  updateOptActivitySiteRead,
  withScheme,
} from '@/foundation/services/slots/api'
import type { ActivitySite } from '@/foundation/services/slots/types'

const TEXT_POPUP = 2
/** The shorter side of the smallest tablet. */
const TABLET_WIDTH = 600

const showPicture = defineWindow(() => import('./PicturePopup.vue'))
const showText = defineWindow(() => import('@/foundation/widgets/notices/ClosableBox.vue'))

/** The popup is asked for once in a run of the app. */
let isShowMainPopUp = false

async function askWithWords({ id, text, leftButton, rightButton }: ActivitySite): Promise<void> {
  const buttons = [leftButton, rightButton].flatMap((button) => (button?.name ? [button] : []))
  const names = buttons.map(({ name }) => name ?? '')
  const tapped = await showText({ title: '提示', message: text ?? '', buttons: names })
  void updateOptActivitySiteRead('sysPop', id)
  const button = tapped && buttons[tapped - 1]
  if (button) await openTarget(targetOfPopupButton(button))
}

async function showActivity(popup: ActivitySite): Promise<void> {
  const isPad = Math.min(screen.width, screen.height) >= TABLET_WIDTH
  const picture = (isPad && withScheme(popup.padUrl)) || popup.picture
  const isTapped = await showPicture({ picture, name: popup.name })
  void updateOptActivitySiteRead('sysPop', popup.id)
  if (!isTapped) return
  if (popup.optActivityPlanId) {
    setAliLog('main_popUp_activity_id_click', String(popup.optActivityPlanId))
  }
  await openTarget(targetOfJump(popup), ['taobaohomePage_activityModal', '点击首页活动窗口'])
}

/** What the maker lays over home. Each waits until home is free: none interrupts an order. */
export function useHomePopups(): void {
  const home = useScreen()
  const isShowing = ref(false)
  const isFree = () => home.isOnTop.value && !AppContext.isLocked && !isShowing.value

  function whenFree<Item>(waiting: Ref<Item | undefined>, show: (item: Item) => Promise<void>) {
    async function showWaiting(item?: Item) {
      if (!item) return
      waiting.value = undefined
      isShowing.value = true
      await show(item).finally(() => (isShowing.value = false))
    }
    watch(() => (isFree() ? waiting.value : undefined), showWaiting, { immediate: true })
  }

  const popup = shallowRef<ActivitySite>()
  whenFree(popup, (item) => {
    setAliLog('main_popUp_activity_id_pv', String(item.optActivityPlanId))
    return Number(item.type) === TEXT_POPUP ? askWithWords(item) : showActivity(item)
  })
  whenFree(jpushActivityItem, async (item) => {
    const picture = withScheme(item.image)
    if (await showPicture({ picture, name: item.msgTypeName })) await doJpushActivity(item)
  })

  home.onEnter(async function getShowMainPopUpSite() {
    const served = isShowMainPopUp ? undefined : await getOptActivitySite('sysPop')
    if (!served || isShowMainPopUp) return
    isShowMainPopUp = true
    if (served[0]?.id) popup.value = served[0]
  })
}
