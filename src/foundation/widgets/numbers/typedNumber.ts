import { getDecimalPlaces, parseBig, toFixed, toNumber } from '@/foundation/core/numbers/exact'

export interface NumberFormat {
  places: number
  negative?: boolean
}

/** With up to six places, this many still fit a number exactly. A barcode does not pass for one. */
const WHOLE_DIGITS = 9

export function cutToPlaces(text: string, places: number): string {
  return text.replace(new RegExp(`(\\.\\d{${places}})\\d+$`), '$1')
}

/**
 * Whether the text is a number of this format, or the beginning of one. A whole number may end in a
 * point, which keeps the digits after it out: were it dropped, 21.7 would become 217.
 */
export function isTypeable(text: string, { places, negative }: NumberFormat): boolean {
  const fraction = `(\\.\\d{0,${places}})?`
  return new RegExp(`^${negative ? '-?' : ''}\\d{0,${WHOLE_DIGITS}}${fraction}$`).test(text)
}

/** Nothing for a text without a digit. */
export function typedValue(text: string): number | undefined {
  return /\d/.test(text) ? Number(text) || 0 : undefined
}

/** All digits of a value, never with an exponent. */
export function numberText(value: number | string | null | undefined): string {
  const exact = parseBig(value)
  return exact ? toFixed(exact, getDecimalPlaces(toNumber(exact))) : ''
}

export function rangeProblem(
  value: number,
  { min = -Infinity, max = Infinity }: { min?: number; max?: number },
  name = '',
): string | undefined {
  if (value < min) return `${name}不能小于${min}`
  return value > max ? `${name}不能大于${max}` : undefined
}
