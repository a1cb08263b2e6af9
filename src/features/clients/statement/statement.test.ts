/*
 * Checks how a statement comes about, from the saved template fields through the composed tables
 * to the addresses of the server's PDFs. Small helpers build saved fields and order lines, and
 * turn composed tables into short strings that can be compared at a glance. The real catalogue is
 * used, so changing its order of columns or its default flags changes the expected rows.
 */
import { describe, expect, test } from 'vitest'
import type { CustomField } from '@/foundation/core/commonDataInterface/customFields'
import { bodyCells } from '@/foundation/core/export/tableCells'
import { totalLines } from '@/foundation/core/export/totals'
import { periodOfDays } from '@/foundation/widgets'
import { ledgerQuery } from '@/domain/ledger/api'
import { ORDER_SORTS, receiptStatusQuery } from '../ledger/api'
import { CLIENT } from '../partyKind'
import { BY_DETAIL, BY_ORDER, TITLE_FIELD, UNIT_FIELD, UNIT_FORMAT } from './catalogue'
import { composeStatement, type Composition } from './composeStatement'
import { getPDFUrl } from './serverPdfs'
import { buildGroups, columnOf, fieldsToPrint, moveField } from './templateFields'
import type { DocType, Statement, StatementLine, StatementToPrint } from './types'

/**
 * The field counts as saved for the template by detail and is renamed to '改名' unless the values
 * say otherwise.
 */
const savedField = (fieldKey: string, values: Partial<CustomField>): CustomField => ({
  type: BY_DETAIL.val,
  fieldKey,
  displayName: '改名',
  ...values,
})

const printed = (saved: CustomField[], docType: DocType = 'pdf') =>
  fieldsToPrint(buildGroups(BY_DETAIL, saved), docType)

describe('the fields of a template', () => {
  test('follow what was saved for that template alone', () => {
    // Five cases in one: a null name with an order that puts it first, a field switched off by the
    // user, one disabled altogether, one switched on, and a title saved for the other template.
    const saved = [
      savedField('saleDetail.goodName', { displayName: null, showOrder: -1 }),
      savedField('saleDetail.unit', { selectedFlag: 0 }),
      savedField('saleDetail.truePrice', { enableFlag: 0 }),
      savedField('saleDetail.totalAmount', { selectedFlag: 1 }),
      savedField(TITLE_FIELD, { type: BY_ORDER.val }),
    ]
    const names = (docType: DocType) =>
      printed(saved, docType)
        .filter(({ titleType }) => titleType === 'saleDetail')
        .map(({ displayName }) => displayName)
    // The blank first name is goodName, moved ahead by its order of -1. The last is totalAmount,
    // which Excel lacks because it is marked for PDF only.
    expect(names('pdf')).toEqual(['', '日期', '单号', '数量', '金额', '改名'])
    expect(names('excel')).toEqual(['', '日期', '单号', '数量', '金额'])
    // The name saved for the template by order must not show here; the title keeps its default
    // with the template's text added.
    expect(printed(saved).find(({ fieldKey }) => fieldKey === TITLE_FIELD)?.displayName).toBe(
      '客户对账单(按明细)',
    )
  })

  // Some leading places cannot be taken: a field dragged to 0 lands at 4 in totalInfo and at 1 in
  // orderDetail, while a move to 5 lands just there.
  test.each([
    ['totalInfo', 6, 0, 4],
    ['orderDetail', 6, 0, 1],
    ['orderDetail', 2, 5, 5],
  ])('in %s, dragged from %i to %i, land at %i', (titleType, from, to, landing) => {
    const group = buildGroups(BY_ORDER, []).find((found) => found.titleType === titleType)
    if (!group) throw new Error('no such group')
    const moved = moveField(group, from, to)
    expect(moved.map(columnOf)[landing]).toBe(group.fields.map(columnOf)[from])
    // After a move the orders must run from 0 without gaps, whatever they were before.
    expect(moved.map(({ showOrder }) => showOrder)).toEqual([...moved.keys()])
  })
})

