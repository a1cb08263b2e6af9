/*
 * Checks which columns a sale's export offers a company, and which rows the sheet shows for the
 * chosen fields. The second part runs the real path: `linesOf` picks fields from the offered
 * columns and the order's infos, has the sections built and laid out, and hands back the plain
 * cell values. ServerConfig is shared state, so the test that changes it also restores it.
 */
import { expect, onTestFinished, test } from 'vitest'
import { layOutSections } from '@/foundation/core/export/sectionSheet'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { getShowSaleTableColumns, ORDER_INFO } from './exportTemplate'
import { getSaleExportExcelData } from './orderSheet'

const ALL = { batches: true, storeDocuments: false, serialNos: true, isDraft: false }

test.each([
  [ALL, ['batchSn', 'produceDate', 'expireDate', 'serialNoOperate']],
  [
    { ...ALL, isDraft: true },
    ['batchSn', 'produceDate', 'expireDate', 'batchSnNumber', 'serialNoOperate'],
  ],
  [{ ...ALL, storeDocuments: true }, ['serialNoOperate']],
  [{ ...ALL, batches: false, serialNos: false, isDraft: true }, []],
])('%j shows the columns %j beside those of every company', (company, columns) => {
  // The baseline has batches and serial numbers switched off, and what a company shows beyond it
  // is compared. `includes` compares by identity, so this holds only while each call returns the
  // same column objects.
  const plain = getShowSaleTableColumns({ ...ALL, batches: false, serialNos: false })
  const shown = getShowSaleTableColumns(company).filter((column) => !plain.includes(column))
  expect(shown.map(({ val }) => val)).toEqual(columns)
})

/**
 * Type 2 lines count as returned and type 1 as exchanged when the order is a return. In a sale all
 * of them go into one total.
 */
const lineOf = (type: number, unitQuantity: number, trueAmount: number) => ({
  truePrice: 1.8,
  type,
  unitQuantity,
  trueAmount,
  goodName: '面粉',
})

function linesOf(isReturn: boolean, shownFields: string[]) {
  // The filter below keeps the order of this list, so the order of `shownFields` has no effect on
  // the sheet.
  const fields = [...getShowSaleTableColumns(ALL), ...ORDER_INFO]
  const sections = getSaleExportExcelData(
    {
      title: '商行销售单',
      isReturn,
      info: {
        ordersSn: { title: '单号', value: 'XS1' },
        wipeZero: { title: '抹零', value: '1.00' },
      },
      lines: [lineOf(2, 0.575, 2.19), lineOf(2, 2, 90), lineOf(1, 1, 5)],
    },
    fields.filter(({ val }) => shownFields.includes(val)),
  )
  // Empty places in a row are dropped, so the expected rows list only filled cells. The first row
  // is the title, the same each time, and is cut off.
  return layOutSections(sections, new Map(), 'first')
    .data.map((row) => row.flatMap((cell) => (cell ? Reflect.get(cell, 'value') : [])))
    .slice(1)
}

const COLUMNS = ['goodName', 'unitQuantity', 'trueAmount']

test('a workbook shows only the chosen fields that have a value, with exact totals', () => {
  // The quantity 0.575 needs three places, so the whole column gets three and 2 reads '2.000'.
  const body = [
    ['商品名称', '数量', '金额'],
    ['面粉', '0.575', '2.19'],
    ['面粉', '2.000', '90.00'],
    ['面粉', '1.000', '5.00'],
  ]
  // The order has no info for 'orderRemark', so choosing it must add no row.
  const info = ['ordersSn', 'orderRemark', 'wipeZero']
  expect(linesOf(false, [...COLUMNS, ...info])).toEqual([['单号：XS1'], ...body, ['抹零：1.00']])
  expect(linesOf(false, [...COLUMNS, 'tableAmount'])).toEqual([...body, ['合计', '3.575', '97.19']])
  // The return splits the totals by line type: 0.575 + 2 = 2.575 and 2.19 + 90 = 92.19 for type 2,
  // and the single type 1 line by itself.
  expect(linesOf(true, [...COLUMNS, 'tableAmount'])).toEqual([
    ...body,
    ['退货合计', '2.575', '92.19'],
    ['换货合计', '1.000', '5.00'],
  ])
  // With neither quantity nor amount shown there is nothing to add up. What remains is the heading
  // and three lines.
  expect(linesOf(false, ['goodName', 'tableAmount'])).toHaveLength(4)
})

test('a sale from before prices lost their places keeps its cents', () => {
  const { pricePrecision } = ServerConfig
  // Registered before the setting changes, so the old precision comes back even when an
  // expectation fails.
  onTestFinished(() => void Object.assign(ServerConfig, { pricePrecision }))
  ServerConfig.pricePrecision = 0
  expect(linesOf(false, ['truePrice', 'trueAmount', 'tableAmount'])).toEqual([
    ['折后价', '金额'],
    ['1.8', '2.19'],
    ['1.8', '90'],
    ['1.8', '5'],
    ['合计', '97.19'],
  ])
})
