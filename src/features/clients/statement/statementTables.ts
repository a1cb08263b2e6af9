/*
 * Turns template fields and rows of data into the table sections that an export draws. Fields are
 * matched to a table by group, each becomes a column with its alignment, decimals and PDF width,
 * and the cells then take their style from the columns. The rows themselves pass through
 * unchanged.
 */
import type {
  CustomCell,
  TableColumn,
  TableRow,
  TableSection,
} from '@/foundation/core/export/types'
import { placesOfPrice } from '@/foundation/core/numbers/money'
import { type TableInfo, TempTableInfo } from './catalogue'
import { columnOf } from './templateFields'
import type { ColumnKind, TemplateField } from './types'

export interface TableFormat {
  places: Pick<Record<ColumnKind, number>, 'price' | 'amount'>
  /** The lines of one order share the cells that tell of the order. */
  mergeExport: boolean
}

export interface TableData {
  key: keyof typeof TempTableInfo
  data: TableRow[]
}

/** In millimetres. The other kinds share what is left of the page. */
const PDF_WIDTHS: Partial<Record<ColumnKind, number>> = {
  date: 20,
  sn: 31,
  short: 16,
  picture: 13,
  quantity: 15,
  price: 18,
  amount: 21,
}

/**
 * Row keys that belong to the order as a whole, so they repeat on each of its lines and can be
 * merged. They are handed over for the 'saleDetail' table alone.
 */
const ORDER_KEYS = ['businessSn', 'businessTime', 'totalQuantity', 'totalAmount']

export function toColumn(
  key: string,
  value: string,
  kind: ColumnKind,
  format: TableFormat,
): TableColumn {
  const horizontal = ['quantity', 'price', 'amount'].includes(kind) ? 'right' : 'left'
  // Kinds without an entry, such as 'text', give undefined here, which also sets `fixedWidth` to
  // false below.
  const width = PDF_WIDTHS[kind]
  // The `price` entry has to follow the spread, as it replaces the plain number with a function
  // that works out the places for each price. Kinds other than price and amount find nothing here
  // and get undefined.
  const places: Partial<Record<ColumnKind, TableColumn['places']>> = {
    ...format.places,
    price: (price) => placesOfPrice(price, format.places.price),
  }
  return {
    key,
    value,
    places: places[kind],
    colStyle: { horizontal },
    pdfStyle: { textAlign: horizontal, width, fixedWidth: width !== undefined },
  }
}

/**
 * Gives one style for each pairing of row and column, row by row, with positions counted from 0
 * within `datas`. Two rows and three columns make six cells, from [0, 0] to [1, 2]; without rows
 * the result is empty.
 */
export function getCustomCells(datas: TableRow[], columns: TableColumn[]): CustomCell[] {
  return datas.flatMap((_row, rowIndex) =>
    columns.map(({ colStyle, pdfStyle }, columnIndex): CustomCell => ({
      position: [rowIndex, columnIndex],
      cellStyle: {
        height: 16,
        alignment: {
          wrapText: false,
          vertical: 'middle',
          horizontal: colStyle?.horizontal ?? 'left',
        },
      },
      pdfCellStyle: pdfStyle,
    })),
  )
}

/** The tables in the order of `tables`, each with the fields of its group. One without any is left out. */
export function getExportTableData(
  fields: TemplateField[],
  tables: TableData[],
  format: TableFormat,
): TableSection[] {
  return tables.flatMap(({ key, data }) => {
    // The id is split off because it only serves to match fields, while the rest of the info is
    // spread into the section.
    const { id, ...info }: TableInfo = TempTableInfo[key]
    // Columns keep the order of `fields`, so the caller's sorting decides how they stand in the
    // table.
    const columns = fields
      .filter(({ titleType }) => titleType === id)
      .map((field) => toColumn(columnOf(field), field.displayName, field.kind, format))
    // `flatMap` drops the empty array, and so the table. One that has columns but no rows still
    // comes out.
    if (!columns.length) return []
    return {
      ...info,
      type: 'table',
      columns,
      datas: data,
      customCells: getCustomCells(data, columns),
      rowSpanKeys: format.mergeExport && id === 'saleDetail' ? ORDER_KEYS : [],
    }
  })
}
