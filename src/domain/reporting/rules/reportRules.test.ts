/*
 * Runs the report rules without a screen or a back end: column order, sorting, cell text, periods,
 * day headings and widths. The cases about columns and cells share `COLUMNS`, whose three kinds
 * (text, quantity and amount) take different ways through the cell rules.
 */
import { expect, it, test } from 'vitest'
import type { Column, SortKey } from '../report'
import { cellText, sheetRow } from './cells'
import { dayHeadings } from './days'
import { arrangeColumns, shownColumns } from './layout'
import { nextOrder, orderQuery } from './order'
import { columnWidth, isCut } from './widths'
import { beijingDays, beijingMinutes, utcDays } from './times'

interface Row {
  name?: string
  number?: number
  cost?: number | null
}

const COLUMNS: Column<Row>[] = [
  { key: 'name', text: '商品' },
  { key: 'number', text: '数量', kind: 'quantity' },
  { key: 'cost', text: '成本', kind: 'amount' },
]

// "name" comes first in each case, even where the stored order leaves it out or switches it off,
// because the first column stands fast. "gone" matches no column and is dropped.
test.each([
  ['as offered', [], 'name,number,cost'],
  [
    'in the stored order',
    [
      ['cost', true],
      ['number', true],
    ],
    'name,cost,number',
  ],
  [
    'without what is not named',
    [
      ['cost', true],
      ['gone', true],
    ],
    'name,cost',
  ],
  [
    'without what is switched off',
    [
      ['number', false],
      ['name', false],
      ['cost', true],
    ],
    'name,cost',
  ],
] as const)('columns stand %s', (_, stored, keys) => {
  const arranged = arrangeColumns(
    COLUMNS,
    stored.map(([value, checked]) => ({ value, checked })),
  )
  expect(
    shownColumns(arranged)
      .map(({ key }) => key)
      .join(),
  ).toBe(keys)
})

// Each tap is a step from the order that the taps before it left, so a third tap on the same
// column ends its sorting. With several columns, a second tap on "a" turns its direction but keeps
// its place before "b".
test.each([
  ['one column, descending first', false, 'a,a,a', ['a desc', 'a asc', '']],
  ['another column', false, 'a,b', ['a desc', 'b desc']],
  [
    'several, ascending first',
    true,
    'a,b,a,a',
    ['a asc', 'a asc, b asc', 'a desc, b asc', 'b asc'],
  ],
])('sorts by %s', (_, several, taps, expected) => {
  let order: SortKey[] = []
  const sent = taps.split(',').map((column) => {
    order = nextOrder(order, column, several)
    // `sidx` leaves out the last column's direction and `sord` holds it: "a asc, b" and "asc" join
    // to "a asc, b asc". With no order both are empty, hence the trim.
    const { sidx, sord } = orderQuery(order)
    return `${sidx} ${sord}`.trim()
  })
  expect(sent).toEqual(expected)
})

it('cuts a summed quantity, and tells a missing figure from 0', () => {
  const texts = (row: Row) => COLUMNS.map((column) => cellText(column, row))
  expect(texts({ name: '纸', number: 2.999, cost: 0 })).toEqual(['纸', '2.99', '¥0.00'])
  // A member that is null and one that is absent both give empty text, while the cost of 0 above
  // is written out.
  expect(texts({ cost: null })).toEqual(['', '', ''])
  expect(sheetRow(COLUMNS, { name: '纸', number: 2.999, cost: 4981.624998 })).toEqual({
    name: '纸',
    number: 2.99,
    cost: 4981.62,
  })
})

it('asks for the last day or minute whole', () => {
  const begin = Date.parse('2025-03-01T10:30:20+08:00')
  const end = Date.parse('2025-03-01T11:00:59.999+08:00')
  // The begin drops its 20 seconds. The end goes one minute on and then back to that minute's
  // start, so 11:00:59.999 becomes 11:01:00 and the minute 11:00 is covered whole.
  expect(beijingMinutes({ begin, end })).toEqual({
    beginTime: '2025-03-01 10:30:00',
    endTime: '2025-03-01 11:01:00',
  })
  const { beginTime, endTime } = utcDays({ begin, end })
  expect(Date.parse(endTime ?? '') - Date.parse(beginTime ?? '')).toBe(86_400_000)
  expect(beijingDays({})).toEqual({})
})

it('heads each day with its weekday and its exact sum', () => {
  // In floating point 0.1 + 0.2 gives 0.30000000000000004, so a plain sum would fail the
  // comparison with 0.3.
  const rows = [
    { time: '2025-03-03 23:59', amount: 0.1 },
    { time: '2025-03-03 00:00', amount: 0.2 },
    { time: '2025-03-02 23:59', amount: -5 },
  ]
  const headings = dayHeadings(
    rows,
    ({ time }) => time,
    ({ amount }) => amount,
  )
  // The second row has no heading because it shares its day with the row above it.
  expect(rows.map((row) => headings.get(row))).toEqual([
    { label: '2025-03-03 周一', total: 0.3 },
    undefined,
    { label: '2025-03-02 周日', total: -5 },
  ])
})

it('shortens names where they do not fit, and never a figure', () => {
  const cost = COLUMNS[2] as Column<Row>
  expect(columnWidth(cost, 108, [{ cost: 12 }, { cost: null }])).toBe(108)
  expect(columnWidth(cost, 108, [{ cost: 12 }, { cost: -123456789.12 }])).toBeGreaterThan(140)
  // The column leaves 120 - 16 = 104 pixels for text. Six wide letters take 6 * 14 = 84 and fit;
  // the eleven of the next name take 154 and do not.
  expect(isCut('好邻居便利店', 120)).toBe(false)
  expect(isCut('杭州市滨江区春晓便利店', 120)).toBe(true)
})
