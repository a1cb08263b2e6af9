import { isOnHost } from '../domains'
import { isOwnServer } from '../http'
import { PICTURE_KEY, type Section, type TableRow } from './types'

const FULL_SIZE = '100'

export const selectImageScale = {
  List: [
    { val: '1', text: '原图', compressScaleValue: FULL_SIZE },
    { val: '2', text: '80%', compressScaleValue: '80' },
    { val: '3', text: '60%', compressScaleValue: '60' },
    { val: '4', text: '45%', compressScaleValue: '45' },
    { val: '5', text: '30%', compressScaleValue: '30' },
  ],
}

export function getScaleValue(key?: string | number): string {
  const choice = selectImageScale.List.find(({ val }) => val === String(key))
  return choice?.compressScaleValue ?? FULL_SIZE
}

/** The rows of the tables that have a picture column. */
export function rowsWithPictureColumn(sections: Section[]): TableRow[] {
  return sections.flatMap((section) =>
    section.type === 'table' && section.columns.some(({ key }) => key === PICTURE_KEY)
      ? section.datas
      : [],
  )
}

const RESIZE = '?x-oss-process=image/resize'

const before = (mark: string, url: string) => url.split(mark)[0] ?? url

/** Lets the picture store send the picture at that percentage of its size. */
export function getCompressPictureUrl(url: string, compressScaleValue: string): string {
  if (!isOnHost('ownPictureDomain', url)) return url
  const bare = before(RESIZE, url)
  return compressScaleValue === FULL_SIZE ? bare : `${bare}${RESIZE},p_${compressScaleValue}`
}

/** The middle-sized picture that the thumbnail host keeps ready, where there is one. */
export function getThumbnailUrl(url: string): string | undefined {
  const hasThumbnail = isOnHost('thumbnailHost', url) && !url.includes('?x-oss-process')
  return hasThumbnail ? `${before('@!', url)}@!albummiddle` : undefined
}

/** Our own servers may speak plain HTTP only. */
export const securedUrl = (url: string) =>
  isOwnServer(url) ? url : url.replace(/^http:/, 'https:')

/** Whether the company wants the scale asked for each time, and the key of its usual one. */
export interface UsualPictureScale {
  enable?: boolean | number
  isSelectScale?: string | number
}
