/*
 * Turns the members of a row into text and into the cells of a workbook. Both go through
 * `cellText`, which picks the writer for the column's kind unless the column has its own `show`.
 * `sheetCell` starts from that text and puts a number in its place where the kind allows it, and
 * `sheetRow` gathers the cells under the columns' keys.
 */
import type { TableRow } from '@/foundation/core/export/types'
import { setQuantityDecimal } from '@/foundation/core/numbers/decimal'
import { roundHalfUp, toFixed } from '@/foundation/core/numbers/exact'
import { lbCurrency } from '@/foundation/core/numbers/money'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { DATE, DATE_MINUTE, dateFormat } from '@/foundation/core/time/dates'
import type { Column, ColumnKind } from '../report'

/**
 * `Number(null)` and `Number('')` are both 0, so these two are turned away first; otherwise a
 * missing figure would be written as 0. Text such as "12.5" counts as a figure.
 */
const asNumber = (value: unknown) =>
  value === null || value === '' || !Number.isFinite(Number(value)) ? undefined : Number(value)

const asTime = (value: unknown) =>
  typeof value === 'number' || typeof value === 'string' ? value : undefined

const WRITTEN: Record<ColumnKind, (value: unknown, figure?: number) => string> = {
  text: (value) => String(value ?? ''),
  amount: (_, figure) => (figure === undefined ? '' : lbCurrency(figure)),
  quantity: (_, figure) => (figure === undefined ? '' : String(setQuantityDecimal(figure))),
  number: (_, figure) => String(figure ?? ''),
  percent: (_, figure) => (figure === undefined ? '' : `${toFixed(figure, 2)}%`),
  time: (value) => dateFormat(asTime(value), DATE_MINUTE),
  day: (value) => dateFormat(asTime(value), DATE),
}

const FIGURES: readonly ColumnKind[] = ['amount', 'quantity', 'number', 'percent']

export const isFigure = ({ kind = 'text' }: { kind?: ColumnKind }) => FIGURES.includes(kind)

/** How a workbook aligns a column: times in the middle, figures at the right. */
export function alignmentOf(column: { kind?: ColumnKind }): 'left' | 'center' | 'right' {
  if (isFigure(column)) return 'right'
  return column.kind === 'time' || column.kind === 'day' ? 'center' : 'left'
}

/** The empty text for a member that did not arrive. */
export function cellText<Row extends object>(column: Column<Row>, row: Row): string {
  if (column.show) return column.show(row)
  const value: unknown = row[column.key]
  return WRITTEN[column.kind ?? 'text'](value, asNumber(value))
}

function sheetCell<Row extends object>(column: Column<Row>, row: Row) {
  const text = cellText(column, row)
  // Read back from the text, so that the cell holds the same cut figure: 2.999 is written "2.99"
  // and becomes 2.99.
  if (column.kind === 'quantity') return asNumber(text)
  // Of the other kinds, a percentage keeps its "%" and a column with its own `show` keeps its
  // wording, so both stay text.
  const isPlain = isFigure(column) && column.kind !== 'percent' && !column.show
  const figure = isPlain ? asNumber(row[column.key]) : undefined
  if (figure === undefined) return text
  return column.kind === 'amount' ? roundHalfUp(figure, ServerConfig.pricePrecision) : figure
}

/** The cells of a workbook: figures stay numbers, so that they can be added up there. */
export const sheetRow = <Row extends object>(columns: readonly Column<Row>[], row: Row): TableRow =>
  Object.fromEntries(columns.map((column) => [column.key, sheetCell(column, row)]))
