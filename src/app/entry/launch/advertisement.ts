/*
 * Keeps a fetched list of advertisements between runs and shows its first entry over the home
 * screen. `getOpenActivityConfigs` fills the store and `showAdvertisement` draws on it, so what is
 * fetched after a showing waits for a later start. List, remaining count and last showing belong
 * to one advertisement, and are cleared together when it ends or another takes its place.
 */
import { isRecord } from '@/foundation/core/keyValueStore'
import { remembered } from '@/foundation/core/remembered'
import { setAliLog } from '@/foundation/core/log'
import { toastShow } from '@/foundation/platform'
import { targetOfAdvertisement } from '@/foundation/services/links/targetRules'
import { openTarget } from '@/foundation/services/links/targets'
import { isHomeFree } from '@/foundation/session/isHomeFree'
import { getOptActivitySite, updateOptActivitySiteRead } from '@/foundation/services/slots/api'
import { pictureArrives } from '@/foundation/services/slots/pictureArrives'
import type { ActivitySite } from '@/foundation/services/slots/types'
import { showFullPicture } from './showFullPicture'

// The maker's advertisement is fetched in one run and shown at the start of the next ones.

const EXPOSURES = 3

const isList = (value: unknown): value is ActivitySite[] =>
  Array.isArray(value) && value.every(isRecord)
/**
 * An empty list passes `isList` too, and `storedAdvertisement` then gives undefined.
 */
const fetched = remembered('advertisementConfogList_', { for: 'company', as: isList })
const timesLeft = remembered('advertisementHaveShowTimes_', { for: 'company' })
/** In milliseconds. */
const lastShown = remembered('advertisementLastShowTime_', { for: 'company' })

const storedAdvertisement = () => fetched.value?.[0]

function removeAdvertiseStorage(): void {
  fetched.value = timesLeft.value = lastShown.value = undefined
}

/**
 * The store is emptied before the request goes out, so a failed report does not bring the
 * advertisement back from it.
 */
function endAdvertisement({ id }: ActivitySite): Promise<void> {
  removeAdvertiseStorage()
  return updateOptActivitySiteRead('advertisingPage', id)
}

/** One that is stored already keeps its count of exposures. */
export async function getOpenActivityConfigs(): Promise<void> {
  const list = await getOptActivitySite('advertisingPage')
  if (!list) return
  // An empty reply has no first id, so it clears whatever advertisement is stored.
  if (list[0]?.id !== storedAdvertisement()?.id) removeAdvertiseStorage()
  if (list.length === 0) return
  fetched.value = list
  // Only a missing count is set to 3; a refetch of the same advertisement leaves, say, '2' as it
  // is.
  timesLeft.value ||= String(EXPOSURES)
}

async function countExposure(advertisement: ActivitySite): Promise<void> {
  // The count runs 3, 2, 1: the first two showings store '2' and '1', the third ends the
  // advertisement. A missing count reads as 0 and changes nothing.
  const left = Number(timesLeft.value ?? 0)
  if (left === 1) await endAdvertisement(advertisement)
  if (left <= 1) return
  timesLeft.value = String(left - 1)
  lastShown.value = String(Date.now())
}

async function advertisementJump(advertisement: ActivitySite): Promise<void> {
  const target = targetOfAdvertisement(advertisement)
  if (!target) return toastShow('暂时不支持该跳转，请将应用更新至最新版！')
  await openTarget(target, ['taobaohomePage_advertisementPage', '点击广告页跳转淘宝'])
}

/** It ends with a tap, with its last exposure, or with the day on which it was first seen. */
export async function showAdvertisement(): Promise<void> {
  const advertisement = storedAdvertisement()
  if (!advertisement) return
  const today = new Date().setHours(0, 0, 0, 0)
  // `today` is local midnight. Last shown at 23:50 yesterday, it ends here unseen; never shown, it
  // counts as Infinity and cannot expire.
  if (Number(lastShown.value ?? Infinity) < today) return endAdvertisement(advertisement)
  // Home is checked after the wait for the picture, since it may have been covered meanwhile.
  // Returning here costs no exposure.
  if (!(await pictureArrives(advertisement.picture)) || !isHomeFree()) return

  const ending = await showFullPicture({ url: advertisement.picture, label: '广告', isLink: true })
  if (ending === 'timeUp') return countExposure(advertisement)
  setAliLog('open_advertise_page_id_click', String(advertisement.optActivityPlanId ?? ''))
  // Started before the jump, so the store is already empty while the target opens; the report is
  // awaited last.
  const ended = endAdvertisement(advertisement)
  if (ending === 'jump') await advertisementJump(advertisement)
  await ended
}
