import { computed, nextTick, onScopeDispose, ref, shallowRef, watch } from 'vue'
import { AppContext, getUserAccResource } from '@/foundation/core/appContext'
import { lruPersistCache } from '@/foundation/core/lruPersistCache'
import { getUserConfig, saveOrUpdateUserConfig } from '@/foundation/core/commonDataInterface'
import { decodeConfigValue } from '@/foundation/core/commonDataInterface/configValue'
import { unlessFailed } from '@/foundation/core/http'
import { setAliLog } from '@/foundation/core/log'
import { compareDatesByParts } from '@/foundation/core/time/dates'
import { defineWindow, go, reportFailure, toastShow, useScreen } from '@/foundation/platform'
import { pluginProxy } from '@/foundation/plugins'
import { onNewDay, showMenu } from '@/foundation/widgets'
import { getOverview } from '../api'
import {
  DATE_RANGE,
  FIGURE_GROUPS,
  firstSettings,
  periodOf,
  storedSettings,
  type FigureGroup,
  type FigureSettings,
  type Overview,
} from '../rules/figures'

const DOCUMENT = 'customHomePageData'

const editSettings = defineWindow(() => import('./FigureSettingsWindow.vue'))

const saveCustomHomePageData = (settings: FigureSettings, ignoreError = false) =>
  saveOrUpdateUserConfig(DOCUMENT, settings, { device: null, ignoreError })

async function readSettings(): Promise<FigureSettings> {
  const text = await getUserConfig(DOCUMENT, { ignoreError: true })
  const stored = storedSettings(decodeConfigValue(text ?? ''))
  if (stored) return stored
  const first = firstSettings(getUserAccResource)
  void unlessFailed(saveCustomHomePageData(first, true))
  return first
}

type Overviews = Partial<Record<FigureGroup['name'], Overview>>

/** The figures live and go with the home screen, so the next user never sees them. */
export function useFigures() {
  const screen = useScreen()
  const settings = shallowRef<FigureSettings>()
  const overviews = shallowRef<Overviews>({})
  /** When the latest load ended well. Nothing while one runs. */
  const updateTime = ref<number>()
  let loadedAt = 0
  /** Her own work has changed them since: they would be wrong, and not only old. */
  let isOutdated = false
  const hasFailed = ref(false)
  const groups = computed(() => FIGURE_GROUPS.filter(({ flag }) => settings.value?.[flag]))

  let latest = 0
  onScopeDispose(() => latest++)

  async function loadGroups(loaded: Overviews, isOvertaken: () => boolean) {
    const chosen = settings.value ?? (await readSettings())
    if (isOvertaken()) return
    settings.value = chosen
    for (const { name } of groups.value) {
      const overview = await getOverview(name, chosen.selectDateValue)
      if (isOvertaken()) return
      if (overview) loaded[name] = overview
      overviews.value = { ...overviews.value, ...loaded }
    }
    updateTime.value = loadedAt = Date.now()
    isOutdated = false
  }

  async function load() {
    const attempt = ++latest
    updateTime.value = undefined
    hasFailed.value = false
    const loaded: Overviews = {}
    await loadGroups(loaded, () => attempt !== latest).catch(() => {
      if (attempt !== latest) return
      // The groups before the one that failed are as new as they can be.
      if (isOutdated) overviews.value = loaded
      hasFailed.value = true
    })
  }

  /** What is shown would pass for the answer to the new question. */
  function loadAfresh() {
    overviews.value = {}
    return load()
  }

  /** The choice holds on the screen even when it cannot be stored. */
  function change(changes: Partial<FigureSettings>) {
    if (!settings.value) return undefined
    settings.value = { ...settings.value, ...changes }
    return saveCustomHomePageData(settings.value).catch(reportFailure)
  }

  async function choosePeriod(tap: Event) {
    const current = settings.value?.selectDateValue
    const items = DATE_RANGE.map((period) => ({ ...period, checked: period.value === current }))
    const period = await showMenu(tap, items)
    if (!period) return
    setAliLog(screen.name, 'dateRangeInfoChange')
    void change({ selectDateValue: period.value, selectDateText: period.text })
    await loadAfresh()
  }

  async function openSettings() {
    const edited = settings.value && (await editSettings({ settings: settings.value }))
    if (!edited) return
    const [saved] = await Promise.all([change(edited), load()])
    if (saved?.content) toastShow(saved.content, { duration: 'short' })
  }

  function goSaleReport() {
    const timePeriod = periodOf(settings.value?.selectDateValue ?? 0)?.timePeriod
    lruPersistCache.put('saleQueryCondition', JSON.stringify({ timePeriod }))
    return go('eventmenu.saleReportDetail')
  }

  let isRenewing = false
  /** Colleagues sell too. Coming back with a document of one's own asks twice, and loads once. */
  async function renew() {
    if (isRenewing || !screen.isShown.value) return
    isRenewing = true
    await nextTick()
    isRenewing = false
    // The app stays open over night, and yesterday's figures are not today's.
    const isOld = !compareDatesByParts(loadedAt, Date.now(), ['month', 'day'])
    await (isOld ? loadAfresh() : load())
  }

  watch(
    () => AppContext.rights,
    () => {
      settings.value = undefined
      if (AppContext.isSignedIn) void loadAfresh()
    },
    { immediate: true },
  )
  screen.onStale(['documents', 'stock', 'goods', 'balances', 'clients'], () => {
    isOutdated = true
    return renew()
  })
  screen.onReturn(renew)
  onScopeDispose(pluginProxy.app.onResume(renew))
  onNewDay(renew)

  return {
    settings,
    groups,
    overviews,
    updateTime,
    hasFailed,
    load,
    choosePeriod,
    openSettings,
    toggleShown: () => change({ isShowData: !settings.value?.isShowData }),
    goSaleReport,
  }
}
