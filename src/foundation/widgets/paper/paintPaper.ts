/*
 * Turns print elements into a PNG: typesetting gives the lines and codes their places, and a
 * canvas paints them in those units under one common scale. It throws where no 2D context is to be
 * had.
 */
import { encode } from 'uqr'
import { fittingScale } from '@/foundation/core/canvasSize'
import type { PrintElement } from '@/foundation/plugins/printData'
import { type Page, TYPE_SIZE, typeset } from './typeset'

const FONT = 'Menlo, "DejaVu Sans Mono", "Droid Sans Mono", monospace'

function paintCode(brush: CanvasRenderingContext2D, { text, x, y, size }: Page['codes'][number]) {
  const code = encode(text, { ecc: 'L', border: 2 })
  // The size covers the border too: 25 modules in a size of 100 are 4 wide each.
  const side = size / code.size
  code.data.forEach((row, down) =>
    row.forEach((isDark, across) => {
      // The extra 0.1 lets neighbours overlap, or fractional edges would leave pale seams between
      // dark modules.
      if (isDark) brush.fillRect(x + across * side, y + down * side, side + 0.1, side + 0.1)
    }),
  )
}

/** The printed paper as a picture: the data URL of a PNG. */
export function paintPaper(elements: PrintElement[]): string {
  const page = typeset(elements)
  const scale = fittingScale(page.width, page.height, 1.5)
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(page.width * scale)
  canvas.height = Math.round(page.height * scale)
  const brush = canvas.getContext('2d')
  if (!brush) throw new Error('no canvas')
  brush.fillStyle = '#fff'
  // Filled before scaling, as these are canvas pixels. Without it the PNG would be transparent.
  brush.fillRect(0, 0, canvas.width, canvas.height)
  brush.scale(scale, scale)
  brush.fillStyle = '#1d1d1f'
  for (const line of page.lines) {
    brush.font = `${line.bold ? 'bold ' : ''}${TYPE_SIZE * line.scale}px ${FONT}`
    const characters = [...line.text]
    // Each character has its own x, so columns do not depend on the widths of the font at hand.
    characters.forEach((character, index) => brush.fillText(character, line.x[index] ?? 0, line.y))
  }
  page.codes.forEach((code) => paintCode(brush, code))
  return canvas.toDataURL('image/png')
}
