import type { CellObject, Image, Row } from 'write-excel-file/universal'
import { getBytesLength } from '../text/texts'
import type { CellStyle, Picture } from './types'

export const ExportExcelDefaultStyle = { defaultRowHeight: 22.5, defaultColWidth: 20 }

const ExportExcelCellStyle = {
  font: { size: 10, bold: false, color: '#000000' },
  alignment: { vertical: 'middle', horizontal: 'center', wrapText: true },
} satisfies CellStyle

export const ExportExcelTitleCellStyle = {
  font: { size: 16, bold: true },
} satisfies CellStyle

export interface SheetCell {
  value: string | number
  style?: CellStyle
  hasBorder?: boolean
  colSpan?: number
  /** 0 under a cell that is merged down. */
  rowSpan?: number
  picture?: Picture
}

/** The longer side of a picture in pixels, for a largest width of 1.5 cm. */
const PICTURE_SIDE = 56.8
const PICTURE_ROW_HEIGHT = PICTURE_SIDE + 10
const PIXELS_PER_POINT = 96 / 72
const PIXELS_PER_CHARACTER = 7
const [NARROWEST, WIDEST] = [11, 44]

/** What a cell keeps free beside its text, in pixels. */
const MARGIN = 10
/** In sizes of the font: a Latin letter, where a Chinese one is 1 wide, and the way from line to line. */
const [LETTER_WIDTH, LINE_HEIGHT] = [0.55, 1.4]
/** In points: spreadsheets allow no more. */
const HIGHEST_ROW = 409

/** The lines that a text without breaks fills. The width is in sizes of its font. */
function countLines(text: string, width: number): number {
  let lines = 0
  let room = 0
  // Chinese breaks anywhere, a word only where it is longer than a line. Blanks never begin one.
  for (const piece of text.match(/\s+|[\u0100-\uffff]|[^\s\u0100-\uffff]+/g) ?? []) {
    const length = piece > '\u00ff' ? 1 : piece.length * LETTER_WIDTH
    if (length > room && piece.trim()) {
      const added = Math.ceil(length / width)
      lines += added
      room = added * width
    }
    room -= length
  }
  return Math.max(lines, 1)
}

/** The height in points that shows all of a text in a column of that width. */
function heightOf(text: string, fontSize: number, columnWidth: number): number {
  const width = (columnWidth * PIXELS_PER_CHARACTER - MARGIN) / (fontSize * PIXELS_PER_POINT)
  const lines = text.split('\n').reduce((sum, line) => sum + countLines(line, width), 0)
  const more = (lines * fontSize - ExportExcelCellStyle.font.size) * LINE_HEIGHT
  return Math.min(ExportExcelDefaultStyle.defaultRowHeight + Math.max(more, 0), HIGHEST_ROW)
}

/** The width is that of all its columns. */
function toCellObject(cell: SheetCell, width: number) {
  const { value, style, hasBorder, colSpan, rowSpan, picture } = cell
  const font = { ...ExportExcelCellStyle.font, ...style?.font }
  const alignment = { ...ExportExcelCellStyle.alignment, ...style?.alignment }
  return {
    value,
    // Marked as text, so that "=1+1" stays what it is even when somebody edits the cell.
    ...(typeof value === 'number' ? { type: Number } : { type: String, format: '@' }),
    height: picture
      ? PICTURE_ROW_HEIGHT
      : (style?.height ?? heightOf(String(value), font.size, width)),
    fontSize: font.size,
    fontWeight: font.bold ? 'bold' : undefined,
    textColor: font.color,
    backgroundColor: style?.fill,
    align: alignment.horizontal,
    alignVertical: alignment.vertical === 'top' ? 'top' : 'center',
    wrap: alignment.wrapText,
    ...(hasBorder && { borderStyle: 'thin', borderColor: '#000000' }),
    columnSpan: colSpan,
    rowSpan,
  } satisfies CellObject
}

/** Each cell of a line with the column in which it begins. */
function placed(line: SheetCell[]) {
  let next = 0
  return line.map((cell) => {
    const column = next
    next += cell.colSpan ?? 1
    return { cell, column }
  })
}

/** Widths in characters that show the longest text of each column. */
export function fittingWidths(lines: SheetCell[][]): number[] {
  const widths: number[] = []
  for (const { cell, column } of lines.flatMap(placed)) {
    const span = cell.colSpan ?? 1
    const share = Math.min(Math.ceil((getBytesLength(String(cell.value)) + 3) / span), WIDEST)
    for (let index = column; index < column + span; index++) {
      widths[index] = Math.max(widths[index] ?? NARROWEST, share)
    }
  }
  return widths
}

function toImage(picture: Picture, row: number, column: number, cellWidth: number): Image {
  const scale = PICTURE_SIDE / Math.max(picture.width, picture.height)
  const [width, height] = [picture.width * scale, picture.height * scale]
  return {
    content: picture.content,
    contentType: 'image/jpeg',
    dpi: 96,
    width,
    height,
    anchor: { row: row + 1, column: column + 1 },
    offsetX: Math.max(0, (cellWidth * PIXELS_PER_CHARACTER - width) / 2),
    offsetY: (PICTURE_ROW_HEIGHT * PIXELS_PER_POINT - height) / 2,
  }
}

function toRow(line: SheetCell[], widths: number[]): Row {
  return placed(line).flatMap(({ cell, column }) => {
    const covered = widths.slice(column, column + (cell.colSpan ?? 1))
    const width = covered.reduce((sum, each) => sum + each, 0)
    return [
      cell.rowSpan === 0 ? null : toCellObject(cell, width),
      ...covered.slice(1).map(() => null),
    ]
  })
}

/** Lines of cells in the form that the spreadsheet writer takes. */
export function toSheet(lines: SheetCell[][], widths: number[], sheet = 'Sheet1') {
  const images = lines.flatMap((line, row) =>
    placed(line).flatMap(({ cell: { picture }, column }) =>
      picture ? toImage(picture, row, column, widths[column] ?? 0) : [],
    ),
  )
  return {
    data: lines.map((line) => toRow(line, widths)),
    sheet,
    images,
    columns: widths.map((width) => ({ width })),
  }
}

export type Sheet = ReturnType<typeof toSheet>
