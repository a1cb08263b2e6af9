/*
 * Builds the sections of an order's sheet from the order and the fields chosen for it. The fields
 * are split into table columns and info keys, and a template for sales or for returns arranges
 * them into blocks. Each block is then filled here: a table with the order's lines, a row with the
 * values of its infos. The title always comes first. Nothing is written to a workbook here; the
 * caller gets the sections.
 */
import { ExportExcelTitleCellStyle } from '@/foundation/core/export/sheet'
import type { InfoItem, Section, TableColumn, TableRow } from '@/foundation/core/export/types'
import { getDecimalPlaces } from '@/foundation/core/numbers/exact'
import { placesOfAmount, placesOfPrice } from '@/foundation/core/numbers/money'
import {
  type ExportField,
  getExportExcelData,
  RejectExportTemplateCfg,
  SaleExportTemplateCfg,
} from './exportTemplate'

/** What an order says in its workbook. An info without a value takes no cell. */
export interface ExportedOrder {
  title: string
  isReturn: boolean
  info: Record<string, InfoItem>
  lines: TableRow[]
}

/** The order's sheet from top to bottom, with the fields that the user wants to show. */
export function getSaleExportExcelData(
  order: ExportedOrder,
  shown: readonly ExportField[],
): Section[] {
  const { lines, info } = order
  const columns = shown.filter(({ isInfo }) => !isInfo)
  // 'tableAmount' stands for the table's total and has no entry in `info`, so it passes without
  // one. Any other info key is dropped when the order lacks it.
  const infoKeys = shown.flatMap(({ isInfo, val }) =>
    isInfo && (val === 'tableAmount' || info[val]) ? val : [],
  )
  // The longest fraction sets the places for the whole column: 0.575 and 2 give 3. The leading 0
  // serves an order without lines, where Math.max would otherwise return -Infinity.
  const quantityPlaces = Math.max(0, ...lines.map((line) => getDecimalPlaces(line.unitQuantity)))
  const placesOf: Record<string, TableColumn['places']> = {
    price: placesOfPrice,
    truePrice: placesOfPrice,
    amount: placesOfAmount,
    trueAmount: placesOfAmount,
    unitQuantity: quantityPlaces,
  }
  // A column that `placesOf` does not name gets `places` undefined.
  const table = {
    columns: columns.map(({ val, text }): TableColumn => ({
      key: val,
      value: text,
      places: placesOf[val],
    })),
    datas: lines,
    largeColKeys: ['goodName'],
  }
  const template = order.isReturn ? RejectExportTemplateCfg : SaleExportTemplateCfg
  const blocks = getExportExcelData(
    template,
    columns.map(({ val }) => val),
    infoKeys,
  )
  return [
    { type: 'row', rows: [[{ value: order.title, valStyle: ExportExcelTitleCellStyle }]] },
    ...blocks.map((block): Section => {
      if (block.type === 'table') {
        // A total row stays only if some line has its type, so a return without exchanged goods
        // shows no total for them.
        const hasRowsOf = (type: unknown) => lines.some((line) => line.type === type)
        const customTotalRows = block.customTotalRows?.filter((line) =>
          hasRowsOf(line.totalTypeValue),
        )
        // `table` is spread after `block`, so the columns and lines set here win over any that the
        // template's block brings along.
        return { ...block, ...table, customTotalRows, notTopEmptyRow: true }
      }
      return {
        type: 'row',
        rows: block.rows.map((cells) => cells.flatMap((id) => info[id] ?? [])),
      }
    }),
  ]
}
