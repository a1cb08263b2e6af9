export type Horizontal = 'left' | 'center' | 'right'

/** Written as it stands: whoever exports formats her dates and amounts. */
export type CellValue = string | number | null | undefined

export type TableRow = Record<string, CellValue>

/** The key of the column that shows a row's picture, and the field that holds its address. */
export const PICTURE_KEY = 'imgUrl'

/** The key of a column that numbers the rows from 1. */
export const ROW_NUMBER_KEY = 'excelRowIndex'

/** Colours are written as "#rrggbb". */
export interface CellStyle {
  /** Of the whole row, in points. */
  height?: number
  fill?: string
  alignment?: { wrapText?: boolean; vertical?: 'top' | 'middle'; horizontal?: Horizontal }
  font?: { size?: number; bold?: boolean; color?: string }
  /** A table's cells have lines around them unless this is given. */
  border?: 'none'
}

export interface PdfCellStyle {
  textAlign?: Horizontal
  fontSize?: number
  color?: string
}

export interface TableColumn {
  key: string
  /** The header. */
  value: string
  /** Shows figures and their total with this many places, or each with its own. They are added up unrounded. */
  places?: number | ((figure: CellValue) => number)
  totalTextAlign?: Horizontal
  colStyle?: { horizontal?: Horizontal }
  /** The width is in millimetres, and holds only when it is fixed. */
  pdfStyle?: PdfCellStyle & { width?: number; fixedWidth?: boolean }
}

export interface CustomCell {
  position: [row: number, column: number]
  cellStyle?: CellStyle
  pdfCellStyle?: PdfCellStyle
}

/** A further line of totals: of all rows, of those of one type, or of two types set off. */
export interface CustomTotalRow {
  title: string
  totalKeys: string[]
  totalTypeKey?: string
  totalTypeValue?: CellValue
  totalTypeValues?: [CellValue, CellValue]
  totalTypeValuesMethod?: 'add' | 'sub'
}

export interface TableSection {
  type: 'table'
  title?: string
  notTopEmptyRow?: boolean
  columns: TableColumn[]
  datas: TableRow[]
  totalKeys?: string[]
  customTotalRows?: CustomTotalRow[]
  customCells?: CustomCell[]
  /** The columns that take what is left over when the table is spread across the sheet. */
  largeColKeys?: string[]
  /** These columns have one cell for neighbouring rows that agree in the first of these fields. */
  rowSpanKeys?: string[]
}

export interface InfoItem {
  title?: string
  value: CellValue
  /** Without it, the items of a line share what is left. */
  colSpan?: number
  valStyle?: CellStyle
}

/** Lines of labels and values, such as a title or the client's name and address. */
export interface InfoSection {
  type: 'row'
  rows: InfoItem[][]
}

export type Section = TableSection | InfoSection

/** A JPEG with its size in pixels. */
export interface Picture {
  content: Blob
  dataUrl: string
  width: number
  height: number
}

/** By the address that the rows name. One that could not be fetched is absent. */
export type Pictures = ReadonlyMap<string, Picture>

/**
 * Orders and supplier debts are exported the first way, statements the second. They differ in how
 * totals are read and aligned, where pictures come from, and what becomes of the file.
 */
export type Generation = 'first' | 'second'
