/*
 * Lays out one flat table in the form the spreadsheet writer takes. The header and the rows become
 * plain cells first, then empty lines and blank cells push them to the wished starting point, and
 * `toSheet` adds the sizes and places the images. Pictures must have been loaded beforehand, since
 * they are only looked up here.
 */
import {
  ExportExcelDefaultStyle,
  ExportExcelTitleCellStyle,
  type SheetCell,
  toSheet,
} from './sheet'
import type { CellStyle, Pictures, TableRow } from './types'

export interface ReportColumn {
  /** The header. */
  text: string
  /** The field of a row. */
  val: string
  type?: 'image'
  width?: number
  customCellTitle?: CellStyle
  customCell?: CellStyle
}

export interface ReportOptions {
  /** With its ".xlsx". */
  fileName: string
  sheetName?: string
  headCellHeight?: number
  /** The table's top left cell, counted from 1. */
  point?: { rowIndex: number; colIndex: number }
}

/** One flat table of a report's rows. */
export function layOutReport(
  { sheetName, headCellHeight, point = { rowIndex: 1, colIndex: 1 } }: ReportOptions,
  columns: ReportColumn[],
  rows: TableRow[],
  pictures: Pictures,
) {
  const header = columns.map(({ text, customCellTitle }): SheetCell => {
    const style = { ...ExportExcelTitleCellStyle, ...customCellTitle }
    // `headCellHeight` wins over a height in the column's own title style.
    return { value: text, style: { ...style, height: headCellHeight ?? style.height } }
  })
  const body = rows.map((row) =>
    columns.map(({ val, type, customCell: style }): SheetCell => {
      // The field's address is just the key. Without a loaded picture the cell stays blank.
      if (type === 'image') return { value: '', style, picture: pictures.get(String(row[val])) }
      return { value: row[val] ?? '', style }
    }),
  )

  // Row 3, column 2 gives two empty lines and one blank cell before each line.
  const above = Array.from({ length: point.rowIndex - 1 }, (): SheetCell[] => [])
  const beside = Array.from({ length: point.colIndex - 1 }, (): SheetCell => ({ value: '' }))
  const lines = [header, ...body].map((line) => [
    ...beside,
    ...line.map((cell) => ({ ...cell, hasBorder: cell.style?.border !== 'none' })),
  ])
  const { defaultColWidth } = ExportExcelDefaultStyle
  const widths = [
    ...beside.map(() => defaultColWidth),
    ...columns.map(({ width }) => width ?? defaultColWidth),
  ]
  return toSheet([...above, ...lines], widths, sheetName)
}
