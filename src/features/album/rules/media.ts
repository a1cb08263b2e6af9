import { chunkArray, groupBy } from '@/foundation/core/collections/collections'
import { DATE, dateFormat } from '@/foundation/core/time/dates'
import type { AlbumMedia } from '../types'

export const COLUMNS = 4

/** One line of the grid. The first of a day carries its label. */
export interface GridLine {
  key: string
  label?: string
  items: AlbumMedia[]
  /** All that is loaded of its day. */
  day: AlbumMedia[]
}

function dayOf({ createTime }: AlbumMedia): string {
  return new Date(createTime).toDateString()
}

function labelOf(time: number, now: number): string {
  const isThisYear = new Date(time).getFullYear() === new Date(now).getFullYear()
  return dateFormat(time, isThisYear ? 'MM-dd' : DATE)
}

/** The days stand in the order in which each first arrived. */
export function gridLinesOf(media: readonly AlbumMedia[], now: number): GridLine[] {
  return [...groupBy(media, dayOf)].flatMap(([name, day]) =>
    chunkArray(day, COLUMNS).map((items, line) => ({
      key: `${name} ${line}`,
      label: line === 0 ? labelOf(items[0]?.createTime ?? 0, now) : undefined,
      items,
      day,
    })),
  )
}

/** A picture and a video may have the same `sourceId`, and a post's video has no media id. */
export const keyOfMedia = ({ type, sourceId, url }: AlbumMedia) => `${type}${sourceId || url}`

export function byType(media: readonly AlbumMedia[]) {
  return {
    pictures: media.filter(({ type }) => type !== 'video'),
    videos: media.filter(({ type }) => type === 'video'),
  }
}
