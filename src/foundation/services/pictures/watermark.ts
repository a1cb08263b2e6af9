/*
 * Keeps the company's watermark settings in one shared reactive object and turns them into the
 * query that is put behind a picture's address. `getWatermarkStyle` fills the object from two
 * requests, and the end of the session empties it. Until it is filled, no use counts as switched
 * on. With goods, the query is built from the stored positions; without them, the stored style is
 * used as it is.
 */
import { shallowReactive } from 'vue'
import { onSessionEnd } from '@/foundation/core/appContext'
import { diraServices, type Envelope, objectOf, unlessFailed } from '@/foundation/core/http'
import type { Sent } from '@/foundation/core/http/sent'
import { isRecord } from '@/foundation/core/keyValueStore'
import { getStrByCut, parseJson } from '@/foundation/core/text/texts'
import { base64OfText } from '@/foundation/plugins/base64'

/** The places for which a company can switch its watermark on. */
export const WatermarkUse = { show: '1', share: '2', download: '3' } as const

export interface WatermarkGoods {
  goodsSn?: string
  name?: string
  goodName?: string
  goodsName?: string
}

interface StyleReply {
  watermarkApplyConfig: string
  watermarkStyle: string
  styleNameMap: Record<string, string>
}

export interface PositionRecord {
  position?: string
  /** "1" is a text. */
  type?: string
  watermarkWord?: string
  size?: number | string
  color?: string
  transparency?: number | string
  shadow?: number | string
  extraParameter?: string
}

/**
 * Evens out a record whose numbers may come as text. A size that is missing, 0 or not a number
 * becomes 50, and a transparency of "130" becomes 100. Extra parameters that are no record leave
 * both goods flags off.
 */
function positionOf(record: Sent<PositionRecord>) {
  const extra = parseJson(record.extraParameter)
  const flags = isRecord(extra) ? extra : {}
  return {
    position: record.position,
    text: record.watermarkWord,
    size: Number(record.size) || 50,
    color: record.color,
    showGoodsName: Boolean(flags.showGoodsName),
    showGoodsSn: Boolean(flags.showGoodsSn),
    showShadow: Boolean(Number(record.shadow)),
    transparency: Math.min(100, Number(record.transparency) || 0),
  }
}

type Position = ReturnType<typeof positionOf>

const settingsOf = (style?: Sent<StyleReply> | null, records?: Sent<PositionRecord>[] | null) => ({
  watermarkApplyConfig: style?.watermarkApplyConfig?.split(',') ?? [],
  /** Stands in where there are no goods to name. */
  watermarkStyle: style?.watermarkStyle ?? '',
  /** Behind a watermark a style is spelled out, not named. */
  styleNameMap: style?.styleNameMap ?? {},
  waterButsPositonInfo: (records ?? []).map(positionOf),
})

/**
 * It is changed in place and not replaced, so that everyone who imported it sees the new settings.
 * Being shallow, it notices a new value for a field, but not a change inside a list.
 */
export const watermark = shallowReactive(settingsOf())
onSessionEnd(() => Object.assign(watermark, settingsOf()))

/** Gives `null` when there is none, and nothing when that is not known. */
function readQuietly<Payload>(path: string) {
  const reply = diraServices.post<Envelope<Payload>>(path, undefined, { ignoreError: true })
  return unlessFailed(reply.then((sent) => objectOf(sent) ?? null))
}

const getLastWatermarkConfig = () =>
  readQuietly<{ watermarkStyleConfigList?: PositionRecord[] }>(
    '/admin/system/watermarkConfig/getWatermarkConfig.ac',
  )

/** Loads the company's watermark. What cannot be read stays as it was: at first, there is none. */
export async function getWatermarkStyle(): Promise<void> {
  const [style, config] = await Promise.all([
    readQuietly<StyleReply>('/admin/system/watermarkConfig/getWatermarkStyle.ac'),
    getLastWatermarkConfig(),
  ])
  // The two halves rest on different replies, so each is stored only if its own reply is known.
  // `null` passes the check and resets its half to the defaults.
  const { waterButsPositonInfo, ...styles } = settingsOf(style, config?.watermarkStyleConfigList)
  if (style !== undefined) Object.assign(watermark, styles)
  if (config !== undefined) Object.assign(watermark, { waterButsPositonInfo })
}

/**
 * Compares whole entries: "1,3" switches on show and download, but not share.
 */
export const searchCurrentWartermarkStatus = (use: string) =>
  watermark.watermarkApplyConfig.includes(use)

const MAX_LINE_WIDTH = 32
const LINE_GAP = 5

/**
 * A slash would begin a new operation in the store's query, and a plus may be read as a space.
 */
const base64Url = (text: string) => base64OfText(text).replace(/\+/g, '-').replace(/\//g, '_')

function drawLines(place: Position, lines: string[]): string[] {
  const { position, size, color, showShadow, transparency } = place
  const countsFromBottom = position === 'se' || position === 'sw'
  return lines.map((line, number) => {
    // Keeps the lines in reading order from either edge. Three lines of size 50 lie 55 apart: from
    // the top at 0, 55 and 110, from the bottom at 110, 55 and 0.
    const offset = (countsFromBottom ? lines.length - 1 - number : number) * (size + LINE_GAP)
    const parts = [
      '/watermark',
      `text_${base64Url(line)}`,
      `size_${size}`,
      color && `color_${color}`,
      showShadow && 'shadow_50',
      transparency && `t_${transparency}`,
      position && `g_${position}`,
      position === 'center' ? `voffset_-${offset}` : `y_${offset}`,
    ]
    // Drops settings that are absent or 0, while an offset of 0 stays, being text by now.
    return parts.filter(Boolean).join(',')
  })
}

/** The query that makes the picture store draw the watermark for these goods. */
export function handleDynamicWatermark(goods: WatermarkGoods = {}): string {
  // Only an object without keys counts as no goods; one whose fields are all empty still goes
  // through the positions.
  if (Object.keys(goods).length === 0) return watermark.watermarkStyle
  const name = getStrByCut(goods.name || goods.goodName || goods.goodsName || '', MAX_LINE_WIDTH)
  const number = getStrByCut(goods.goodsSn ?? '', MAX_LINE_WIDTH)
  const drawn = watermark.waterButsPositonInfo.flatMap((place) => {
    const lines = [
      place.showGoodsName ? name : '',
      place.showGoodsSn ? number : '',
      place.text ?? '',
    ]
    // Empty lines go before the offsets are counted, so they leave no gap.
    return drawLines(place, lines.filter(Boolean))
  })
  return `x-oss-process=image${drawn.join('')}`
}
