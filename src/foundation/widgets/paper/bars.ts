import JsBarcode from 'jsbarcode'
import type { BarCodeType } from '@/foundation/plugins/labelData'

/** Blank modules on either side, without which a scanner does not find the code. */
const QUIET_ZONE = 8

function encode(text: string, format: string): string | undefined {
  const code: { encodings?: { data: string }[] } = {}
  try {
    JsBarcode(code, text, { format, flat: true })
  } catch {
    return undefined
  }
  return code.encodings?.map(({ data }) => data).join('')
}

/**
 * The bars as a path, one unit high and `modules` wide. What is no EAN-13 is written in Code 128,
 * so that it still scans as itself. Nothing for a text that no barcode can hold.
 */
export function barsOf(text: string, type: BarCodeType) {
  const ean = type === 'EAN13' && text.length === 13 && encode(text, 'EAN13')
  const bits = ean || (text && encode(text, 'CODE128'))
  if (!bits) return undefined
  const path = [...bits].map((bit, x) => (bit === '1' ? `M${x + QUIET_ZONE} 0h1v1h-1z` : ''))
  return { path: path.join(''), modules: bits.length + 2 * QUIET_ZONE }
}
