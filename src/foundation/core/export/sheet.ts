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
  height: 32,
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

function toCellObject({ value, style, hasBorder, colSpan, rowSpan, picture }: SheetCell) {
  const font = { ...ExportExcelCellStyle.font, ...style?.font }
  const alignment = { ...ExportExcelCellStyle.alignment, ...style?.alignment }
  return {
    value,
    // Marked as text, so that "=1+1" stays what it is even when somebody edits the cell.
    ...(typeof value === 'number' ? { type: Number } : { type: String, format: '@' }),
    height: picture
      ? PICTURE_ROW_HEIGHT
      : (style?.height ?? ExportExcelDefaultStyle.defaultRowHeight),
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

function toRow(line: SheetCell[]): Row {
  return line.flatMap((cell) => [
    cell.rowSpan === 0 ? null : toCellObject(cell),
    ...Array.from({ length: (cell.colSpan ?? 1) - 1 }, () => null),
  ])
}

/** Lines of cells in the form that the spreadsheet writer takes. */
export function toSheet(lines: SheetCell[][], widths: number[], sheet = 'Sheet1') {
  const images = lines.flatMap((line, row) =>
    placed(line).flatMap(({ cell: { picture }, column }) =>
      picture ? toImage(picture, row, column, widths[column] ?? 0) : [],
    ),
  )
  return { data: lines.map(toRow), sheet, images, columns: widths.map((width) => ({ width })) }
}

export type Sheet = ReturnType<typeof toSheet>
