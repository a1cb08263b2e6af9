import { device } from '@/foundation/core/device'
import { defineWindow, withSpinner } from '@/foundation/platform'
import { quietly } from '@/foundation/plugins'
import { socialsharing, SOCIALSHARINGTYPE } from '../share'
import { shareUrlToQq, shareUrlToQz, shareUrlToSession, shareUrlToTimeline } from '../shareLinks'
import { waysTo, type Target } from './ways'

const openTargets = defineWindow(() => import('./TargetWindow.vue'))

export const LINK_SHARES = {
  friend: shareUrlToSession,
  Timeline: shareUrlToTimeline,
  qq: shareUrlToQq,
  qz: shareUrlToQz,
}
export type LinkTarget = keyof typeof LINK_SHARES
export const LINK_TARGETS = ['friend', 'Timeline', 'qq', 'qz'] as const

const APPS = {
  friend: SOCIALSHARINGTYPE.WeChat,
  Timeline: SOCIALSHARINGTYPE.WeChatToTimeLine,
  qq: SOCIALSHARINGTYPE.QQ,
  other: undefined,
}
export type PictureTarget = keyof typeof APPS
export const PICTURE_TARGETS = ['friend', 'Timeline', 'qq', 'other'] as const

/** Asks where to, and shares. */
export async function shareToChosen<To extends Target>(
  targets: readonly To[],
  share: (target: To) => unknown,
): Promise<void> {
  await (await openTargets({ ways: waysTo(targets, share) }))?.run()
}

/** On iOS pictures go through the phone's own sheet whatever is chosen, so nothing is asked. */
export async function sharePicturesToChosen(share: (target: PictureTarget) => unknown) {
  await (device.platform === 'ios' ? share('other') : shareToChosen(PICTURE_TARGETS, share))
}

const PICTURES_PATIENCE_MS = 180_000

/** Answers whether they were sent. `waiting` is what the user reads meanwhile. */
export async function sendPictures(
  files: string[],
  to: PictureTarget,
  message?: string,
  waiting?: string,
) {
  const sent = quietly(socialsharing({ files, target: APPS[to], message }).then(() => true))
  // A phone downloads them first. WeChat may never answer for a single one.
  const waits = device.isPhone && !(to === 'friend' && files.length === 1)
  return (await (waits ? withSpinner(sent, PICTURES_PATIENCE_MS, waiting) : sent)) ?? false
}
