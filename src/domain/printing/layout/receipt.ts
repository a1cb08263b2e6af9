import { dateFormat } from '@/foundation/core/time/dates'
import { getDecimalPlaces, type Numeric, toBig, toFixed } from '@/foundation/core/numbers/exact'
import type { PrintElement, TextElement } from '@/foundation/plugins/printData'
import type { PrintField, QrCodeSetting } from '../types'
import { layOutQrCodes } from './qrCodes'
import type { TemplateSettings } from './template'
import { flow, getSeparatorLine, joinLines, spread, wrap } from './text'

export const PRINT_SUPPORT_MARK = '由Tavrel提供打印技术支持'

/** All that a builder needs besides its document. */
export interface PrintContext extends TemplateSettings {
  companyName: string
  currencySymbol: string
  pricePrecision: number
  /** Names the app and its version, for a company that has saved no template. */
  defaultFooter: string
  now: number
  /** Minutes east of UTC, for a paper that is not laid out on the phone. */
  utcOffset?: number
  /** What this kind of document can print. */
  fields: PrintField[]
  qrCodes?: QrCodeSetting
  hasBorder?: boolean
}

/** Lays out a document that has been read, once its template is there too. */
export type LayOut = (context: PrintContext) => PrintElement[]

/** What differs from one kind of document to the next. Each list holds lines that fit. */
interface ReceiptParts {
  /** Stands under the company's name where the template has no title. */
  kindName: string
  content: string[]
  total: string[]
  /** Whether a rule sets the totals off. */
  hasRule: boolean
  remark?: string | null
  orderURL?: string
  /** Ends on the footer, after the print time, and carries no mark of the maker. */
  hasPlainEnd?: boolean
}

/** At least two places, and every further one that the amount has. One that is not told is no 0. */
export function printAmount(amount: Numeric): string {
  if (amount == null) return '—'
  return toFixed(amount, Math.max(2, getDecimalPlaces(toBig(amount))))
}

export function printMoney({ currencySymbol }: PrintContext, amount: Numeric): string {
  if (amount == null) return printAmount(amount)
  const value = toBig(amount)
  return `${value.lt(0) ? '-' : ''}${currencySymbol}${printAmount(value.abs())}`
}

export function printTime({ utcOffset }: PrintContext, time: number, pattern?: string): string {
  return dateFormat(time, pattern, utcOffset)
}

/** A label and its value. Without a value it is not printed. */
export type Entry = [label: string, value: string | false | null | undefined]

/** "上次欠款" for a balance above 0, "上次余额" for any other. */
export function printBalance(
  context: PrintContext,
  when: string,
  balance?: number | false | null,
): Entry {
  if (typeof balance !== 'number') return [when, false]
  return [when + (balance > 0 ? '欠款' : '余额'), printMoney(context, Math.abs(balance))]
}

/** Number, date, client and the like, at the head of a document. */
export function layOutFacts(width: number, entries: Entry[]): string[] {
  return flow(
    width,
    entries.flatMap(([label, value]) => (value ? `${label}：${value}` : [])),
  )
}

/** Sums, with their figures under each other at the right edge. */
export function layOutFigures(width: number, entries: Entry[]): string[] {
  return entries.flatMap(([label, value]) => (value ? spread(width, label, value) : []))
}

function textElement(lines: string[], style: Partial<TextElement> = {}): TextElement {
  const text = joinLines(lines)
  return { text, size: 1, bold: false, format: 0, line: 0, underline: false, type: 0, ...style }
}

/** A template that was saved with an empty footer prints none. */
function getFooter({ width, isUserConfig, footerText, defaultFooter }: PrintContext): string[] {
  return wrap(width, isUserConfig ? footerText : defaultFooter)
}

function getRemarkAndFooter(context: PrintContext, { remark, hasPlainEnd }: ReceiptParts) {
  const { width, prints } = context
  const remarks = prints('remark') && remark ? ['', ...wrap(width, `备注：${remark}`)] : []
  const time = prints('printTime')
    ? wrap(width, `打印时间：${printTime(context, context.now)}`)
    : []
  if (hasPlainEnd)
    return [...remarks, ...(time.length > 0 ? ['', ...time] : []), ...getFooter(context)]
  const mark = context.printTpl === 'ep-basic' ? [] : wrap(width, PRINT_SUPPORT_MARK)
  return [...remarks, '', ...getFooter(context), ...time, ...mark, '']
}

/** Puts a document between the title, header, footer and codes of its template. */
export function layOutReceipt(context: PrintContext, parts: ReceiptParts): PrintElement[] {
  const { width, templateName, headerText } = context
  const title = templateName || `${context.companyName}\n${parts.kindName}`
  return [
    textElement(wrap(width, title), { bold: true, format: 1 }),
    textElement(wrap(width, headerText), { format: 1 }),
    textElement(['', ...parts.content]),
    textElement(parts.hasRule ? [getSeparatorLine(width)] : []),
    textElement(parts.total, { bold: true }),
    textElement(getRemarkAndFooter(context, parts)),
    ...layOutQrCodes(context.qrCodes, parts.orderURL),
  ].filter(({ text }) => text.length > 0)
}
