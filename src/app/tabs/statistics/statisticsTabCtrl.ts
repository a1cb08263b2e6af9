/*
 * Drives the statistics tab: today's figures, the switch that hides the balance, and the marks on
 * new reports. The figures live in one reactive object that the loaders fill independently, and
 * the page sees them through computed values. What the user switches is changed on the screen
 * first and saved afterwards.
 */
import { computed, reactive, ref, type Ref } from 'vue'
import { setting } from '@/domain/company/settings'
import { getUserAccResource } from '@/foundation/core/appContext'
import { saveOrUpdateUserConfig, userConfigText } from '@/foundation/core/commonDataInterface'
import { unlessFailed } from '@/foundation/core/http'
import { tip } from '@/foundation/core/remembered'
import { lbCurrency } from '@/foundation/core/numbers/money'
import { go, reportFailure, toastShow, useScreen } from '@/foundation/platform'
import { useScanner } from '@/foundation/services'
import { onHandleTap } from '@/foundation/session/functionTaps'
import type { AppFunction } from '@/foundation/session/menu'
import { onNewDay } from '@/foundation/widgets'
import { showReportPushTips } from './albumReportTip'
import { getBalanceSum, getSaleSummary, getShopPostSummary } from './api'

const BALANCE_SHOWN = 'banlanceAmountSumShowed'
const NO_FIGURE = '—'

const newness = (name: string) => tip(name, { for: 'user', closed: '1' })

/** The reports that are marked as new until they have been opened. */
const NEW_FUNCTIONS: Record<string, Ref<boolean> | undefined> = {
  SALESSTATISTICS: newness('salesstatistics'),
  GOODSANALYSIS: newness('hotorunsalegoodssalevolume'),
  GOODSSUMMARYREPORT: newness('goodssummaryreport'),
}

/**
 * Loaded once for each visit of the tab, and anew when it was left open over night. Without its right, a
 * figure is masked and not asked for.
 */
function useTodaysFigures() {
  // These texts stay for as long as nothing is loaded, which is for good where the right is
  // missing.
  const figures = reactive({
    balance: '...',
    saleNumber: '**',
    saleAmount: '**',
    postViews: '***',
    viewers: '***',
  })

  async function loadBalance() {
    // An empty text becomes the dash. If the request fails, the previous text stays, since nothing
    // is written before the reply.
    figures.balance = lbCurrency(await getBalanceSum()) || NO_FIGURE
  }

  async function loadSales() {
    // The dash is set before the request, so it also stands there after a failure, and a reload
    // over night does not leave yesterday's figures in place.
    figures.saleNumber = figures.saleAmount = NO_FIGURE
    const { saleNumber, sumTrueAmount } = await getSaleSummary()
    // `??` keeps a real zero: 0 sales show as "0", and only a missing number becomes the dash.
    figures.saleNumber = String(saleNumber ?? NO_FIGURE)
    figures.saleAmount = lbCurrency(sumTrueAmount) || NO_FIGURE
  }

  async function loadAlbum() {
    figures.postViews = figures.viewers = NO_FIGURE
    const { postViewCount, viewClientCount } = await getShopPostSummary()
    figures.postViews = String(postViewCount ?? NO_FIGURE)
    figures.viewers = String(viewClientCount ?? NO_FIGURE)
  }

  // The requests run side by side, and each has its own catch, so one failure leaves the other
  // figures alone. The rights are asked again at every load.
  function load() {
    if (getUserAccResource('financeManView')) loadBalance().catch(reportFailure)
    if (getUserAccResource('saleReportView')) loadSales().catch(reportFailure)
    if (getUserAccResource('shopPostReportView')) loadAlbum().catch(reportFailure)
  }

  load()
  onNewDay(load)
  return figures
}

const goToAblumNews = () => go('eventmenu.brdShopPhotoAlbumNews')

/**
 * With serial numbers switched off, she is told where to enable them instead of being led to the
 * list.
 */
function gotoSerialNoList() {
  if (setting('snlistEnable')) return go('eventmenu.serialNoList')
  return toastShow('未开启序列号功能，请到系统参数中开启')
}

export function useStatisticsTab() {
  const screen = useScreen()
  const figures = useTodaysFigures()
  // A missing entry counts as "0", so the balance is hidden until she has chosen to show it.
  const isBalanceShown = ref((userConfigText(BALANCE_SHOWN) ?? '0') !== '0')

  // The scanner stays connected, but a code means nothing here.
  useScanner()
  // Passed as a function because the invitation asks only after its requests, when another screen
  // may be on top.
  screen.onEnter(() => showReportPushTips(() => screen.isOnTop.value))

  // The switch takes effect at once and is stored as 1 or 0. A failed save does not turn it back,
  // but the choice is then not kept.
  function toggleShow() {
    isBalanceShown.value = !isBalanceShown.value
    const shown = Number(isBalanceShown.value)
    return unlessFailed(saveOrUpdateUserConfig(BALANCE_SHOWN, shown, { ignoreError: true }))
  }

  // The mark is removed on the tap itself, whatever comes of opening the function. Functions
  // outside the table have no mark to remove.
  function open(tapped: AppFunction) {
    const isNew = NEW_FUNCTIONS[tapped.key]
    if (isNew?.value) isNew.value = false
    return onHandleTap(tapped)
  }

  // Hiding the balance only replaces its text. The sum is loaded regardless, so showing it needs
  // no new request.
  return {
    balance: computed(() => (isBalanceShown.value ? figures.balance : '******')),
    today: computed(() => [
      { label: '销售笔数', text: figures.saleNumber },
      { label: '销售金额', text: figures.saleAmount },
      { label: '相册浏览', text: figures.postViews, onTap: goToAblumNews },
      { label: '浏览客户', text: figures.viewers, onTap: goToAblumNews },
    ]),
    isBalanceShown,
    toggleShow,
    // Reads the ref itself, so a mark disappears from the page as soon as `open` clears it.
    isNew: ({ key }: AppFunction) => !!NEW_FUNCTIONS[key]?.value,
    open,
    gotoSerialNoList,
  }
}
