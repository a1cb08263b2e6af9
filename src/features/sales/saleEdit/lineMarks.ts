/*
 * Turns an order line and its goods entry into short texts, some with a tone, that tell of gifts,
 * price limits, stock, batches and serial numbers. It works from its arguments and the sale
 * settings, and changes neither the line nor the order.
 */
import { lbCurrency } from '@/foundation/core/numbers/money'
import { isFreeGift, isPicked, serialNosOf } from '@/domain/lines/rules/lines'
import { isLessLimitPrice } from '@/domain/lines/rules/prices'
import { salePriceLimit } from '../linePolicy'
import { getSaleLimitPrice, type SaleLine } from '../rules/pricing'
import type { GoodsEntry, OrderLine } from '@/domain/lines/rules/types'
import type { Tone } from '@/foundation/widgets'
import { goodsShortOfStock, linesShortOfBatch } from '../rules/stockCheck'
import { saleSettings } from '../settings'
import type { EditedOrder } from './types'

interface LineMark {
  text: string
  tone?: Tone
}

function priceMarks(line: OrderLine, { store }: EditedOrder): LineMark[] {
  // A gift returns first, so it is never also marked as sold below the limit.
  if (isFreeGift(line, store.policy)) return [{ text: '赠品', tone: 'good' }]
  if (!isLessLimitPrice(line, store)) return []
  return [
    { text: `低于限价${lbCurrency(getSaleLimitPrice(line, salePriceLimit()))}`, tone: 'warning' },
  ]
}

function stockMarks(line: OrderLine, entry: GoodsEntry, { opening }: EditedOrder): LineMark[] {
  const marks: LineMark[] = []
  const figure = saleSettings().isCurrentNumber ? entry.number : entry.availableNumber
  const stock = new Map([[entry.goodsSn, figure]])
  // The picked units of the goods are judged together against one figure, so a shortage marks each
  // of their lines.
  if (goodsShortOfStock(entry.unitList.filter(isPicked), stock, opening.held).length > 0) {
    marks.push({ text: `库存不足，仅${figure}${entry.mainUnitName}`, tone: 'warning' })
  }
  if (line.outUnitNumber) marks.push({ text: `已出库${line.outUnitNumber}${line.unitName}` })
  return marks
}

/** What the user should know of a line without opening it. */
export const marksOf = (line: OrderLine, entry: GoodsEntry, order: EditedOrder): LineMark[] => [
  ...priceMarks(line, order),
  ...stockMarks(line, entry, order),
]

export function batchMark(line: OrderLine, entry: GoodsEntry): LineMark {
  if (!line.batch) return { text: '请选择批次', tone: 'warning' }
  const text = `批次 ${line.batch.batchSn}`
  // All picked lines are passed, as they may draw on the same batch, but only a line found short
  // itself is marked.
  const isShort = linesShortOfBatch(entry.unitList.filter(isPicked)).includes(line)
  return isShort ? { text: `${text} 库存不足`, tone: 'warning' } : { text }
}

export function serialNoMark(line: OrderLine): LineMark {
  // Too many chosen numbers warn as well as too few: 3/2 and 1/2 both differ from the quantity.
  const chosen = serialNosOf(line).length
  return {
    text: `序列号 ${chosen}/${line.quantity}`,
    tone: chosen === line.quantity ? undefined : 'warning',
  }
}

/** How the price came about, where a discount has changed it. */
export function discountNote({ price, discount, activityDiscount }: SaleLine): string {
  // At 100 there is nothing to explain. With a discount of 90 the note ends in × 90%, and it
  // begins with 限时 when the activity's discount is 90 too.
  if (discount === 100) return ''
  return `${discount === activityDiscount ? '限时 ' : ''}${lbCurrency(price)} × ${discount}%`
}
