/*
 * Translates watermark settings between the server's records and the marks that are edited, and
 * supplies the defaults for a new mark. Loading turns the list of records into marks keyed by
 * position; saving walks the positions and writes back those marks that show something. Sizes,
 * colours and flags have a different form on each side, so `toMark` and `toRecord` have to be
 * changed together.
 */
import { filled, type Sent } from '@/foundation/core/http/sent'
import { isRecord } from '@/foundation/core/keyValueStore'
import { parseJson } from '@/foundation/core/text/texts'
import type { PositionRecord } from '@/foundation/services/pictures/watermark'

export interface WatermarkConfig {
  /** The numbers of the uses that are switched on, joined by ",". */
  watermarkApplyConfig?: string | null
  watermarkStyleConfigList?: PositionRecord[] | null
}

/** What one position of the picture shows, while it is edited. */
export interface Mark {
  type: string
  text: string
  showText: boolean
  showGoodsName: boolean
  showGoodsSn: boolean
  fontSize: number
  /** With its "#". */
  fontColor: string
  showShadow: boolean
  /** 100 is opaque. */
  transparency: number
}

export interface Watermark {
  uses: string[]
  /** By position, in the picture store's words for them. */
  marks: Record<string, Mark | undefined>
}

/** The picture store's size for each of the editor's. */
const STORED_SIZES: Record<number, number> = { 10: 30, 12: 40, 14: 50, 16: 75, 18: 100 }
const USUAL_SIZE = 14

export const freshMark = (): Mark => ({
  type: '1',
  text: '',
  showText: true,
  showGoodsName: false,
  showGoodsSn: false,
  fontSize: USUAL_SIZE,
  fontColor: '#ffffff',
  showShadow: false,
  transparency: 100,
})

/**
 * Anything that reads as 0 or as no number counts as opaque: "40" gives 40, while 0, null and ""
 * give 100, and 150 is cut to 100.
 */
export const opacityOf = (transparency?: number | string | null) =>
  Math.min(100, Number(transparency) || 100)

const showsSomething = (mark: Mark) =>
  Boolean((mark.showText && mark.text) || mark.showGoodsName || mark.showGoodsSn)

/**
 * Stricter than the test in `toConfig`: a mark without a colour has no content here, but is still
 * stored if it shows something.
 */
export const hasContent = (mark?: Mark): mark is Mark =>
  Boolean(mark?.fontColor && showsSomething(mark))

function toMark(stored: Sent<PositionRecord>): Mark {
  const extra = parseJson(stored.extraParameter)
  const flags = isRecord(extra) ? extra : {}
  // Looks the size up backwards: a stored 75 or "75" finds 16. An unlisted 60 finds nothing,
  // becomes 14 and is stored as 50 by the next save.
  const size = Object.keys(STORED_SIZES)
    .map(Number)
    .find((own) => STORED_SIZES[own] === Number(stored.size))
  return {
    type: stored.type ?? '1',
    text: stored.watermarkWord ?? '',
    showText: Boolean(stored.watermarkWord),
    showGoodsName: Boolean(flags.showGoodsName),
    showGoodsSn: Boolean(flags.showGoodsSn),
    fontSize: size ?? USUAL_SIZE,
    fontColor: stored.color ? `#${stored.color}` : '',
    showShadow: Boolean(Number(stored.shadow)),
    transparency: opacityOf(stored.transparency),
  }
}

function toRecord(position: string, mark: Mark): PositionRecord {
  const { showGoodsName, showGoodsSn } = mark
  // Text that is switched off is stored as empty, so it is gone after the next load. The shadow is
  // only on or off in the editor, and any other stored strength comes back as 50.
  return {
    position,
    type: mark.type,
    watermarkWord: mark.showText ? mark.text : '',
    size: STORED_SIZES[mark.fontSize] ?? '',
    color: mark.fontColor.slice(1),
    transparency: opacityOf(mark.transparency),
    shadow: mark.showShadow ? 50 : 0,
    extraParameter: JSON.stringify({ showGoodsName, showGoodsSn }),
  }
}

export const POSITIONS = { nw: '左上', ne: '右上', center: '居中', sw: '左下', se: '右下' }

/**
 * Of two records for the same position, the later one wins.
 */
const marksOf = (records: readonly Sent<PositionRecord>[]): Watermark['marks'] =>
  Object.fromEntries(
    records.flatMap((record) => (record.position ? [[record.position, toMark(record)]] : [])),
  )

export function toWatermark(config?: Sent<WatermarkConfig> | null): Watermark {
  const { watermarkApplyConfig: uses, watermarkStyleConfigList: records } = config ?? {}
  return filled<Watermark>(
    { uses: [], marks: {} },
    {
      uses: uses == null ? uses : uses.split(',').filter(Boolean),
      marks: records == null ? records : marksOf(records),
    },
  )
}

/** A position that was set elsewhere and is not offered here stays. */
export function toConfig({ uses, marks }: Watermark): WatermarkConfig {
  // Sorts a copy, as `sort` works in place and would reorder the editor's own list.
  return {
    watermarkApplyConfig: [...uses].sort().join(','),
    watermarkStyleConfigList: Object.keys({ ...POSITIONS, ...marks }).flatMap((position) => {
      const mark = marks[position]
      return mark && showsSomething(mark) ? toRecord(position, mark) : []
    }),
  }
}
