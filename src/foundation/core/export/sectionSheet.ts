/*
 * Stacks tables and lines of labels on one sheet with a shared grid. The section that needs the
 * most columns sets the width of that grid, and the others stretch by letting their cells span
 * several columns. Each section becomes lines of cells, tables with their totals and borders,
 * before `toSheet` receives them all at once.
 */
import { fittingWidths, type SheetCell, toSheet } from './sheet'
import { bodyCells, infoText } from './tableCells'
import { totalLines } from './totals'
import type { CellStyle, Generation, InfoItem, Pictures, Section, TableSection } from './types'

const BOLD: CellStyle = { font: { bold: true } }
const HEADER: CellStyle = { ...BOLD, fill: '#f2f2f2' }
const LEFT: CellStyle = { alignment: { horizontal: 'left' } }

/** Shares `width` grid columns evenly. What is left over goes to the takers, in turn. */
function spread(width: number, count: number, takers: number[] = []): number[] {
  // Ten columns for three cells give 3, 3, 3 and one left over: 4, 3, 3 without takers, or 3, 3, 4
  // if the third is the only taker.
  const spans = Array.from({ length: count }, () => Math.max(1, Math.floor(width / count)))
  const turns = takers.length ? takers : [...spans.keys()]
  // When there are more cells than columns, each keeps its 1 and nothing is handed out, though the
  // remainder is not 0.
  for (let left = 0; width > count && left < width % count; left++) {
    const index = turns[left % turns.length] ?? 0
    spans[index] = (spans[index] ?? 1) + 1
  }
  return spans
}

function infoLine(items: InfoItem[], width: number): SheetCell[] {
  const taken = items.reduce((total, { colSpan = 0 }) => total + colSpan, 0)
  // A `colSpan` of 0 counts as none. The shares are used up from the front, so they reach the open
  // items in order.
  const shares = spread(width - taken, items.filter(({ colSpan }) => !colSpan).length)
  return items.map((item) => ({
    value: infoText(item),
    style: { ...LEFT, ...item.valStyle },
    colSpan: item.colSpan || shares.shift(),
  }))
}

function tableLines(table: TableSection, pictures: Pictures, generation: Generation) {
  const { columns } = table
  const header = columns.map(({ value }): SheetCell => ({ value, style: HEADER }))
  const body = bodyCells(table, pictures).map((cells) =>
    cells.map(({ custom, ...cell }): SheetCell => ({ ...cell, style: custom?.cellStyle })),
  )
  const totals = totalLines(table, generation).map(({ values, isCustom }) =>
    values.map((value, index): SheetCell => {
      // Anything but a column's own alignment on the first generation's standard line ends up as
      // false or undefined, and so is centred.
      const horizontal = generation === 'first' && !isCustom && columns[index]?.totalTextAlign
      return { value, style: { ...BOLD, alignment: { horizontal: horizontal || 'center' } } }
    }),
  )
  return [header, ...body, ...totals]
}

function framed(table: TableSection, lines: SheetCell[][], width: number): SheetCell[][] {
  const { columns, largeColKeys = [], title } = table
  const takers = columns.flatMap(({ key }, index) => (largeColKeys.includes(key) ? index : []))
  const spans = spread(width, columns.length, takers)
  return [
    ...(title ? [infoLine([{ value: title, valStyle: BOLD }], width)] : []),
    ...lines.map((line) =>
      line.map((cell, index) => ({ ...cell, hasBorder: true, colSpan: spans[index] })),
    ),
  ]
}

function columnsNeededBy(section: Section): number {
  if (section.type === 'table') return section.columns.length
  const spansOf = (items: InfoItem[]) => items.reduce((all, item) => all + (item.colSpan || 1), 0)
  return Math.max(0, ...section.rows.map(spansOf))
}

/** One sheet with the sections from top to bottom, each as wide as the widest. */
export function layOutSections(sections: Section[], pictures: Pictures, generation: Generation) {
  // At least 1, so that an empty export still has a grid.
  const width = Math.max(1, ...sections.map(columnsNeededBy))
  const lines = sections.flatMap((section, index) => {
    if (section.type === 'row') return section.rows.map((items) => infoLine(items, width))
    // An empty line sets a table off from what is above it, but not at the top of the sheet.
    const gap: SheetCell[][] = index === 0 || section.notTopEmptyRow ? [] : [[]]
    return [...gap, ...framed(section, tableLines(section, pictures, generation), width)]
  })
  return toSheet(lines, fittingWidths(lines))
}
