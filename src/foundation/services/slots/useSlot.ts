/*
 * Offers one slot's first item to a component. Loading starts when the function is called, waits
 * for the next paint, then fills a shallow ref that the caller reads. Opening logs the tap,
 * reports the item as read and empties the ref before it follows the link; an activity message
 * skips the reporting and the emptying.
 */
import { shallowRef } from 'vue'
import { setAliLog } from '@/foundation/core/log'
import { nextPaint, useScreen } from '@/foundation/platform'
import { isScreenSaving } from '@/foundation/platform/useSave'
import { targetOfJump } from '../links/targetRules'
import { openTarget } from '../links/targets'
import { getOptActivitySite, updateOptActivitySiteRead } from './api'
import type { ActivitySite, SlotName } from './types'

/** The first item of a slot, asked for once the screen stands. */
export function useSlot(site: SlotName) {
  const screen = useScreen()
  const item = shallowRef<ActivitySite>()
  // An activity message stays, however often it is opened.
  const isMessage = site === 'activityMessage'

  function log(event: 'pv' | 'click', { optActivityPlanId: plan }: ActivitySite) {
    if (isMessage) setAliLog(`activity_message_${event}`, String(plan))
    else setAliLog(`activity_top_banner_${event}`, `${screen.name}_${plan}`)
  }

  async function load() {
    await nextPaint()
    item.value = (await getOptActivitySite(site))?.[0]
    if (item.value) log('pv', item.value)
  }

  function close() {
    // The id must be read before the ref is emptied. Without an item it is undefined, and then
    // nothing is sent.
    void updateOptActivitySiteRead(site, item.value?.id)
    item.value = undefined
  }

  async function handlerBannerActivitySite() {
    // Held in a local, because close empties the ref before the link is opened.
    const tapped = item.value
    if (!tapped || isScreenSaving()) return
    log('click', tapped)
    if (!isMessage) close()
    await openTarget(targetOfJump(tapped))
  }

  void load()
  return { item, open: handlerBannerActivitySite, close }
}
