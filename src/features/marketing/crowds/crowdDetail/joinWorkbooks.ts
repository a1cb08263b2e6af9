import { readSheet } from 'read-excel-file/universal'
import { fittingWidths, type SheetCell, toSheet } from '@/foundation/core/export/sheet'
import { writeExcel } from '@/foundation/core/export/writeExcel'
import { dateFormat } from '@/foundation/core/time/dates'

// Import this module on demand: it brings the spreadsheet reader and writer along.

const PLAIN = { alignment: { horizontal: 'left' } } as const

/** A sheet's dates are fractions of days without a zone, and are read as if they were UTC. */
function dateText(date: Date): string {
  const wholeSeconds = Math.round(date.getTime() / 1000) * 1000
  return dateFormat(wholeSeconds, undefined, 0).replace(' 00:00:00', '')
}

function toCell(value: unknown): SheetCell {
  const text = value instanceof Date ? dateText(value) : String(value ?? '')
  return { value: typeof value === 'number' ? value : text, style: PLAIN }
}

/** One sheet with the header of the first piece and the rows of all. An unreadable piece throws. */
export async function joinWorkbooks(pieces: ArrayBuffer[]): Promise<Blob> {
  const lines: SheetCell[][] = []
  for (const [index, piece] of pieces.entries()) {
    const rows = await readSheet(piece)
    for (const row of index === 0 ? rows : rows.slice(1)) lines.push(row.map(toCell))
  }
  return writeExcel(toSheet(lines, fittingWidths(lines), 'sheet1'))
}
