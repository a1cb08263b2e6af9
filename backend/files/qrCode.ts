import { encode } from 'uqr'
import { refuse } from '../frame/replies'

/** The dark modules as an SVG path, and how many modules a side has. */
export function qrCode(text: string, border: number): { path: string; size: number } {
  // The densest code holds 2,953 bytes.
  if (Buffer.byteLength(text) > 2953) refuse('内容过长，无法生成二维码')
  const { data, size } = encode(text, { ecc: 'L', border })
  const modules = data.flatMap((row, y) =>
    row.map((isDark, x) => (isDark ? `M${x} ${y}h1v1h-1z` : '')),
  )
  return { path: modules.join(''), size }
}
