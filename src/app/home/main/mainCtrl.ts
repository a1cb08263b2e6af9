import { computed, onScopeDispose, ref } from 'vue'
import { AppContext, getUserAccResource } from '@/foundation/core/appContext'
import { saveOrUpdateUserConfig } from '@/foundation/core/commonDataInterface'
import { setAliLog } from '@/foundation/core/log'
import { nextPaint, useScreen } from '@/foundation/platform'
import { pluginProxy } from '@/foundation/plugins'
import { lockApp } from '../../entry/gesture/lockApp'
import { isGestureLockOn } from '@/foundation/session/gesture/lockStore'
import { loadCertificate } from '@/foundation/session/industry/industryConfig'
import { onHandleTap } from '@/foundation/session/functionTaps'
import { Menu } from '@/foundation/session/menu'
import { openSideMenu } from '../../tabs/sideMenu/openSideMenu'
import { onSwipe } from '../../tabs/sideMenu/swipe'
import { dayLabel, greetingAt } from '../rules/greeting'
import { useShortcuts } from './useShortcuts'

/** The app stays open over night, and must not wish a good evening in the morning. */
function useTimeOfEntry() {
  const now = ref(new Date())
  const update = () => (now.value = new Date())
  useScreen().onReturn(update)
  onScopeDispose(pluginProxy.app.onResume(update))
  return now
}

/** The company may have declared another trade on another device. */
async function refreshIndustry() {
  await nextPaint()
  if (AppContext.mainCompany) await loadCertificate().catch(() => undefined)
}

/** The chosen layout stays on the screen even when it could not be stored. */
async function toggleNewOldButton() {
  const isNewer = !AppContext.isShowNewPage
  AppContext.isShowNewPage = isNewer
  setAliLog('eventmenu.main', isNewer ? 'homePageNewStyle' : 'homePageOldStyle')
  await saveOrUpdateUserConfig('isShowNewHomePage', isNewer ? '1' : '0', { device: null })
}

export function useHome() {
  const screen = useScreen<'eventmenu.main'>()
  if (screen.params.isAutoLogin && isGestureLockOn()) void lockApp()
  screen.onReturn(refreshIndustry)

  const now = useTimeOfEntry()
  return {
    greeting: computed(() => greetingAt(now.value)),
    today: computed(() => dayLabel(now.value)),
    checkMenus: useShortcuts(),
    maySell: computed(() => getUserAccResource(Menu.WHOLESALEORDER.authority)),
    openSaleOrder: () => onHandleTap(Menu.WHOLESALEORDER),
    openMenu: () => openSideMenu(),
    dragMenu: onSwipe('right', openSideMenu),
    toggleNewOldButton,
  }
}
