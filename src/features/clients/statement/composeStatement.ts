import type { InfoItem, InfoSection, Section, TableRow } from '@/foundation/core/export/types'
import type { Sent } from '@/foundation/core/http/sent'
import { chunkArray, groupBy } from '@/foundation/core/collections/collections'
import { DATE, DATE_MINUTE, dateFormat } from '@/foundation/core/time/dates'
import { quotient, sumBy, toNumber } from '@/foundation/core/numbers/exact'
import { BY_ORDER, TITLE_FIELD, UNIT_FIELD, UNIT_FORMAT } from './catalogue'
import { getExportTableData, type TableData, type TableFormat } from './statementTables'
import { columnOf } from './templateFields'
import type { StatementLine, StatementToPrint, TemplateField, TemplateType } from './types'

export interface Composition extends TableFormat {
  curTemp: TemplateType
  fields: TemplateField[]
  companyName: string
  /** The period as it is to be read. */
  period: string
  now: number
  /** Minutes east of UTC, for a statement that is not made on the phone. */
  utcOffset?: number
}

/** From the start of the first day to the start of the day after the last. */
export const statementPeriod = (begin: number, end: number, utcOffset?: number) =>
  `${dateFormat(begin, DATE, utcOffset)} 至 ${dateFormat(end - 1, DATE, utcOffset)}`

/** A title, and under it facts in pairs. */
export function heading(title: string | undefined, facts: InfoItem[]): InfoSection {
  const valStyle = {
    font: { size: 16, bold: true },
    alignment: { horizontal: 'center' },
    height: 32,
  } as const
  const titleLine = title === undefined ? [] : [[{ value: title, valStyle }]]
  return { type: 'row', rows: [...titleLine, ...chunkArray(facts, 2)] }
}

function headingOf({ client }: StatementToPrint, composition: Composition) {
  const { fields, companyName, period, now, utcOffset } = composition
  const values: TableRow = {
    ...client,
    period,
    exportTime: dateFormat(now, DATE_MINUTE, utcOffset),
  }
  const title = fields.find(({ fieldKey }) => fieldKey === TITLE_FIELD)
  const facts = fields
    .filter((field) => field.titleType === 'titleInfo' && field !== title)
    .map((field) => ({ title: field.displayName, value: values[columnOf(field)] }))
  return heading(title && `${companyName} ${title.displayName}`.trim(), facts)
}

export const withDays = (rows: TableRow[], utcOffset?: number): TableRow[] =>
  rows.map((row) => ({ ...row, businessTime: dateFormat(row.businessTime, DATE, utcOffset) }))

/** A line that comes without its rate stays in the unit that it was sold in. */
function inMainUnit(line: Sent<StatementLine>): Sent<StatementLine> {
  if (!line.rate) return line
  const truePrice =
    line.truePrice == null ? undefined : toNumber(quotient(line.truePrice, line.rate))
  return { ...line, unit: line.mainUnit, unitQuantity: line.quantity, truePrice }
}

/** An order's totals stand on its first line alone, so that their column adds up. */
function withOrderTotals(lines: Sent<StatementLine>[]): TableRow[] {
  return [...groupBy(lines, (line) => line.businessSn).values()].flatMap((order) => {
    const totalQuantity = toNumber(sumBy(order, (line) => line.unitQuantity))
    const totalAmount = toNumber(sumBy(order, (line) => line.trueAmount))
    return order.map((line, index) => (index ? line : { ...line, totalQuantity, totalAmount }))
  })
}

function tablesOf(
  statement: StatementToPrint,
  { curTemp, fields, utcOffset }: Composition,
): TableData[] {
  const dated = (rows: TableRow[]) => withDays(rows, utcOffset)
  if (curTemp === BY_ORDER.val) {
    return [
      { key: 'totalInfo', data: [statement.totals] },
      { key: 'orderDetail', data: dated(statement.orderDetail) },
    ]
  }
  const unitFormat = fields.find(({ fieldKey }) => fieldKey === UNIT_FIELD)?.selectedFlag
  const goodsRows = (lines: Sent<StatementLine>[]) =>
    dated(withOrderTotals(unitFormat === UNIT_FORMAT.main ? lines.map(inMainUnit) : lines))
  const tables: TableData[] = [
    { key: 'totalInfoDetail', data: [statement.totals] },
    { key: 'saleDetail', data: goodsRows(statement.saleDetail) },
    { key: 'rejectDetail', data: goodsRows(statement.rejectDetail) },
    { key: 'collectionDetail', data: dated(statement.collectionDetail) },
    { key: 'otherDetail', data: dated(statement.otherDetail) },
  ]
  return tables.filter(({ data }) => data.length > 0)
}

/** The statement as the sections that both kinds of file are written from. */
export function composeStatement(statement: StatementToPrint, composition: Composition): Section[] {
  const tables = getExportTableData(
    composition.fields,
    tablesOf(statement, composition),
    composition,
  )
  return [headingOf(statement, composition), ...tables]
}
