/*
 * Reads a CPCL print job row by row into texts, lines and barcodes with their positions, ready to
 * be drawn.
 */
import { getBytesLength } from '@/foundation/core/text/texts'

/** A label in the printer's dots. */
export interface CpclLabel {
  width: number
  height: number
  texts: { x: number; y: number; size: number; length: number; text: string }[]
  lines: { x1: number; y1: number; x2: number; y2: number; 'stroke-width': number }[]
  barcodes: { x: number; y: number; narrow: number; height: number; text: string }[]
}

const USUAL_WIDTH = 576
const CHARACTER_HEIGHT = 24

/** Reads the commands that waybills use. Like a printer, it skips the others. */
export function readCpcl(commands: string): CpclLabel | undefined {
  const [head = '', ...rows] = commands.split(/\r?\n/)
  if (!head.startsWith('! ')) return undefined
  // The fifth word of the head is the height: `! 0 200 200 400 1` gives 400.
  const height = Number(head.split(' ')[4]) || USUAL_WIDTH
  const label: CpclLabel = { width: USUAL_WIDTH, height, texts: [], lines: [], barcodes: [] }
  let scale = 1
  for (const row of rows) {
    const [command, ...words] = row.split(' ')
    // Missing numbers count as 0. A word such as a barcode's type becomes NaN, in a position its
    // command does not use.
    const [a = 0, b = 0, c = 0, d = 0, e = 0, f = 0] = words.map(Number)
    if (command === 'PAGE-WIDTH') label.width = a
    // The scale holds for the texts that follow, until the next `SETMAG`.
    if (command === 'SETMAG') scale = b || 1
    if (command === 'LINE') label.lines.push({ x1: a, y1: b, x2: c, y2: d, 'stroke-width': e })
    if (command === 'BARCODE') {
      label.barcodes.push({ narrow: b, height: d, x: e, y: f, text: words.slice(6).join(' ') })
    }
    if (command === 'TEXT') {
      // The text may hold spaces itself, so the words after the four numbers are joined again.
      // Each byte takes half the size in width: 10 bytes at scale 1 are 120 dots long.
      const text = words.slice(4).join(' ')
      const size = CHARACTER_HEIGHT * scale
      label.texts.push({ x: c, y: d, size, length: (getBytesLength(text) * size) / 2, text })
    }
  }
  return label
}
