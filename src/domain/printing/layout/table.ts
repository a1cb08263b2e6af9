import { getBytesLength } from '@/foundation/core/text/texts'
import { getSeparatorLine, getTextWithAlignBase, printable, wrap } from './text'

export interface Column<Row> {
  name: string
  cell: (row: Row) => string
}

interface Table<Row> {
  /** The head of the first column, whose texts may wrap. */
  name: string
  title: (row: Row) => string
  /** Figures: right aligned and never broken. */
  columns: Column<Row>[]
  /** Indented lines under a row. */
  notes?: (row: Row) => string[]
  /** A rule between the rows. */
  isRuled?: boolean
}

/** Columns that share a line, by their place in the table, and the width of each with its gap. */
type Tier = { index: number; width: number }[]

const WIDEST_GAP = 3
/** What a column of figures, and that of the names, gets of the line at least. */
const COLUMN_SHARE = 1 / 10
const NOTE_INDENT = '  '

const widthOf = (tier: Tier) => tier.reduce((total, { width }) => total + width, 0)

/** Narrow paper cannot hold every column on one line. The last ones, with the amount, stay together. */
function arrangeColumns(lineWidth: number, widths: number[]): Tier[] {
  const tiers: Tier[] = []
  for (const [index, width] of [...widths.entries()].reverse()) {
    const column = { index, width: width + 1 }
    const [tier] = tiers
    if (tier && widthOf(tier) + width <= lineWidth) tier.unshift(column)
    else tiers.unshift([column])
  }
  // A quantity that stands alone takes its unit along.
  const [first, second] = tiers
  if (first?.length === 1 && second && second.length > 2) first.push(...second.splice(0, 1))
  return tiers
}

/** Wide paper keeps half of the line for the names and gives the rest to the gaps. */
function loosen(lineWidth: number, tier: Tier): Tier {
  const spare = Math.floor((lineWidth / 2 - widthOf(tier)) / tier.length)
  const extra = Math.min(Math.max(spare, 0), WIDEST_GAP - 1)
  return tier.map((column) => ({ ...column, width: column.width + extra }))
}

/** Narrow paper has no room for the shares, and keeps the widths of its figures. */
function widenToShares(lineWidth: number, tier: Tier): Tier {
  const share = Math.floor(lineWidth * COLUMN_SHARE)
  const widened = tier.map((column) => ({ ...column, width: Math.max(column.width, share) }))
  return widthOf(widened) + share <= lineWidth ? widened : tier
}

function layOutRow(lineWidth: number, tiers: Tier[], title: string, cells: string[]): string[] {
  const figures = tiers.map((tier) =>
    tier.map(({ index, width }) => getTextWithAlignBase(width, cells[index] ?? '', 'right')),
  )
  const titleLines = wrap(lineWidth, title)
  const [first = '', ...others] = figures.map((tier) => tier.join('').trimStart())
  const lastOfTitle = titleLines[titleLines.length - 1] ?? ''
  const sharesLine = getBytesLength(lastOfTitle) <= lineWidth - widthOf(tiers[0] ?? [])
  const start = sharesLine ? (titleLines.pop() ?? '') : ''
  return [
    ...titleLines,
    start + getTextWithAlignBase(lineWidth - getBytesLength(start), first, 'right'),
    ...others.map((text) => getTextWithAlignBase(lineWidth, text, 'right')),
  ].map((line) => line.trimEnd())
}

/** Each column is at least as wide as its widest figure, so that no two figures ever touch. */
export function layOutTable<Row>(lineWidth: number, table: Table<Row>, rows: Row[]): string[] {
  const heads = table.columns.map(({ name }) => name)
  const cells = rows.map((row) => table.columns.map(({ cell }) => printable(cell(row))))
  const widths = heads.map((head, index) =>
    Math.max(getBytesLength(head), ...cells.map((row) => getBytesLength(row[index] ?? ''))),
  )
  const tiers = arrangeColumns(lineWidth, widths).map((tier) =>
    widenToShares(lineWidth, loosen(lineWidth, tier)),
  )
  const rule = getSeparatorLine(lineWidth)
  const layOutNote = (note: string) =>
    wrap(lineWidth - NOTE_INDENT.length, note).map((line) => NOTE_INDENT + line)

  return [
    ...layOutRow(lineWidth, tiers, table.name, heads),
    ...rows.flatMap((row, index) => [
      ...(index === 0 || table.isRuled ? [rule] : []),
      ...layOutRow(lineWidth, tiers, table.title(row), cells[index] ?? []),
      ...(table.notes?.(row) ?? []).flatMap(layOutNote),
    ]),
  ]
}
