import type { Right } from '@/foundation/core/constants/rights'
import { AppContext } from '@/foundation/core/appContext'
import { getDmsDocument } from '@/foundation/core/commonDataInterface'
import { setLog } from '@/foundation/core/log'
import { checkRight, currentState, goByName } from '@/foundation/platform'
import type { ScreenName } from '@/foundation/platform/screens'
import { openLink, openLinkInIframe } from '@/foundation/services/links/links'
import { openVideoPlayer, VideoState } from '@/foundation/services/video/playVideo'
import { openShopPage } from '../home/entries'
import { shareShopLink } from '../shareShopLink'

export interface LessonButton {
  text?: string
  key?: string
  keyLabel?: string
  isVideo?: boolean
  videoThumb?: string
  isShare?: boolean
  isUrl?: boolean
  /** A page's address, or the name of a screen. */
  url?: string
  openInApp?: boolean
  isInApp?: boolean
  /** Spelled so in the document. */
  authoriy?: Right
  param?: object
}

interface Lesson {
  title?: string
  content?: string
  buttons?: LessonButton[]
}

interface LessonShare {
  shareTitle?: string
  description?: string
  shareImg?: string
  shareLink?: string
}

/** The document is the list of the lessons, or holds it beside what its share button sends. */
export async function getDmsShopLessonConfigs() {
  const published = await getDmsDocument<Lesson[] | (LessonShare & { lessons?: Lesson[] })>(
    'brdShopLessons',
  )
  return Array.isArray(published)
    ? { lessons: published }
    : { ...published, lessons: published.lessons ?? [] }
}

export function shareLessons({ shareTitle, description, shareImg, shareLink }: LessonShare) {
  const url = shareLink ? `${shareLink}?salerId=${AppContext.mainUserConfig?.userId}` : ''
  return shareShopLink({ url, title: shareTitle, description, thumb: shareImg })
}

/** The screens that the lessons reach as the shop's menu does, by the right that a button names. */
const SHOP_PAGES: Partial<Record<Right, ScreenName[]>> = {
  payConfig: ['eventmenu.brdPaymentSet'],
  shopOrderView: ['eventmenu.brdOrderList'],
  freightConfig: ['eventmenu.brdShippingSet'],
  marketingManagementView: ['eventmenu.brdCouponList', 'eventmenu.flashSale'],
}

/** Only where a right has several does the address tell which. */
function shopPageOf({ authoriy, url }: LessonButton): ScreenName | undefined {
  const pages = (authoriy && SHOP_PAGES[authoriy]) ?? []
  return pages.length > 1 ? pages.find((page) => page === url) : pages[0]
}

function openTarget(button: LessonButton, title = '') {
  const { url, openInApp, isInApp, authoriy, param } = button
  if (!url) return undefined
  if (openInApp) return openLinkInIframe(title, url)
  if (!isInApp) return openLink(url, true)
  const shopPage = shopPageOf(button)
  if (shopPage) return openShopPage(shopPage)
  return checkRight(authoriy) && goByName(url, param)
}

export async function openLesson(button: LessonButton, lesson: Lesson, share: () => unknown) {
  const { key, keyLabel, isVideo, isShare, isUrl, url, videoThumb: titleImgUrl } = button
  if (key && keyLabel) setLog(currentState(), key, keyLabel)
  if (isVideo) await openVideoPlayer({ video: { videoState: VideoState.normal, url, titleImgUrl } })
  if (isShare) await share()
  if (isUrl) await openTarget(button, lesson.title)
}
