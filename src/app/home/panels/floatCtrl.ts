/*
 * Chooses what home's one floating button stands for. Three sources each give a function that
 * returns their float or nothing, and `useFloat` calls them in order inside one `computed`, so the
 * button changes as soon as a source gains or loses its float. Help is the last resort, and even
 * that gives way while `smallIconActivity` is set.
 */
import { computed, shallowRef } from 'vue'
import { isRecord } from '@/foundation/core/keyValueStore'
import { tip } from '@/foundation/core/remembered'
import { parseJson } from '@/foundation/core/text/texts'
import { setAliLog, setLog } from '@/foundation/core/log'
import { go, mayOpen, useScreen } from '@/foundation/platform'
import { showHelpModal } from '@/foundation/services/help/showHelpModal'
import {
  targetOfActivity,
  targetOfJump,
  type ActivityLink,
} from '@/foundation/services/links/targetRules'
import { openTarget } from '@/foundation/services/links/targets'
import { pushedFloat } from '@/foundation/services/push/activities'
import { getOptActivitySite, updateOptActivitySiteRead } from '@/foundation/services/slots/api'
import type { ActivitySite } from '@/foundation/services/slots/types'
import { smallIconActivity } from '../banners/bannersCtrl'

interface Float {
  label: string
  picture?: string
  /** Without a picture: the name of one of Vant's icons. */
  icon?: string
  open: () => unknown
  close?: () => void
}

interface PushedFloat extends ActivityLink {
  endTime?: number | string
  image?: string
  isShowCloseButton?: boolean
  clickHide?: boolean
  logClick?: string
}

const STATE = 'eventmenu.main'

/** What the maker aims at this user. */
function useTargetedFloat() {
  const item = shallowRef<ActivitySite>()
  void getOptActivitySite('floatBtn').then((items) => {
    const first = items?.[0]
    // Without a picture or a plan id nothing is offered, and the next source gets its chance.
    if (!first?.picture || !first.optActivityPlanId) return
    item.value = first
    setAliLog(STATE, `main_float_button_id_pv_${first.optActivityPlanId}`)
  })

  function handlerMainFloatButton(tapped: ActivitySite) {
    setAliLog(STATE, `main_float_button_id_click_${tapped.optActivityPlanId}`)
    // A float whose `globalPriority` is 1 stays after the tap; another makes room at once for the
    // next source.
    if (tapped.globalPriority !== 1) item.value = undefined
    void updateOptActivitySiteRead('floatBtn', tapped.id)
    return openTarget(targetOfJump(tapped))
  }

  return (): Float | undefined => {
    const shown = item.value
    return (
      shown && {
        label: shown.name || '活动',
        picture: shown.picture,
        open: () => handlerMainFloatButton(shown),
      }
    )
  }
}

/** Offered until it has been tapped once. */
function useWechatFloat() {
  const isOffered = tip('wechatPlatformFloat', { for: 'user', closed: 'false' })

  function open() {
    isOffered.value = false
    return go('eventmenu.weChatPlatform')
  }

  return (): Float | undefined =>
    isOffered.value && mayOpen('eventmenu.weChatPlatform')
      ? { label: '微信自动运营', icon: 'wechat', open }
      : undefined
}

/** What a push has brought, until its end. */
function usePushedFloat() {
  const screen = useScreen()
  const record = shallowRef<PushedFloat>()

  // The stored text goes too, or the next entry would read the same float back.
  function close() {
    pushedFloat.value = ''
    record.value = undefined
  }

  function doWhetherShowJpushFloat() {
    const kept = parseJson(pushedFloat.value)
    record.value = isRecord(kept) ? kept : undefined
    // The end is checked on entry and when a push reports, not by a timer. A float without
    // `endTime` gives NaN, for which the comparison is false, so it stays until closed.
    if (Date.now() > Number(record.value?.endTime)) close()
  }

  function open(tapped: PushedFloat) {
    setLog(STATE, tapped.logClick || 'JpushActivityFloat_click', 'Corvio首页活动浮窗点击')
    // Closing first does no harm to the next step, since `tapped` still holds the record that
    // `close` takes out of `record`.
    if (tapped.clickHide) close()
    return openTarget(targetOfActivity(tapped))
  }

  screen.onEnter(doWhetherShowJpushFloat)
  screen.on('jpushActivityFloat', doWhetherShowJpushFloat)

  return (): Float | undefined => {
    const shown = record.value
    return (
      shown && {
        label: shown.title || '活动',
        picture: shown.image,
        open: () => open(shown),
        close: shown.isShowCloseButton ? close : undefined,
      }
    )
  }
}

const HELP: Float = {
  label: '使用帮助',
  icon: 'question-o',
  open() {
    setAliLog(STATE, 'shake_move_button_click')
    return showHelpModal(STATE)
  },
}

/** Home has one floating button, which stands for the first of these that there is. */
export function useFloat() {
  // Called once, during setup, because they register screen handlers and send a request. Only the
  // functions they return run again in the `computed`.
  const [targeted, wechat, pushed] = [useTargetedFloat(), useWechatFloat(), usePushedFloat()]
  return computed(
    () => targeted() ?? wechat() ?? pushed() ?? (smallIconActivity.value ? undefined : HELP),
  )
}
