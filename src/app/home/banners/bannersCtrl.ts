/*
 * Feeds the home screen's slides, its activity icon and its notice of a new version. Each follows
 * the same path: fetch what is published, compare it with the clock or with what this device
 * remembers, and put the result in a shallow ref for the view. A fetch that brings nothing leaves
 * slides and notice as they were, but clears the activity. Opening any of them is passed on to the
 * link services.
 */
import { shallowRef } from 'vue'
import { getDmsDocument } from '@/foundation/core/commonDataInterface'
import { unlessFailed } from '@/foundation/core/http'
import { isRecord } from '@/foundation/core/keyValueStore'
import { remembered } from '@/foundation/core/remembered'
import { useScreen } from '@/foundation/platform'
import { openLinkInIframe } from '@/foundation/services/links/links'
import {
  targetOfJump,
  targetOfNewActivity,
  type NewActivity,
} from '@/foundation/services/links/targetRules'
import { openTarget } from '@/foundation/services/links/targets'
import { getOptActivitySite, updateOptActivitySiteRead } from '@/foundation/services/slots/api'
import type { ActivitySite } from '@/foundation/services/slots/types'
import { ageBanners, type SeenBanner } from './bannerAges'

const MOST_SLIDES = 6
const seenSlides = remembered('bannerSlidesCache', { for: 'device', as: Array.isArray })

function handleBannerSlidesCache(slides: ActivitySite[]): void {
  // Stored data may be missing or hold empty entries, which would break the lookup by id.
  const stored: SeenBanner[] = seenSlides.value?.filter(Boolean) ?? []
  // Slides without an id cannot be remembered, so they are shown but never age.
  const ids = slides.flatMap(({ id }) => id ?? [])
  const { kept, ignored } = ageBanners(ids, stored, Date.now())
  // Ignored banners drop out of the memory as they are reported; one that is served again
  // afterwards counts as new from that moment.
  seenSlides.value = kept
  for (const { id } of ignored) void updateOptActivitySiteRead('mainBanner', id)
}

/** Asked for at every entry. After a failure the former slides stay. */
export function useSlides() {
  const slides = shallowRef<ActivitySite[]>([])
  useScreen().onEnter(async () => {
    // The cut to six comes before the pictures are looked at, so a slide without one uses up a
    // place: with one such among the first six, five are shown.
    const served = (await getOptActivitySite('mainBanner'))?.slice(0, MOST_SLIDES)
    // An empty list is not stopped here and clears the slides; only a missing one keeps the
    // former.
    if (!served) return
    handleBannerSlidesCache(served)
    slides.value = served.filter(({ picture }) => picture)
  })
  return {
    slides,
    openSlide: (slide: ActivitySite) => openTarget(targetOfJump(slide)),
    /** Its picture cannot be loaded. */
    dropSlide: (lost: ActivitySite) =>
      (slides.value = slides.value.filter((slide) => slide !== lost)),
  }
}

/** The maker's activity that is running now, if there is one. */
export const smallIconActivity = shallowRef<NewActivity>()

export async function loadSmallIconActivity(): Promise<void> {
  const published = await unlessFailed(getDmsDocument<{ newActivity?: NewActivity }>('common'))
  const { startTime = 0, endTime = 0 } = published?.newActivity ?? {}
  // Missing times count as 0, so an activity without an end is never running. Both bounds are
  // exclusive.
  const isRunning = startTime < Date.now() && Date.now() < endTime
  smallIconActivity.value = isRunning ? published?.newActivity : undefined
}

export const openNewActivity = (activity: NewActivity) =>
  openTarget(targetOfNewActivity(activity), [
    'taobaohomePage_homePageActivityButton',
    '点击首页活动按钮跳转淘宝',
  ])

const lastVersionTips = remembered('newVersionTipsInfo', { for: 'device' })
const isUnread = remembered('isShowNewVersionTips', { for: 'user', as: ['1', '0'] })

/** The maker's word on a new version, shown from when it changes until the user has opened it. */
export function useNewVersionTips() {
  // Stays undefined until there is a sound, unread notice, so the view can use it as its
  // condition.
  const tips = shallowRef<{ title: string; url: string }>()

  async function getHomePageBannerDmsData() {
    const published = await unlessFailed(getDmsDocument<unknown>('homePageBanner'))
    if (!isRecord(published)) return
    // The whole document is compared as text, so any change in it, even outside title and url,
    // makes the notice unread again.
    if (lastVersionTips.value !== JSON.stringify(published)) {
      lastVersionTips.value = JSON.stringify(published)
      isUnread.value = true
    }
    const { title, url } = published
    const isSound = typeof title === 'string' && typeof url === 'string'
    // The title and address come from a remote document, so both must be strings before they are
    // shown.
    if (isSound && isUnread.value) tips.value = { title, url }
  }

  function openTips({ title, url }: { title: string; url: string }) {
    // Marked as read before the link opens, so the notice does not return even if the page fails
    // to load.
    isUnread.value = false
    tips.value = undefined
    return openLinkInIframe(title, url)
  }

  // Started at setup and not awaited; the notice appears once the document has arrived.
  void getHomePageBannerDmsData()
  return { tips, openTips }
}
