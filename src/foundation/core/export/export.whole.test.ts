/*
 * Takes small tables through the export code and checks what comes out. For spreadsheets, a layout
 * function turns sections or report rows into a `Sheet`, which is written to a real workbook and
 * read back, so the assertions see the file's own cells and XML. Totals, PDF column widths and
 * picture addresses are checked directly on the functions that compute them.
 */
import { describe, expect, test } from 'vitest'
import { readSpreadsheet } from '../../../../tools/readFiles'
import { ServerConfig } from '../serverConfig'
import { getColumnWidths } from './pdfLayout'
import { getCompressPictureUrl, getScaleValue, getThumbnailUrl, securedUrl } from './pictureScale'
import { layOutReport } from './reportSheet'
import { layOutSections } from './sectionSheet'
import { type Sheet, toSheet } from './sheet'
import { totalLines } from './totals'
import type { CellValue, CustomTotalRow, Picture, TableColumn, TableSection } from './types'
import { writeExcel } from './writeExcel'

const columnsOf = (...keys: string[]): TableColumn[] => keys.map((key) => ({ key, value: key }))

/**
 * The rows have no `name`, and their `kind` alternates 1, 2, 1, which the filtered totals rely on.
 * `more` is spread last, so it can replace the columns.
 */
const tableOf = (values: CellValue[], more: Partial<TableSection> = {}): TableSection => ({
  type: 'table',
  columns: columnsOf('name', 'amount'),
  datas: values.map((amount, index) => ({ amount, kind: (index % 2) + 1 })),
  ...more,
})

describe('totals', () => {
  // The generations differ in two ways: the first counts a text with a currency sign as nothing
  // and drops trailing zeros, while the second reads "¥12.00" as 12 and keeps the two decimals,
  // giving "13.00".
  test.each([
    [['0.1', 0.2, null, ''], '0.3', '0.3'],
    [['2箱', '3.50箱'], '5.5', '5.50'],
    [['¥12.00', '1'], '1', '13.00'],
    [['5.00', '-¥7.50', '-1'], '4', '-3.50'],
    [[], '0', '0'],
  ])('of %j are %s in the first generation and %s in the second', (values, first, second) => {
    // A total key without a column must add no cell to the line.
    const table = tableOf(values, { totalKeys: ['amount', 'noColumn'] })
    expect(totalLines(table, 'first')[0]?.values).toEqual(['合计', first])
    expect(totalLines(table, 'second')[0]?.values).toEqual(['合计', second])
  })

  // The amounts 1.005, 5 and 2 have the kinds 1, 2 and 1. With "sub" the later kind is taken from
  // the first: 3.005 - 5 = -1.995, which the first generation rounds to the number -2.
  test.each<[Partial<CustomTotalRow>, number, string]>([
    [{}, 8.01, '8.005'],
    [{ totalTypeKey: 'kind', totalTypeValue: '2' }, 5, '5'],
    [
      { totalTypeKey: 'kind', totalTypeValues: [1, 2], totalTypeValuesMethod: 'add' },
      8.01,
      '8.005',
    ],
    [{ totalTypeKey: 'kind', totalTypeValues: [1, 2], totalTypeValuesMethod: 'sub' }, -2, '-1.995'],
  ])('of a further line with %j', (filter, first, second) => {
    const line = { title: '小计', totalKeys: ['amount'], ...filter }
    const table = tableOf(['1.005', 5, 2], { customTotalRows: [line] })
    expect(totalLines(table, 'first')[0]?.values).toEqual(['小计', first])
    expect(totalLines(table, 'second')[0]?.values).toEqual(['小计', second])
  })

  // The sum 1.2 becomes "1", whereas rounding row by row would give 0. With the amount as the sole
  // column, the line has no cell left for its title.
  test('are rounded once, not row by row', () => {
    const columns = [{ key: 'amount', value: '金额', places: 0 }]
    const table = tableOf([0.4, 0.4, 0.4], { columns, totalKeys: ['amount'] })
    expect(totalLines(table, 'second')[0]?.values).toEqual(['1'])
  })
})

