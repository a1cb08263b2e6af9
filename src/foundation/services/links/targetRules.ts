import { isRecord } from '@/foundation/core/keyValueStore'
import { parseJson } from '@/foundation/core/text/texts'

/** Where a banner, a popup, a push or a configured link leads. Each source has codes of its own. */
export type Target =
  | { kind: 'screen'; state: string; params?: object }
  | { kind: 'inApp' | 'system'; url: string }
  | { kind: 'miniProgram'; path: string }

export const FRAME_STATES = [
  'eventmenu.commonIFrame',
  'eventmenu.subCommonIFrame',
  'eventmenu.businessCommunity',
] as const

type FrameState = (typeof FRAME_STATES)[number]
type Text = string | null

const textOf = (value: unknown) => (typeof value === 'string' ? value : '')

const inBrowser = (kind: 'inApp' | 'system', url?: Text): Target => ({ kind, url: textOf(url) })

function framed(title?: Text, url?: Text, state: FrameState = 'eventmenu.commonIFrame'): Target {
  return { kind: 'screen', state, params: { title: textOf(title), currentUrl: textOf(url) } }
}

/** A state by its name. A framed page that asks to be cached goes to the host for those. */
export function screenTarget(route?: Text, params?: object, cache = false): Target {
  const isCached = cache && route === 'eventmenu.commonIFrame'
  return { kind: 'screen', state: isCached ? 'eventmenu.subCommonIFrame' : textOf(route), params }
}

/** How an item of a slot, or a button of its popup, names its target. */
export interface Jump {
  jumpType?: number | Text
  jumpLink?: Text
  /** JSON text. */
  jumpParam?: Text
}

export function handleBannerParams({ jumpParam }: Jump) {
  const parsed = parseJson(jumpParam)
  const { title, currentUrl, cache } = isRecord(parsed) ? parsed : ({} as Record<string, unknown>)
  return { param: { title: textOf(title), currentUrl: textOf(currentUrl) }, cache: Boolean(cache) }
}

export function targetOfJump(jump: Jump): Target | undefined {
  const { param, cache } = handleBannerParams(jump)
  switch (Number(jump.jumpType)) {
    case 1:
      return inBrowser('system', jump.jumpLink)
    case 2:
      return inBrowser('inApp', jump.jumpLink)
    case 3:
    case 4:
      return screenTarget(jump.jumpLink, param, cache)
  }
}

/** Only these know the mini program. */
export const targetOfPopupButton = (button: Jump): Target | undefined =>
  Number(button.jumpType) === 5
    ? { kind: 'miniProgram', path: textOf(button.jumpLink) }
    : targetOfJump(button)

/** Its framed page needs no state in the link. */
export function targetOfAdvertisement(jump: Jump): Target | undefined {
  const { param } = handleBannerParams(jump)
  return Number(jump.jumpType) === 3 ? framed(param.title, param.currentUrl) : targetOfJump(jump)
}

/** An activity that came by push, as a popup or as a float. */
export interface ActivityLink {
  openType?: Text
  path?: Text
  currentUrl?: Text
  title?: Text
}

export function targetOfActivity(activity: ActivityLink): Target | undefined {
  switch (activity.openType) {
    case 'appRouter':
      return screenTarget(activity.path)
    case 'iframe':
      return framed(activity.title, activity.currentUrl)
    case 'inApp':
      return inBrowser('inApp', activity.currentUrl)
    case 'outApp':
      return inBrowser('system', activity.currentUrl)
  }
}

/** A link of the maker's configuration. Its type counts only as a number. */
export function targetOfServerLink(
  link: string,
  openType: unknown,
  title = '',
  frame: FrameState = 'eventmenu.subCommonIFrame',
): Target | undefined {
  if (!link) return undefined
  switch (openType) {
    case 0:
      return screenTarget(link)
    case 1:
      return inBrowser('inApp', link)
    case 2:
      return inBrowser('system', link)
    case 3:
      return framed(title, link, frame)
  }
}

/** A scanned code that equals a configured link. */
export function targetOfScanLink(linkType: unknown, url: string, title = ''): Target | undefined {
  switch (linkType) {
    case 'iframe':
      return framed(title, url)
    case 'inAppBrowser':
      return inBrowser('inApp', url)
    case 'deviceBrowser':
      return inBrowser('system', url)
  }
}

/** The small icon on the home screen, between two times in milliseconds. */
export interface NewActivity {
  url?: Text
  title?: Text
  openInIframe?: boolean
  openLink?: boolean
  startTime?: number
  endTime?: number
}

export function targetOfNewActivity(activity: NewActivity): Target | undefined {
  if (!activity.url) return undefined
  if (activity.openInIframe) return framed(activity.title, activity.url)
  return inBrowser(activity.openLink ? 'system' : 'inApp', activity.url)
}
