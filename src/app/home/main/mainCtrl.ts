import { computed, onScopeDispose, ref, shallowRef, useTemplateRef, watch } from 'vue'
import { AppContext } from '@/foundation/core/appContext'
import { saveOrUpdateUserConfig } from '@/foundation/core/commonDataInterface'
import { setAliLog } from '@/foundation/core/log'
import {
  defineWindow,
  go,
  mayOpen,
  nextPaint,
  useLoad,
  useScreen,
  withSpinner,
} from '@/foundation/platform'
import { pluginProxy } from '@/foundation/plugins'
import { loadAhead } from '@/foundation/platform/loadOnDemand'
import { findScreen } from '@/foundation/platform/screens'
import { onNewDay } from '@/foundation/widgets/period/newDay'
import { configurationLoaded } from '@/foundation/session/afterLogin'
import { lockApp } from '../../entry/gesture/lockApp'
import { isGestureLockOn } from '@/foundation/session/gesture/lockStore'
import { industryRouter, loadCertificate } from '@/foundation/session/industry/industryConfig'
import { onSwipe } from '../../tabs/sideMenu/swipe'
import type { ActivityIcon } from '../types'
import { useShortcuts } from './useShortcuts'

const openSideMenu = defineWindow(() => import('../../tabs/sideMenu/SideMenu.vue'))

function wishAt(time: Date): string {
  const hour = time.getHours()
  if (hour < 4 || hour >= 18) return '晚上好'
  if (hour < 11) return '早上好'
  return hour < 13 ? '中午好' : '下午好'
}

const greetingAt = (time: Date) =>
  [wishAt(time), AppContext.mainUserInfo?.realName].filter(Boolean).join('，')

function dayLabel(time: Date): string {
  return `${time.getMonth() + 1}月${time.getDate()}日 星期${'日一二三四五六'[time.getDay()]}`
}

/** The app stays open over night, also on home, and must not wish a good evening in the morning. */
function useTimeOfEntry() {
  const now = ref(new Date())
  const update = () => (now.value = new Date())
  useScreen().onReturn(update)
  onScopeDispose(pluginProxy.app.onResume(update))
  onNewDay(update)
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

/** Home opens ahead of the company's settings. Where they were lost, it asks again at each entry. */
function useConfiguration() {
  const { failure, reload } = useLoad(configurationLoaded)
  useScreen().onReturn(reload)
  return { isConfigurationLost: failure, loadConfiguration: () => withSpinner(reload()) }
}

/**
 * All but the shortcuts waits for home's first paint and the company's settings. Where its code
 * cannot be fetched, home works without it, and asks again at the next entry.
 */
function useLaterParts() {
  const parts = shallowRef<typeof import('./laterParts')>()
  useScreen().onEnter(async () => {
    await nextPaint()
    parts.value ??= await import('./laterParts').catch(() => undefined)
  })
  return computed(() => (AppContext.mainCompany ? parts.value : undefined))
}

/** Another layout, or other shortcuts, are shown from their top. */
function useScrollToTop() {
  const body = useTemplateRef<HTMLElement>('body')
  watch([() => AppContext.isShowNewPage, () => AppContext.mainUserConfig?.mobileHomeCfg], () => {
    if (body.value) body.value.scrollTop = 0
  })
}

const maySell = () => mayOpen('eventmenu.saleEdit')

const SALE_AHEAD_AFTER_MS = 2000

/** Most work begins with a sale. Whoever looks at home for a moment finds its editor loaded. */
function useSaleAhead() {
  const screen = useScreen()
  let timer: ReturnType<typeof setTimeout> | undefined
  screen.onEnter(() => {
    const editor = maySell() && findScreen('eventmenu.saleEdit')
    if (editor) timer = setTimeout(() => void loadAhead(editor.load), SALE_AHEAD_AFTER_MS)
  })
  screen.onHide(() => clearTimeout(timer))
}

/** What it finds is shown by the company's settings, as on any screen. */
const loadSearch = () => withSpinner(configurationLoaded().then(() => import('../search/homeScan')))

export function useHome() {
  const screen = useScreen<'eventmenu.main'>()
  if (screen.params.isAutoLogin && isGestureLockOn()) void lockApp()
  screen.onReturn(refreshIndustry)

  useScrollToTop()
  useSaleAhead()

  const now = useTimeOfEntry()
  return {
    later: useLaterParts(),
    ...useConfiguration(),
    activityIcon: shallowRef<ActivityIcon>(),
    openSearch: async () => (await loadSearch()).openSearch(),
    scan: async () => (await loadSearch()).scanWithCamera(),
    greeting: computed(() => greetingAt(now.value)),
    today: computed(() => dayLabel(now.value)),
    checkMenus: useShortcuts(),
    maySell: computed(maySell),
    openSaleOrder: () => go(industryRouter.saleEdit),
    openMenu: () => openSideMenu(),
    dragMenu: onSwipe('right', openSideMenu),
    toggleNewOldButton,
  }
}