describe('the spreadsheet', () => {
  const picture: Picture = { content: new Blob(['jpeg']), dataUrl: '', width: 400, height: 200 }
  const pictures = new Map([['a.jpg', picture]])
  const open = async (sheet: Sheet) =>
    readSpreadsheet(new Uint8Array(await (await writeExcel(sheet)).arrayBuffer()))

  test('keeps texts as texts, spreads tables, merges groups and puts pictures in their cells', async () => {
    // These begin with characters that a spreadsheet may take for a formula. The last also needs
    // escaping in XML and holds a control character, which must be gone when the file is read
    // back.
    const names = ['=1+1', '+86', '-2', '@张<三>\u0007']
    const goods: TableSection = {
      type: 'table',
      columns: columnsOf('excelRowIndex', 'sn', 'imgUrl', 'name', 'amount'),
      datas: names.map((name, index) => ({
        name,
        sn: index < 3 ? 'XS1' : 'XS2',
        imgUrl: index === 1 ? 'a.jpg' : 'lost.jpg',
        amount: -index,
      })),
      totalKeys: ['amount'],
      rowSpanKeys: ['sn'],
    }
    // Two columns spread over the five of the wider table: `name` gets A to B, and `amount`, as
    // the large one, gets C to E.
    const narrow = tableOf([0], { title: '其他', largeColKeys: ['amount'] })
    const info = { type: 'row' as const, rows: [[{ title: '客户', value: '张丽' }]] }
    const sheet = layOutSections([info, goods, narrow], pictures, 'first')
    const { rows, sheetXml, pictureCells } = await open(sheet)

    // The sheet is fitted to one page in width and to any number in height.
    expect(sheetXml).toMatch(/fitToPage="1".*<sheetData.*fitToWidth="1" fitToHeight="0".*<drawing/s)
    expect(rows[0]?.[0]).toBe('客户：张丽')
    expect(rows.slice(3, 8)).toEqual([
      [1, 'XS1', null, '=1+1', 0],
      [2, null, null, '+86', -1],
      [3, null, null, '-2', -2],
      [4, 'XS2', null, '@张<三>', -3],
      ['合计', null, null, null, '-6'],
    ])
    // A formula would be stored in an `<f>` element.
    expect(sheetXml).not.toContain('<f>')
    for (const merged of ['A1:E1', 'B4:B6', 'A11:B11', 'C11:E11'])
      expect(sheetXml).toContain(merged)
    // Counted from zero, this is the second goods row. "lost.jpg" is not among the pictures, so
    // its cells stay empty.
    expect(pictureCells).toEqual([{ row: 4, column: 2 }])
    expect(sheet.images[0]).toMatchObject({ width: 56.8, height: expect.closeTo(28.4) })
  })

  test('has rows that show the whole of their longest text, or are as high as asked', async () => {
    const name = '手工竹编防水防潮加厚收纳筐'
    const { sheetXml } = await open(
      toSheet(
        [
          [{ value: 'SP1' }, { value: '12箱' }],
          [{ value: name }, { value: name.repeat(2) }],
          [{ value: name.repeat(2), colSpan: 2 }],
          [{ value: '放门卫\n\n谢谢' }],
          [{ value: name, style: { font: { size: 20 } } }],
          [{ value: name.repeat(9), style: { height: 16 } }],
          [{ value: name, picture }, { value: '' }],
          [{ value: name.repeat(99) }],
        ],
        [30, 30],
      ),
    )
    const heights = [...sheetXml.matchAll(/<row [^>]* ht="([\d.]+)"/g)].map(([, ht]) => Number(ht))
    // One line of text takes 22.5 points and a further one 14 more, so three lines, one of them
    // blank, take 50.5. A height that was asked for wins over the text, and 409 is the most that
    // Excel allows.
    expect(heights).toEqual([22.5, 36.5, 22.5, 50.5, 64.5, 16, 66.8, 409])
  })

  test('of a report begins at its point', async () => {
    // The point counts from one, so the header starts in B2; the picture's position below counts
    // from zero, so its 2 and 2 mean C3.
    const options = { fileName: '报表.xlsx', point: { rowIndex: 2, colIndex: 2 } }
    const columns = [
      { text: '商品', val: 'name' },
      { text: '图片', val: 'photo', type: 'image' as const },
    ]
    const { rows, pictureCells } = await open(
      layOutReport(options, columns, [{ name: '蜡烛', photo: 'a.jpg' }], pictures),
    )
    expect(rows.slice(-2)).toEqual([
      [null, '商品', '图片'],
      [null, '蜡烛', null],
    ])
    expect(pictureCells).toEqual([{ row: 2, column: 2 }])
  })
})

test('columns of a PDF share what the fixed ones leave, and are dropped below 6 mm', () => {
  const flexible = { key: '', value: '' }
  const fixed = { ...flexible, pdfStyle: { width: 50, fixedWidth: true } }
  expect(getColumnWidths(180, [fixed, flexible, flexible])).toEqual([50, 65, 65])
  // An equal share of 180 among 40 columns would be 4.5 mm, so ten are dropped to reach 6.
  expect(getColumnWidths(180, Array(40).fill(flexible))).toEqual(Array(30).fill(6))
  expect(getColumnWidths(180, [fixed])).toEqual([180])
  // Five fixed columns need 250 mm. Two are dropped, and the remaining 150 mm are stretched to
  // 180, which makes 60 for each.
  expect(getColumnWidths(180, Array(5).fill(fixed))).toEqual([60, 60, 60])
})

test('pictures are asked for at their scale, and over plain HTTP from our own servers only', () => {
  const own = `${ServerConfig.imgServer}/store/a.jpg`
  const resized = `${own}?x-oss-process=image/resize,h_80`
  expect(getCompressPictureUrl(resized, '50')).toBe(`${own}?x-oss-process=image/resize,p_50`)
  // An unknown scale asks for the original, so the resize query goes away.
  expect(getCompressPictureUrl(resized, getScaleValue('unknown'))).toBe(own)
  expect(getCompressPictureUrl('https://example.com/a.jpg', getScaleValue(5))).toBe(
    'https://example.com/a.jpg',
  )
  expect(getThumbnailUrl(`${own}@!goodalbum`)).toBe(`${own}@!albummiddle`)
  // An address with a resize query instead of a style ending has no ready thumbnail.
  expect(getThumbnailUrl(resized)).toBeUndefined()
  expect(securedUrl(own)).toMatch(/^http:/)
  expect(securedUrl('http://example.com/a.jpg')).toBe('https://example.com/a.jpg')
})
