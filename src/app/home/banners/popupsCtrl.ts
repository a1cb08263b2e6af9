/*
 * Lays popups over home one at a time: one asked for on entry, with words or a picture, and one
 * brought by a push. Both pass through `whenFree`, which waits for the item's picture and then for
 * home to be on top, unlocked and not busy. An open popup holds the shared `isBusy`, so the other
 * waits its turn.
 */
import { shallowRef, watch, type Ref } from 'vue'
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
import { pictureArrives } from '@/foundation/services/slots/pictureArrives'
import type { ActivitySite } from '@/foundation/services/slots/types'

const TEXT_POPUP = 2
const isText = ({ type }: ActivitySite) => Number(type) === TEXT_POPUP
/** The shorter side of the smallest tablet. */
const TABLET_WIDTH = 600

const showPicture = defineWindow(() => import('./PicturePopup.vue'))
const showText = defineWindow(() => import('@/foundation/widgets/notices/ClosableBox.vue'))

/** The popup is asked for once in a run of the app. */
let isShowMainPopUp = false

/**
 * Unnamed buttons are dropped first, and `tapped` counts from 1 in what is left. With only the
 * right button named, a tap gives 1 and `buttons[0]` is the right one. A falsy answer opens
 * nothing, yet the popup is still reported as read.
 */
async function askWithWords({ id, text, leftButton, rightButton }: ActivitySite): Promise<void> {
  const buttons = [leftButton, rightButton].flatMap((button) => (button?.name ? [button] : []))
  const names = buttons.map(({ name }) => name ?? '')
  const tapped = await showText({ title: '提示', message: text ?? '', buttons: names })
  void updateOptActivitySiteRead('sysPop', id)
  const button = tapped && buttons[tapped - 1]
  if (button) await openTarget(targetOfPopupButton(button))
}

function pictureOf(popup: ActivitySite): string {
  const isPad = Math.min(screen.width, screen.height) >= TABLET_WIDTH
  return (isPad && withScheme(popup.padUrl)) || popup.picture
}

async function showActivity(popup: ActivitySite, picture: string): Promise<void> {
  const isTapped = await showPicture({ picture, name: popup.name })
  void updateOptActivitySiteRead('sysPop', popup.id)
  if (!isTapped) return
  if (popup.optActivityPlanId) {
    setAliLog('main_popUp_activity_id_click', String(popup.optActivityPlanId))
  }
  await openTarget(targetOfJump(popup), ['taobaohomePage_activityModal', '点击首页活动窗口'])
}

/**
 * What the maker lays over home. Each waits for its picture, and until home is free: none interrupts an
 * order. `isBusy` is also held by what else lays itself over home.
 */
export function useHomePopups(isBusy: Ref<boolean>): void {
  const home = useScreen()
  const isFree = () => home.isOnTop.value && !AppContext.isLocked && !isBusy.value

  function whenFree<Item>(
    waiting: Ref<Item | undefined>,
    hasArrived: (item: Item) => Promise<boolean>,
    show: (item: Item) => Promise<void>,
  ) {
    const arrived = shallowRef<Item>()
    async function fetchWaiting(item?: Item) {
      if (item && (await hasArrived(item))) arrived.value = item
    }
    async function showWaiting(item?: Item) {
      if (!item || isBusy.value) return
      // Both are set before the first `await`, so the other popup already finds home taken.
      waiting.value = undefined
      isBusy.value = true
      await show(item).finally(() => (isBusy.value = false))
    }
    // A newer item may replace the waiting one while a picture loads. The two then differ, and
    // nothing is ready until the newer picture has come.
    const ready = () => (waiting.value === arrived.value ? waiting.value : undefined)
    watch(waiting, fetchWaiting, { immediate: true })
    // Gives nothing while home is not free, so that becoming free changes the value and sets off
    // the watcher.
    watch(() => (isFree() ? ready() : undefined), showWaiting)
  }

  const popup = shallowRef<ActivitySite>()
  whenFree(
    popup,
    async (item) => isText(item) || pictureArrives(pictureOf(item)),
    (item) => {
      setAliLog('main_popUp_activity_id_pv', String(item.optActivityPlanId))
      return isText(item) ? askWithWords(item) : showActivity(item, pictureOf(item))
    },
  )
  whenFree(
    jpushActivityItem,
    (item) => pictureArrives(withScheme(item.image)),
    async (item) => {
      const picture = withScheme(item.image)
      if (await showPicture({ picture, name: item.msgTypeName })) await doJpushActivity(item)
    },
  )

  home.onEnter(async function getShowMainPopUpSite() {
    const served = isShowMainPopUp ? undefined : await getOptActivitySite('sysPop')
    // Without an answer the flag stays down and the next entry asks again; an empty list does
    // count as an answer. The second test covers two entries whose requests overlapped.
    if (!served || isShowMainPopUp) return
    isShowMainPopUp = true
    if (served[0]?.id) popup.value = served[0]
  })
}
