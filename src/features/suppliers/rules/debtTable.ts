/*
 * Defines the fields that can be exported and lays the chosen ones out as a table with a block of
 * sums under it. The two lists feed both the user's choice and layOutDebts, which filters them by
 * the chosen val. For lists too long for one export, exportPages names the ranges of rows and
 * numbers them from 1, as the paged request expects.
 */
import type { CellStyle, CellValue, Section } from '@/foundation/core/export/types'
import { toFixed } from '@/foundation/core/numbers/exact'
import type { SupplierSituation, SupplierSummaryRow } from '../types'

interface Field<Key> {
  text: string
  /**
   * Both the member read from the row or the summary and the key under which the user's choice is
   * kept.
   */
  val: Key
  /** It is exported unless the user says otherwise. */
  show?: true
  /**
   * Marks money. In the table such a column gets the decimal places, right alignment and a total;
   * among the sums, the value is written with fixed places.
   */
  format?: 'amount'
  /**
   * Takes effect on amount columns only, since the other cells get no style of their own.
   */
  textColor?: string
}

const BLUE = '#00A0E9'
/**
 * Named like the member, so that the lists below can set it in shorthand.
 */
const format = 'amount'

export const TABLE_COLUMNS: Field<keyof SupplierSummaryRow>[] = [
  { text: '供应商名称', val: 'supplierName', show: true },
  { text: '负责人', val: 'handler', show: true },
  { text: '手机', val: 'cellphone', show: true },
  { text: '期初应付余额', val: 'beginningBalance', format },
  { text: '本期应付', val: 'currentNeedAmount', format, textColor: BLUE },
  { text: '本期实付', val: 'currentRealAmount', format },
  { text: '本期付款优惠金额', val: 'currentPromotionAmount', format },
  { text: '单据其他费用金额', val: 'orderAboutOtherAmount', format },
  { text: '期末应付余额', val: 'endingBalance', format },
  { text: '应付余额', val: 'balance', show: true, format, textColor: BLUE },
]

/**
 * The numbers of suppliers carry no format, so they are written as they come and not with decimal
 * places.
 */
export const SITUATION_LIST: Field<keyof SupplierSituation>[] = [
  { text: '总应付余额', val: 'totalBalance', show: true, format },
  { text: '供应商数', val: 'supplierNumber', show: true },
  { text: '应付供应商数', val: 'payableSupplierNumber', show: true },
  { text: '应付余额', val: 'payableBalance', format },
  { text: '应收供应商数', val: 'receivableSupplierNumber' },
  { text: '应收余额', val: 'receivableBalance', format },
]

const RIGHT: CellStyle = { alignment: { horizontal: 'right' } }

/** The table of the chosen fields, with the sums of all who were found below it. */
export function layOutDebts(
  { rows, summary }: { rows: SupplierSummaryRow[]; summary: SupplierSituation },
  { shown, places }: { shown: readonly string[]; places: number },
): Section[] {
  // The columns keep the order of TABLE_COLUMNS, whatever the order of the choice. Cell positions
  // below count within this filtered list: with only the name and the balance chosen, the balance
  // is column 1, not 9.
  const columns = TABLE_COLUMNS.filter(({ val }) => shown.includes(val))
  // A null or missing sum is passed through and not made into a zero.
  const figure = (value: CellValue, isAmount: boolean) =>
    isAmount && value != null ? toFixed(value, places) : value
  // The totals in the table add up the exported rows, while the sums below come from the back end
  // and cover all who were found, so the two can differ when only a part is exported.
  return [
    {
      type: 'table',
      columns: columns.map(({ val, text, format }) => ({
        key: val,
        value: text,
        ...(format && { places, totalTextAlign: 'right' }),
      })),
      datas: rows,
      totalKeys: columns.filter(({ format }) => format).map(({ val }) => val),
      customCells: columns.flatMap(({ format, textColor: color }, column) =>
        format
          ? rows.map((_, row) => ({
              position: [row, column] satisfies [number, number],
              cellStyle: { ...RIGHT, font: { color } },
            }))
          : [],
      ),
    },
    {
      type: 'row',
      rows: SITUATION_LIST.filter(({ val }) => shown.includes(val)).map(({ text, val, format }) => [
        { title: text, value: figure(summary[val], !!format), valStyle: RIGHT },
      ]),
    },
  ]
}

/** The parts in which a long list is exported. */
export const exportPages = (records: number, pageSize: number) =>
  Array.from({ length: Math.ceil(records / pageSize) }, (_, index) => ({
    value: index + 1,
    text: `第${index * pageSize + 1}-${Math.min(records, (index + 1) * pageSize)}条`,
  }))
