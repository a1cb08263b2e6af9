import type { Column } from '../report'
import { cellText, isFigure } from './cells'

const PADDING = 16
const FULL_WIDTH = /[\u2e80-\uffff]/
const NARROW = /[\d.,:\- ]/

/** About how many pixels a cell's text takes, and rather too many than too few. */
export function textWidth(text: string): number {
  let width = 0
  for (const letter of text) {
    if (FULL_WIDTH.test(letter)) width += 14
    else width += NARROW.test(letter) ? 8 : 10.5
  }
  return Math.ceil(width)
}

/** Names may shorten, but figures never: their column grows with the longest. */
export function columnWidth<Row extends object>(
  column: Column<Row>,
  usual: number,
  rows: readonly Row[],
): number {
  const [first] = rows
  if (!first || !isFigure(column)) return usual
  const valueOf = (row: Row) => Number(row[column.key]) || 0
  let [least, most] = [first, first]
  for (const row of rows) {
    if (valueOf(row) < valueOf(least)) least = row
    if (valueOf(row) > valueOf(most)) most = row
  }
  const texts = [least, most].map((row) => textWidth(cellText(column, row)))
  return Math.max(usual, PADDING + Math.max(...texts))
}

/** Whether the text would pass the edge of a column with that width. */
export const isCut = (text: string, width: number) =>
  text.length * 14 > width - PADDING && textWidth(text) > width - PADDING
