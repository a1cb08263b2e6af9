import { getBytesLength } from '@/foundation/core/text/texts'

/** A run of digits and Latin letters (an amount, a phone number), or any other single character. */
const PIECE = /[-¥$]*\w+(?:[.,:-]\w+)*%?|[^]/gu

/** A printer would take a control character in a name or a remark for a command. */
export function printable(text: string): string {
  return text.replace(/\p{Cc}/gu, ' ')
}

/** What brings a line from one position to another. Nothing when it is already past it. */
export function getMakeUpSpace(target: number, current: number, fill = ' '): string {
  return fill.repeat(Math.max(0, Math.floor(target - current)))
}

/** The text behind the spaces that place it. An odd gap leaves the extra space on the left. */
export function getTextWithAlignBase(
  width: number,
  text: string,
  position: 'center' | 'right',
): string {
  const gap = width - getBytesLength(text)
  return getMakeUpSpace(position === 'center' ? Math.ceil(gap / 2) : gap, 0) + text
}

function wrapParagraph(width: number, paragraph: string): string[] {
  if (getBytesLength(paragraph) <= width) return [paragraph.trimEnd()]
  const pieces = (paragraph.match(PIECE) ?? []).flatMap((piece) =>
    getBytesLength(piece) > width ? [...piece] : piece,
  )
  const lines: string[] = []
  let line = ''
  for (const piece of pieces) {
    if (getBytesLength(line + piece) > width) {
      lines.push(line.trimEnd())
      line = piece.trimStart()
    } else {
      line += piece
    }
  }
  return [...lines, line.trimEnd()]
}

/** The text as lines that fit. It breaks inside a number only when no line could hold it. */
export function wrap(width: number, text: string): string[] {
  if (!text) return []
  return text.split(/\r?\n/).flatMap((paragraph) => wrapParagraph(width, printable(paragraph)))
}

export function joinLines(lines: string[]): string {
  return lines.map((line) => `${line}\n`).join('')
}

export function getSeparatorLine(width: number): string {
  return '-'.repeat(width)
}

/** A label at the left edge and its value at the right, on a line of its own if need be. */
export function spread(width: number, label: string, value: string): string[] {
  const labelLines = wrap(width, label)
  const last = labelLines.pop() ?? ''
  const room = width - getBytesLength(last)
  if (getBytesLength(value) < room) {
    return [...labelLines, last + getTextWithAlignBase(room, printable(value), 'right')]
  }
  const valueLines = wrap(width, value).map((line) => getTextWithAlignBase(width, line, 'right'))
  return [...labelLines, last, ...valueLines]
}

/** From this width on, two short texts share a line. */
const TWO_ABREAST_WIDTH = 48

/** Texts such as "客户：张三", one to a line on narrow paper and two abreast where both fit. */
export function flow(width: number, texts: string[]): string[] {
  const half = Math.floor(width / 2)
  const lines: string[] = []
  let waiting: string | undefined
  for (const text of texts.map(printable)) {
    const isShort = width >= TWO_ABREAST_WIDTH && getBytesLength(text) < half
    if (isShort && waiting) {
      lines[lines.length - 1] = waiting + getMakeUpSpace(half, getBytesLength(waiting)) + text
      waiting = undefined
    } else {
      lines.push(...wrap(width, text))
      waiting = isShort ? text : undefined
    }
  }
  return lines
}
