import type { Device } from '@/foundation/core/device'
import { versionCompare } from '@/foundation/core/text/versions'

/** The lists are company ids, joined by commas of either width. */
export interface ShareDocument {
  type?: string
  blackList?: unknown
  whiteList?: unknown
}

/** Whether a single picture for a WeChat friend carries the maker's name. The white list wins. */
export function carriesMakersName(
  { type, blackList, whiteList }: ShareDocument,
  cid: number,
  platform: Device['platform'],
): boolean {
  const isIn = (list: unknown) =>
    typeof list === 'string' && list.split(/[,，]/).includes(String(cid))
  const closing = ['close', platform === 'android' ? 'closeAndroid' : 'closeIos']
  return isIn(whiteList) || (type !== undefined && !closing.includes(type) && !isIn(blackList))
}

/** `released` ends in "vzel." and the version. One that names no version is taken as new enough. */
export function isNewEnough(released: unknown, wanted?: string): boolean {
  const version = String(released).split('vzel.')[1]
  return !version || !wanted || versionCompare(version, wanted) >= 0
}

export const COVER_STYLE = '@!albummwxacover'

/** The picture store's ending that cuts a picture of this size to a card's 5 : 4. */
export function coverEnding(width: number, height: number): string {
  if (width === 500 && height === 400) return COVER_STYLE
  const size = width / height > 1.25 ? [height * 1.25, height] : [width, width * 0.8]
  return `@${size.map(Math.floor).join('x')}-5rc`
}
