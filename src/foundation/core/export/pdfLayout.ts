import type { Content, TableCell, TCreatedPdf, TDocumentDefinitions } from 'pdfmake/interfaces'
import { type BodyCell, bodyCells, infoText } from './tableCells'
import { printable } from './rareCharacters'
import { totalLines } from './totals'
import type { InfoItem, Pictures, Section, TableColumn, TableSection } from './types'

export const PDF_FONT = 'notosanssc'

const FONT_SIZE = 9
const HEAD_FONT_SIZE = 10

// Lengths are in millimetres until they are handed to the writer.
const PAPER = { portrait: 210, landscape: 297 }
const MARGIN = 10
const PADDING = 0.8
const NARROWEST_COLUMN = 6
/** With less room than this for a flexible column, the page is turned. */
const READABLE_COLUMN = 18
const PICTURE_BOX = [10, 15] as const
const LINE_POINTS = 0.5

const points = (millimetres: number) => (millimetres * 72) / 25.4

const fixedWidthOf = ({ pdfStyle }: TableColumn) => (pdfStyle?.fixedWidth && pdfStyle.width) || 0

/**
 * The widths of the columns that find room: flexible ones share what the fixed ones leave, and
 * columns are dropped from the end until that is 6 mm for each.
 */
export function getColumnWidths(contentWidth: number, columns: TableColumn[]): number[] {
  if (columns.length <= 1) return columns.map(() => contentWidth)
  const widths = columns.map(fixedWidthOf)
  const fixed = widths.reduce((total, width) => total + width, 0)
  const flexibleCount = widths.filter((width) => !width).length
  if (!flexibleCount && fixed <= contentWidth) {
    return widths.map((width) => (width * contentWidth) / fixed)
  }
  const share = (contentWidth - fixed) / flexibleCount
  if (share < NARROWEST_COLUMN) return getColumnWidths(contentWidth, columns.slice(0, -1))
  return widths.map((width) => width || share)
}

function fitsUpright(section: Section): boolean {
  if (section.type !== 'table') return true
  const widths = section.columns.map((column) => fixedWidthOf(column) || READABLE_COLUMN)
  return widths.reduce((total, width) => total + width, 0) <= PAPER.portrait - 2 * MARGIN
}

type Borders = [left: boolean, top: boolean, right: boolean, bottom: boolean]

/** Merged cells only lose the lines between them: the writer breaks real ones badly across pages. */
function toCell({ value, picture, rowSpan, custom }: BodyCell, below?: BodyCell, id?: string) {
  const border: Borders = [true, rowSpan > 0, true, below?.rowSpan !== 0]
  if (rowSpan === 0) return { text: '', border }
  const place = { border, verticalAlignment: 'middle' } as const
  if (picture) {
    const fit: [number, number] = [points(PICTURE_BOX[0]), points(PICTURE_BOX[1])]
    return { ...place, image: picture.dataUrl, fit, alignment: 'center' } as const
  }
  const { textAlign: alignment = 'left', fontSize, color } = custom?.pdfCellStyle ?? {}
  return { ...place, id, text: printable(value), alignment, fontSize, color }
}

interface Page {
  pictures: Pictures
  contentWidth: number
  /** The ids of the rows that stand first on their page. */
  firstRows: ReadonlySet<string>
}

/** A merged cell ends with its page, and begins anew on the next. */
function layOutBody(table: TableSection, place: number, { pictures, firstRows }: Page) {
  const idOf = (row: number) => `table${place}.row${row}`
  const rows = bodyCells(table, pictures).map((cells, row) =>
    firstRows.has(idOf(row)) ? cells.map((cell) => ({ ...cell, rowSpan: 1 })) : cells,
  )
  return rows.map((cells, row) => {
    // The writer tells the page only of a cell that shows a text.
    const marked =
      table.rowSpanKeys?.length && cells.find((cell) => cell.rowSpan && cell.value !== '')
    return cells.map((cell, column): TableCell =>
      toCell(cell, rows[row + 1]?.[column], cell === marked ? idOf(row) : undefined),
    )
  })
}