describe('the statement by detail', () => {
  // A box holds ten bottles and costs 25.5, so two boxes make 20 bottles and 51. A negative count
  // stands for a return and turns quantity and amount negative. Months count from 0, so 2 is
  // March.
  const line = (businessSn: string, boxes: number): StatementLine => ({
    businessSn,
    businessTime: new Date(2025, 2, 1).getTime(),
    goodName: '水',
    unit: '箱',
    mainUnit: '瓶',
    rate: 10,
    unitQuantity: boxes,
    quantity: boxes * 10,
    truePrice: 25.5,
    trueAmount: boxes * 25.5,
  })
  // The totals fit the lines: 76.5 sold less 25.5 returned leaves 51. The empty lists yield no
  // tables, so only sales and returns are expected below.
  const statement: Statement = {
    client: { clientName: '张丽', contacts: '', clientCellphone: '', address: '' },
    totals: {
      initialDebt: 0,
      totalNeedAmount: 51,
      totalRealAmount: 0,
      endDebt: 51,
      saleAmount: 76.5,
      rejectAmount: -25.5,
      otherAmount: 0,
      discountAmount: 0,
    },
    orderDetail: [],
    collectionDetail: [],
    otherDetail: [],
    saleDetail: [line('XS1', 1), line('XS1', 2)],
    rejectDetail: [line('XT1', -1)],
  }

  /** The shown rows of each table with a title; "^" stands under a merged cell. */
  function tablesWith(
    saved: CustomField[],
    format: Partial<Composition>,
    printedStatement: StatementToPrint = statement,
  ) {
    // `format` is spread last, so that a test can override any of these defaults.
    const sections = composeStatement(printedStatement, {
      curTemp: BY_DETAIL.val,
      fields: printed(saved),
      companyName: '国华',
      period: '',
      now: 0,
      places: { price: 2, amount: 2 },
      mergeExport: false,
      ...format,
    })
    // Drops the heading, which is no table, and the table of totals, which has no title.
    const tables = sections.flatMap((section) =>
      section.type === 'table' && section.title ? section : [],
    )
    return tables.map((table) => [
      table.title,
      ...bodyCells(table, new Map()).map((cells) =>
        cells.map(({ value, rowSpan }) => (rowSpan ? value : '^')).join(' '),
      ),
      totalLines(table, 'second')[0]?.values.filter(Boolean).join(' '),
    ])
  }

  test('gives returns the columns of sales, and counts an order’s total once', () => {
    const saved = [savedField('saleDetail.totalAmount', { selectedFlag: 1 })]
    // The order's total of 76.50 stands on its first line and is merged over both, so the closing
    // line shows 76.50 and not 153.00. The goods cells are not merged, though both lines name the
    // same product.
    expect(tablesWith(saved, { mergeExport: true })).toEqual([
      [
        '销售明细',
        '2025-03-01 XS1 水 箱 1 25.50 25.50 76.50',
        '^ ^ 水 箱 2 25.50 51.00 ^',
        '合计 3 76.50 76.50',
      ],
      ['退货明细', '2025-03-01 XT1 水 箱 -1 25.50 -25.50 -25.50', '合计 -1 -25.50 -25.50'],
    ])
  })

  test('counts in main units, and drops the places of amounts but not of prices', () => {
    const saved = [savedField(UNIT_FIELD, { selectedFlag: UNIT_FORMAT.main })]
    // 25.5 a box divided by 10 gives 2.55 a bottle. Without decimals 25.5 is written as 26, and
    // the sum of 76.5 as 77.
    expect(tablesWith(saved, { places: { price: 2, amount: 0 } })[0]).toEqual([
      '销售明细',
      '2025-03-01 XS1 水 瓶 10 2.55 26',
      '2025-03-01 XS1 水 瓶 20 2.55 51',
      '合计 30 77',
    ])
  })

  // A missing price must stay blank, as 0 would read as a gift. 25.53 divided by 10 is 2.553,
  // written with three places although prices are set to two.
  test.each([
    ['leaves a price empty that did not arrive', undefined, ''],
    ['writes a price as exactly as its amount is worked out from it', 25.53, '2.553'],
  ])('%s', (_, truePrice, price) => {
    const saved = [savedField(UNIT_FIELD, { selectedFlag: UNIT_FORMAT.main })]
    // Only the price is replaced, so the amount stays 25.50 in both cases.
    const saleDetail = [{ ...line('XS1', 1), truePrice }]
    const [sales] = tablesWith(saved, {}, { ...statement, saleDetail })
    expect(sales?.[1]).toBe(`2025-03-01 XS1 水 瓶 10 ${price} 25.50`)
  })
})

test('the addresses of the server’s PDFs', () => {
  // The period is given by its first and last day, yet the address below ends at midnight of 1
  // April, so that 31 March is included whole.
  const period = periodOfDays(new Date(2025, 2, 1).getTime(), new Date(2025, 2, 31).getTime())
  const condition = { period, businessSn: 'XS', account: { id: 2, name: '' } }
  const view = {
    clientName: 'A&B',
    recordQuery: ledgerQuery(CLIENT, 3, condition),
    orderQuery: receiptStatusQuery(3, { ...condition, sort: ORDER_SORTS.oldestFirst }),
  }
  expect(getPDFUrl('detail', view).split('finance/')[1]).toBe(
    'clientWholesaleOrdersListPdf.ac?isNewTemplate=false&createTimeBegin=2025-03-01+00%3A00%3A00' +
      '&createTimeEnd=2025-04-01+00%3A00%3A00&oppositeSideId=3&oppositeSideName=A%26B&businessItem=&accountId=2&handlerId=',
  )
  // '&' becomes '%26' in the query of this kind, and its '%' becomes '%25' when the address is
  // built.
  expect(getPDFUrl('order', view)).toContain('oppositeSideName=A%2526B&')
  expect(getPDFUrl('orderDetail', view)).toMatch(
    /DetailListPdf\.ac\?sord=asc&clientId=3&.*ordersSn=XS$/,
  )
})
