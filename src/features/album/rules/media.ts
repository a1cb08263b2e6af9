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

const dayOf = ({ createTime }: AlbumMedia) =>
  createTime ? new Date(createTime).toDateString() : ''

function labelOf(time: number | undefined, now: number): string {
  if (!time) return '—'
  const isThisYear = new Date(time).getFullYear() === new Date(now).getFullYear()
  return dateFormat(time, isThisYear ? 'MM-dd' : DATE)
}

/** The days stand in the order in which each first arrived. */
export function gridLinesOf(media: readonly AlbumMedia[], now: number): GridLine[] {
  return [...groupBy(media, dayOf)].flatMap(([name, day]) =>
    chunkArray(day, COLUMNS).map((items, line) => ({
      key: `${name} ${line}`,
      label: line === 0 ? labelOf(items[0]?.createTime, now) : undefined,
      items,
      day,
    })),
  )
}

/** A picture and a video may have the same `sourceId`, and a post's video has no media id. */
export function keyOfMedia({ type, sourceId, url }: AlbumMedia): string | undefined {
  const source = sourceId || url
  return source ? `${type}${source}` : undefined
}

export function byType(media: readonly AlbumMedia[]) {
  return {
    pictures: media.filter(({ type }) => type !== 'video'),
    videos: media.filter(({ type }) => type === 'video'),
  }
}
