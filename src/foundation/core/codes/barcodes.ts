/**
 * A typed barcode or goods number as labels and scanners have it: digits and letters of a Chinese
 * keyboard in ASCII. Other signs, such as "（红）", stay.
 */
export const plainCode = (typed: string) =>
  typed.replace(/[０-９Ａ-Ｚａ-ｚ]/g, (sign) => sign.normalize('NFKC'))

/** The check digit of the digits before it, weighted 3, 1, 3 … from the right. */
export function checkDigit(digits: string): string {
  const total = [...digits]
    .reverse()
    .reduce((sum, digit, place) => sum + Number(digit) * (place % 2 === 0 ? 3 : 1), 0)
  return String((10 - (total % 10)) % 10)
}

/** Whether the code is all digits and ends in the check digit of the others. */
export function hasCheckDigit(code: string): boolean {
  return /^\d{2,}$/.test(code) && code.endsWith(checkDigit(code.slice(0, -1)))
}

/** EAN-8 and EAN-13. Other lengths are weighted from the left, as EAN-13 is. */
export function isEanBarcode(code: string | null | undefined): boolean {
  if (!code || !/^\d+$/.test(code)) return false
  const whole = code.length === 8 ? `00000${code}` : code
  return whole.endsWith(checkDigitFromLeft(whole.slice(0, -1)))
}

function checkDigitFromLeft(digits: string): string {
  return checkDigit(digits.length % 2 === 0 ? digits : `${digits}0`)
}

/** The successor in a series of EAN-13 codes, or the empty text when there is no series. */
export function getNextEan13Code(code: string | null | undefined): string {
  if (!code || !/^\d+$/.test(code)) return ''
  const digits = String(Number(code.slice(0, -1)) + 1).padStart(12, '0')
  return digits + checkDigitFromLeft(digits)
}

/**
 * Whether the code has the form of a retail barcode, which the public barcode base may know: also
 * that of an imported article. What begins with 2 is a shop's own.
 */
export function validateGBCode(code: string | null | undefined): boolean {
  return /^(?!2)(\d{8}|\d{13})$/.test(code ?? '')
}

/** WeChat Pay, Alipay and UnionPay, as their apps show them to the seller. */
const PAY_CODES = [/^1[0-5]\d{16}$/, /^(?:2[5-9]|30)\d{14,22}$/, /^62\d{17}$/]

/** Whether a scanned code is a client's payment code, not a barcode. */
export const isPayCode = (code: string) => PAY_CODES.some((pattern) => pattern.test(code))

/** For logs. A pay code that is scanned by mistake travels as a barcode, and could still be charged. */
export const withoutPayCodes = (text: string) =>
  text.replace(/\d{16,}/g, (digits) => (isPayCode(digits) ? '***' : digits))
