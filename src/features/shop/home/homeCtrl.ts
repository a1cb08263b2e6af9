/*
 * Drives the shop home: figures, tips, activity picture, example shops and links. Each part loads
 * by itself and fills its own ref, so the screen can be drawn at once and completed as replies
 * come in. The figures load on entering, at the start of a new day and whenever refresh is called,
 * whereas the rest loads once at set-up. A loaded set of orders without a single order can lead to
 * the offer of lessons.
 */
import { computed, onScopeDispose, ref, shallowRef } from 'vue'
import { AppContext, getUserAccResource } from '@/foundation/core/appContext'
import { unlessFailed, withQuery } from '@/foundation/core/http'
import { remembered, tip } from '@/foundation/core/remembered'
import { setLog, umengOnEventWithLabel, umengOnEventWithParameters } from '@/foundation/core/log'
import { currentState, go, showConfirm, useScreen } from '@/foundation/platform'
import { openLink, openLinkInIframe } from '@/foundation/services/links/links'
import { isMiniProgramAuthorised } from '@/foundation/services/sharing/miniPrograms'
import { getBrdOrderStatus } from '@/foundation/services/shopOrders/pendingOrders'
import { onNewDay } from '@/foundation/widgets'
import { getOrdersByDay, getVisitorNumber } from '../figuresApi'
import { isStillRunning, orderFigures } from '../rules/orderFigures'
import {
  getActivity,
  getBrdBannerData,
  getShopCases,
  getUnsettledAmount,
  type PublishedLink,
} from './api'
import { useShopSharing } from './sharing'

const lastBanner = remembered('brdBannerData', { for: 'device' })
const areTipsDue = remembered('isShowBrdListTips', { for: 'user', as: ['1', '0'] })

/** The maker's tips, until the user has read them. They come back when the maker changes them. */
function useTips() {
  const tips = ref<string>()

  async function load() {
    const published = await getBrdBannerData()
    if (!published) return
    const text = JSON.stringify(published)
    // Compares the whole document as text, so a change in any of its fields makes the tips due
    // again. On a device with nothing stored yet, the first document counts as changed too.
    if (lastBanner.value !== text) {
      areTipsDue.value = true
      lastBanner.value = text
    }
    // Must follow the comparison, which may just have made the tips due. When the text is the same
    // and the user has closed it, nothing is shown.
    if (areTipsDue.value) tips.value = published.tips
  }
  void load()

  function close() {
    // Remembered for the user, so the same tips stay away on later visits.
    areTipsDue.value = false
    tips.value = undefined
  }
  return { tips, closeTips: close }
}

const LESSONS = '商城开店教程'

function toShopLessonPage(key: string, label: string) {
  setLog(currentState(), key, label)
  return go('eventmenu.BrdShopLesson')
}

const areLessonsNew = tip('isShowBrdShopLesson', { for: 'user', closed: '1' })

/** A shop without orders is perhaps still being set up. Each user is asked once. */
async function offerLessons() {
  // The orders arrive some time after entering, and the user may have moved on by then. In that
  // case the offer is not used up and can still be made on a later visit.
  if (!areLessonsNew.value || currentState() !== 'eventmenu.brdMain') return
  // Cleared before the question, so a refresh while the dialog is open does not ask a second time.
  areLessonsNew.value = false
  const buttons = ['以后再说', '去看看'] as const
  if (await showConfirm('三步开好店，当天就能接单', { title: LESSONS, buttons })) {
    await toShopLessonPage('brdShopLesson-popup-click', '我的Brindle-课程弹框')
  }
}

/** Each figure is 0 until it has arrived, and stays so when it cannot be read. None waits for another. */
function useFigures() {
  const figures = shallowRef(orderFigures([]))
  const totalCount = ref(0)
  const unsettled = ref(0)

  async function loadOrders() {
    const days = (await unlessFailed(getOrdersByDay())) ?? []
    figures.value = orderFigures(days)
    // A failed read gives no days at all. The test of the length keeps it from being taken for a
    // shop without orders.
    if (days.length > 0 && !figures.value.ordersNumber) await offerLessons()
  }
  const loadVisitors = async () =>
    (totalCount.value = (await unlessFailed(getVisitorNumber())) ?? 0)
  const loadUnsettled = async () =>
    (unsettled.value = (await unlessFailed(getUnsettledAmount())) ?? 0)

  function refresh() {
    // Rights are read at each refresh. Without one, the array below holds false instead of a
    // promise, which Promise.all accepts, and the figure stays at 0.
    const mayView = getUserAccResource('shopOrderView')
    return Promise.all([
      getBrdOrderStatus(),
      mayView && loadOrders(),
      mayView && loadVisitors(),
      getUserAccResource('proxyAccountCashView') && loadUnsettled(),
    ])
  }
  return { figures, totalCount, unsettled, refresh }
}

function useActivity() {
  const activity = shallowRef<{ picture: string; open: () => unknown }>()
  void getActivity().then((published) => {
    const { endTime, bannerImg: picture, links = '' } = published ?? {}
    // Shows nothing without a picture or once the end has passed; a failed read has no picture and
    // ends here too.
    if (!picture || !isStillRunning(endTime, Date.now())) return
    activity.value = { picture, open: () => openLinkInIframe('', links) }
  })
  return activity
}

/** Tells the maker how long the home was used. */
function logStay() {
  const begin = Date.now()
  const { userId, cid } = AppContext.mainUserConfig ?? {}
  umengOnEventWithLabel('brdMainPage', '我的Brindle曝光访问')
  // Runs when the scope of the screen is disposed of, so logStay has to be called during set-up.
  // The stay is in milliseconds: from 1,000 to 61,000 gives 60,000.
  onScopeDispose(() =>
    umengOnEventWithParameters('brdMainPageStayTime', {
      userId,
      cid,
      stayTime: Date.now() - begin,
    }),
  )
}

/**
 * Opens the link at once, despite its name, and returns the outcome; an entry without a link does
 * nothing.
 */
export function getLinkAction({ link, title, isInApp, openInApp }: PublishedLink) {
  if (!link) return undefined
  const { userId, cid } = AppContext.mainUserConfig ?? {}
  const url = withQuery(link, { userId, cid })
  // The frame is used only when openInApp is set and isInApp is not. If both are set, or just
  // isInApp, openLink gets true; if neither is, it gets the unset flag.
  return openInApp && !isInApp ? openLinkInIframe(title ?? '', url) : openLink(url, isInApp)
}

export function useShopHome() {
  const screen = useScreen<'eventmenu.brdMain'>()
  const { figures, totalCount, unsettled, refresh } = useFigures()
  // Starts as true and stays so when the state cannot be read, so a missing authorisation is
  // reported only once it is known.
  const isAuthorise = ref(true)
  const slideDatas = shallowRef<Awaited<ReturnType<typeof getShopCases>>>([])

  logStay()
  void unlessFailed(isMiniProgramAuthorised().then((is) => (isAuthorise.value = is)))
  void getShopCases().then((cases) => (slideDatas.value = cases))

  // Entering loads the figures anew, and so does a change of day while the home stays open, since
  // they are counted by day.
  screen.onEnter(refresh)
  onNewDay(refresh)

  return {
    figures,
    totalCount,
    unsettled,
    refresh,
    isAuthorise,
    slideDatas,
    ...useTips(),
    activity: useActivity(),
    hasUnsettled: computed(() => unsettled.value > 0),
    openBrdShareModal: useShopSharing(),
    openLessons: () =>
      toShopLessonPage('brdShopLesson-shop-open-banner-click', `点击【${LESSONS}】横幅`),
  }
}
