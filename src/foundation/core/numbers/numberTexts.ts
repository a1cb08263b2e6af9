import { cut, type Numeric, parseBig, toBig } from './exact'

/** "12.500" gives "12.5", "-0.00" gives "0". */
export function stripTrailingZeros(value: number | string): string {
  const text = String(value)
  if (!text.includes('.') || /\de[-+]?\d/i.test(text)) return text
  const stripped = text.replace(/\.?0*$/, '')
  return /^[-+]?0?$/.test(stripped) ? '0' : stripped
}

/** Leading zeros up to the length. A longer value stays whole. */
export function padLeft(value: number | string, length: number): string {
  return String(value).padStart(length, '0')
}

/** The first number in a table cell such as "-¥1,200.50/件", with its sign and its places, or "0". */
export function extractFirstNumber(value: Numeric): string {
  if (typeof value === 'number') return toBig(value).toFixed()
  const [, minus, digits] =
    /(- ?[^\w\s\u4e00-\u9fff]?)?(\d+(,\d{3})*(\.\d+)?)/.exec(String(value)) ?? []
  return digits ? `${minus ? '-' : ''}${digits.replace(/,/g, '')}` : '0'
}

/** The whole part without its sign, or 0 for what is no number. */
export function getPositiveInt(value: Numeric): number {
  return Math.abs(cut(parseFloat(String(value)), 0))
}

/** Unlike the global of this name, it also counts a missing or empty value as no number. */
export function isNaN(value: Numeric): boolean {
  return !parseBig(value)
}
