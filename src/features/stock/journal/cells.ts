/*
 * Turns journal records into table text and into the rows of an exported sheet. Both paths get
 * their value from exportedCell, which formats the time and chooses between a quantity and its
 * unit text. shownCell formats prices and signs the changed quantity, while journalSheet passes
 * amounts on as plain numbers.
 */
import type { Sheet } from '@/domain/reporting/shareSheet'
import type { ReportColumn } from '@/foundation/core/export/reportSheet'
import { lbCurrency, lbCurrencyPlus } from '@/foundation/core/numbers/money'
import { DATE_MINUTE, dateFormat } from '@/foundation/core/time/dates'
import { quantityText, withSign } from '../queries/shown'
import type { ColumnKey, JournalRecord } from './types'

export interface Column {
  key: ColumnKey
  label: string
}

const isPrice = (key: ColumnKey): key is 'businessPrice' | 'costPrice' | 'totalCost' =>
  ['businessPrice', 'costPrice', 'totalCost'].includes(key)

const isQuantity = (key: ColumnKey) => key === 'number' || key === 'numberStored'

function exportedCell(record: JournalRecord, key: ColumnKey, inUnits: boolean) {
  if (key === 'createTime') return dateFormat(record.createTime, DATE_MINUTE)
  // With units on, "number" reads numberAndUnit and "numberStored" reads numberStoredAndUnit. An
  // empty unit text falls through to the plain number.
  return (inUnits && isQuantity(key) && record[`${key}AndUnit`]) || record[key]
}

export function shownCell(record: JournalRecord, key: ColumnKey, inUnits: boolean): string {
  // Must come before the isPrice test, which also accepts totalCost and would format it with
  // lbCurrency.
  if (key === 'totalCost') return lbCurrencyPlus(record[key])
  if (isPrice(key)) return lbCurrency(record[key])
  const cell = exportedCell(record, key, inUnits)
  const text = typeof cell === 'number' ? quantityText(cell, record.unit) : (cell ?? '')
  // The sign follows record.number even when the text is the spelled-out one, which has no number
  // to compare.
  return key === 'number' ? withSign(text, record.number) : text
}

const font = { size: 12, color: '#000000' }

const toSheetColumn = ({ key, label }: Column): ReportColumn => ({
  text: label,
  val: key,
  width: 10,
  customCellTitle: {
    height: 18,
    fill: '#C0C0C0',
    font: { ...font, bold: true },
    alignment: { vertical: 'middle', horizontal: 'center', wrapText: false },
  },
  customCell: {
    height: 14,
    font,
    border: 'none',
    alignment: {
      vertical: 'middle',
      horizontal: isPrice(key) || isQuantity(key) ? 'right' : 'left',
      wrapText: false,
    },
  },
})

export function journalSheet(
  records: readonly JournalRecord[],
  columns: Column[],
  inUnits: boolean,
): Sheet {
  const toRow = (record: JournalRecord) =>
    Object.fromEntries(columns.map(({ key }) => [key, exportedCell(record, key, inUnits)]))
  return { fileName: '库存流水', columns: columns.map(toSheetColumn), rows: records.map(toRow) }
}
