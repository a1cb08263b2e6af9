import { linePrice } from '@/foundation/core/numbers/money'
import type { Tone } from '@/foundation/widgets'
import { isFreeGift, isPicked, serialNosOf } from '@/domain/lines/rules/lines'
import type { GoodsEntry, OrderLine } from '@/domain/lines/rules/types'
import { goodsShortOfStock, linesShortOfBatch } from '../rules/stockCheck'
import { judgedStock } from '../settings'
import type { LineOwner } from './types'

export interface LineMark {
  text: string
  tone?: Tone
}

export interface LineChoice extends LineMark {
  /** In place of the arrow that leads to a window. */
  icon?: string
  choose(line: OrderLine): unknown
}

/** What a kind shows on a line beyond what all do. */
export interface LineLooks {
  marks?(line: OrderLine): LineMark[]
  /** Marks that can be tapped, before those of batch and serial numbers. */
  choices?(line: OrderLine): LineChoice[]
  /** Where the kind judges that otherwise than by what leaves the line's own batch. */
  isShortOfBatch?(line: OrderLine, unitList: readonly OrderLine[]): boolean
  takesPoints?(line: OrderLine): boolean
  isLimitedTime?(line: OrderLine): boolean
}

const outgoingLines = (entry: GoodsEntry, { kind }: LineOwner) =>
  entry.unitList.filter((line) => isPicked(line) && kind.takesStock(line))

/** What the user should know of a line without opening it. */
export function marksOf(line: OrderLine, entry: GoodsEntry, edited: LineOwner): LineMark[] {
  const marks: LineMark[] = []
  const figure = judgedStock(entry)
  const stock = new Map([[entry.goodsSn, figure]])
  const short = goodsShortOfStock(outgoingLines(entry, edited), stock, edited.booked?.held)
  if (isFreeGift(line, edited.store.policy)) marks.push({ text: '赠品', tone: 'good' })
  if (short.length > 0 && edited.kind.takesStock(line)) {
    // Selling beyond the stock takes it below 0.
    const left = (figure ?? 0) > 0 ? `仅${figure}${entry.mainUnitName}` : '已无货'
    marks.push({ text: `库存不足，${left}`, tone: 'warning' })
  }
  if (line.outUnitNumber) marks.push({ text: `已出库${line.outUnitNumber}${line.unitName}` })
  return marks
}

export function batchMark(
  line: OrderLine,
  entry: GoodsEntry,
  edited: LineOwner,
  looks: LineLooks,
): LineMark {
  if (!line.batch) return { text: '请选择批次', tone: 'warning' }
  const text = `批次 ${line.batch.batchSn}`
  const isShort =
    looks.isShortOfBatch?.(line, entry.unitList) ??
    linesShortOfBatch(outgoingLines(entry, edited), edited.booked?.held).includes(line)
  return isShort ? { text: `${text} 库存不足`, tone: 'warning' } : { text }
}

/** The pieces of a line whose goods have other pieces on other lines. */
export const piecesOf = (line: OrderLine, unitList: readonly OrderLine[] = []) =>
  unitList.filter(isPicked).length > 1
    ? serialNosOf(line)
        .map(({ serialNo }) => serialNo)
        .join('、')
    : ''

export function serialNoMark(line: OrderLine, { unitList }: GoodsEntry): LineMark {
  const chosen = serialNosOf(line).length
  const pieces = piecesOf(line, unitList)
  return {
    text: `序列号 ${chosen}/${line.quantity}${pieces && `：${pieces}`}`,
    tone: chosen === line.quantity ? undefined : 'warning',
  }
}

/** How the price came about, where a discount has changed it. */
export function discountNote(line: OrderLine, looks: LineLooks): string {
  if (line.discount === 100 || line.isUnpriced) return ''
  return `${looks.isLimitedTime?.(line) ? '限时 ' : ''}${linePrice(line.price)} × ${line.discount}%`
}