function layOutTable(section: TableSection, place: number, page: Page): Content[] {
  const widths = getColumnWidths(page.contentWidth, section.columns)
  const table = { ...section, columns: section.columns.slice(0, widths.length) }
  if (!widths.length) return []

  const { title, columns, notTopEmptyRow } = table
  const header = columns.map(({ value }): TableCell => ({
    text: printable(value),
    alignment: 'center',
  }))
  const body = layOutBody(table, place, page)
  const totals = totalLines(table, 'second').map(({ values }) =>
    values.map((value, index): TableCell => {
      const alignment = columns[index]?.pdfStyle?.textAlign
      return { text: printable(value), bold: true, alignment }
    }),
  )
  // The title is a row of the head, so that it never stays behind alone at the foot of a page.
  const titleCell: TableCell = {
    text: printable(title ?? ''),
    bold: true,
    fontSize: HEAD_FONT_SIZE,
    colSpan: columns.length,
    border: [false, false, false, false],
  }
  const head = title ? [[titleCell, ...columns.slice(1).map(() => ({}))], header] : [header]
  const padding = () => points(PADDING)

  return [
    {
      marginTop: points(notTopEmptyRow ? 2 : 5),
      table: {
        headerRows: head.length,
        keepWithHeaderRows: 1,
        dontBreakRows: true,
        widths: widths.map((width) => points(width - 2 * PADDING) - LINE_POINTS),
        body: [...head, ...body, ...totals],
      },
      layout: {
        hLineWidth: (line) => (title && line === 0 ? 0 : LINE_POINTS),
        vLineWidth: () => LINE_POINTS,
        paddingLeft: padding,
        paddingRight: padding,
      },
    },
  ]
}

function layOutInfo(items: InfoItem[]): Content {
  const columns = items.map((item) => {
    const { font, alignment } = item.valStyle ?? {}
    const style = { bold: font?.bold, color: font?.color, alignment: alignment?.horizontal }
    return { ...style, text: printable(infoText(item)), fontSize: font?.size ?? HEAD_FONT_SIZE }
  })
  return { columns, columnGap: points(3), marginBottom: points(1) }
}

/** The sections on numbered A4 pages, in the form that the PDF writer takes. */
function layOutPdf(
  sections: Section[],
  pictures: Pictures,
  firstRows: Page['firstRows'],
): TDocumentDefinitions {
  const pageOrientation = sections.every(fitsUpright) ? 'portrait' : 'landscape'
  const contentWidth = PAPER[pageOrientation] - 2 * MARGIN
  return {
    pageSize: 'A4',
    pageOrientation,
    pageMargins: [points(MARGIN), points(MARGIN), points(MARGIN), points(MARGIN + 4)],
    defaultStyle: { font: PDF_FONT, fontSize: FONT_SIZE },
    footer: (page, count) => ({
      text: `第 ${page} / ${count} 页`,
      alignment: 'center',
      marginTop: 8,
    }),
    content: sections.flatMap((section, place) =>
      section.type === 'row'
        ? section.rows.map(layOutInfo)
        : layOutTable(section, place, { pictures, contentWidth, firstRows }),
    ),
  }
}

/** Where a page ends is known only afterwards, so merged cells over several pages take two runs. */
export async function setInPages(
  writer: { createPdf: (definition: TDocumentDefinitions) => TCreatedPdf },
  sections: Section[],
  pictures: Pictures,
): Promise<TCreatedPdf> {
  const firstRows = new Set<string>()
  let page = 1
  const trial = writer.createPdf({
    ...layOutPdf(sections, pictures, new Set()),
    pageBreakBefore({ id, startPosition: { pageNumber } }) {
      if (id && pageNumber > page) {
        firstRows.add(id)
        page = pageNumber
      }
      return false
    },
  })
  await trial.getStream()
  return firstRows.size > 0 ? writer.createPdf(layOutPdf(sections, pictures, firstRows)) : trial
}
