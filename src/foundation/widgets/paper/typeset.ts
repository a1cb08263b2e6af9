import { getBytesLength } from '@/foundation/core/text/texts'
import type { PrintElement, TextElement } from '@/foundation/plugins/printData'

// Measured in the printer's dots: a Latin character is 12 wide and a Chinese one 24.
const CELL = 12
export const TYPE_SIZE = 21
const LINE_HEIGHT = 31
export const MARGIN = 28
const LARGEST_CODE = 170
const NARROWEST_LINE = 32
const SCALES: Record<number, number> = { 2: 2, 202: 2, 102: 1.4 }

export interface SetLine {
  text: string
  /** Where each character starts, so that columns line up whatever the font. */
  x: number[]
  y: number
  scale: number
  bold: boolean
}

export interface Page {
  width: number
  height: number
  lines: SetLine[]
  codes: { text: string; x: number; y: number; size: number }[]
}

const linesOf = ({ text }: TextElement) => text.replace(/\n$/, '').split('\n')

/** A printer is not told its paper, but every document has a rule as wide as it. */
function widestLine(elements: PrintElement[]): number {
  const lines = elements.flatMap((element) => (element.type === 0 ? linesOf(element) : []))
  return Math.max(NARROWEST_LINE, ...lines.map((line) => getBytesLength(line)))
}

function setLine(page: Page, text: string, left: number, scale = 1, bold = false): void {
  let next = left
  const x = [...text].map((character) => {
    const start = next
    next += getBytesLength(character) * CELL * scale
    return start
  })
  page.lines.push({ text, x, y: page.height + LINE_HEIGHT * scale * 0.75, scale, bold })
}

const leftOfCentred = (middle: number, text: string, scale = 1) =>
  middle - (getBytesLength(text) * CELL * scale) / 2

function setText(page: Page, element: TextElement): void {
  const scale = SCALES[element.size] ?? 1
  for (const text of linesOf(element)) {
    const left = element.format === 1 ? leftOfCentred(page.width / 2, text, scale) : MARGIN
    if (text) setLine(page, text, left, scale, element.bold)
    page.height += LINE_HEIGHT * scale
  }
}

/** A caption shrinks rather than running into its neighbour. */
function setCaption(page: Page, text: string, middle: number, room: number): void {
  if (!text) return
  const scale = Math.min(1, room / ((getBytesLength(text) + 1) * CELL))
  setLine(page, text, leftOfCentred(middle, text, scale), scale)
}

function setCodes(page: Page, element: Exclude<PrintElement, TextElement>): void {
  const codes = element.text.map((text, index) => ({ text, caption: element.qrCodedescrip[index] }))
  const lineWidth = page.width - 2 * MARGIN
  for (const row of element.isColumn ? codes.map((code) => [code]) : [codes]) {
    const room = lineWidth / row.length
    const size = Math.min(room, LARGEST_CODE)
    const top = page.height
    page.height += size
    row.forEach(({ text, caption = '' }, index) => {
      const middle = MARGIN + room * (index + 0.5)
      page.codes.push({ text, x: middle - size / 2, y: top, size })
      setCaption(page, caption, middle, room)
    })
    page.height += LINE_HEIGHT * 1.5
  }
  setCaption(page, element.slogan, page.width / 2, lineWidth)
  if (element.slogan) page.height += LINE_HEIGHT
}

/** Places every character and code of a print where the printer would. */
export function typeset(elements: PrintElement[]): Page {
  const width = widestLine(elements) * CELL + 2 * MARGIN
  const page: Page = { width, height: MARGIN * 1.5, lines: [], codes: [] }
  for (const element of elements) {
    if (element.type === 0) setText(page, element)
    else setCodes(page, element)
  }
  return { ...page, height: page.height + MARGIN }
}

const LINES_IN_STRIP = 30

/** The page cut between its lines, so that the part in sight can be drawn without the rest. */
export function stripsOf({ height, lines, codes }: Page) {
  const cuts = lines
    .filter((_line, index) => index > 0 && index % LINES_IN_STRIP === 0)
    .map(({ y, scale }) => y - LINE_HEIGHT * scale * 0.75)
    .filter((cut) => codes.every((code) => cut <= code.y || cut >= code.y + code.size))
  return [0, ...cuts].map((top, index) => {
    const bottom = cuts[index] ?? height
    const isInside = ({ y }: { y: number }) => y >= top && y < bottom
    return {
      top,
      height: bottom - top,
      lines: lines.filter(isInside),
      codes: codes.filter(isInside),
    }
  })
}
