/*
 * Checks how a quotation becomes a workbook: the currency's name, the need for a warehouse, the
 * choice of columns and the finished layout. The layout tests share `exported`, which puts one
 * line and the given goods columns into a full set of data. They look for values and overlaps
 * instead of comparing whole sheets.
 */
import { expect, it, test } from 'vitest'
import type { Picture } from '@/foundation/core/export/types'
import type { TemplateField } from '../types'
import {
  currencyTitle,
  type ExportedQuotation,
  getIsSelectStore,
  getSheetSettingOptions,
  layOutQuotation,
} from './quotationSheet'

const field = (val: string, more: Partial<TemplateField> = {}): TemplateField => ({
  val,
  text: val,
  checked: true,
  ...more,
})

// Without a list of currencies a code falls back to the default name, while a list that lacks the
// code shows the code itself. The number 2 matches "2" because both are compared as text.
test.each([
  ['', [], ''],
  ['$', [], '人民币(￥)'],
  ['$', [{ value: '$', title: '美元' }], '美元'],
  ['€', [{ value: '$', title: '美元' }], '€'],
  ['2', [{ value: 2, title: '美元' }], '美元'],
])('the currency "%s" among %j is shown as "%s"', (code, options, title) => {
  expect(currencyTitle(code, options)).toBe(title)
})

// `currentNumber` needs a warehouse by being checked; `availableNumber` needs store documents as
// well.
test.each([
  [[field('currentNumber')], false, true],
  [[field('currentNumber', { checked: false })], true, false],
  [[field('availableNumber')], false, false],
  [[field('availableNumber')], true, true],
])('the columns %j with store documents %s need a warehouse: %s', (fields, hasDocuments, needs) => {
  expect(getIsSelectStore(fields, hasDocuments)).toBe(needs)
})

/**
 * 0.575 × 3.8 is 2.185, which the quotation's total below states as 2.19. The empty `imgUrl` makes
 * the picture come from `spuImgUrl`.
 */
const line = {
  id: 1,
  goodsSn: 'SP1',
  goodsId: 1,
  spuId: 1,
  name: '水',
  spuPropertyValue: '',
  quantity: 0.575,
  price: 3.8,
  unitId: 0,
  unit: '斤',
  imgUrl: '',
  spuImgUrl: 'a.jpg',
}

const exported = (goods: TemplateField[]): ExportedQuotation => ({
  quotation: {
    id: 1,
    priceOrderSn: 'BJ1',
    clientName: '张丽',
    remark: '急',
    currencySymbol: '1',
    quantityTotal: 0.575,
    priceTotal: 2.19,
    createTime: '2026-01-02 03:04:05',
    responsePriceOrderDts: [line],
  },
  template: {
    fieldConfig: {
      client: [field('clientName')],
      other: ['currencySymbol', 'summary', 'remark'].map((val) => field(val)),
      goods,
    },
  },
  goodsAttributeList: [{ name: '材质', columnName: 'attribute1' }],
  woutOrWinStore: false,
  comName: '商行',
  currencies: [{ value: 1, title: '人民币' }],
  pricePrecision: 2,
})

it('takes columns by their index, and only attributes that are in use', () => {
  const attribute = { goodsAttribute: true }
  // Three of the five drop out: `attribute9` is not in the company's list, `availableNumber` needs
  // store documents, and `unit` is unchecked. The two left are few enough to double, hence a width
  // of 4.
  const goods = [
    field('name', { index: 2 }),
    field('attribute1', { ...attribute, index: 1 }),
    field('attribute9', attribute),
    field('availableNumber'),
    field('unit', { checked: false }),
  ]
  expect(getSheetSettingOptions(exported(goods))).toMatchObject({
    goods: [{ text: '材质' }, { val: 'name' }],
    maxCellNumber: 4,
  })
})

/**
 * `quantity` comes first because the totals appear only with that column, so even a sheet of one
 * column has them.
 */
const COLUMNS = ['quantity', 'name', 'price', 'totalPrice', 'unit', 'goodsSn', 'imgUrl']

// One to four columns give widths 2, 4, 6 and 8; five to seven keep their number. That reaches
// each form of the totals: halves below 5, a lone leading word at 5, thirds from 6.
it.each([1, 2, 3, 4, 5, 6, 7])(
  'a sheet of %d goods columns keeps date, currency and both totals, with no cell over another',
  (count) => {
    const goods = COLUMNS.slice(0, count).map((val) => field(val))
    const { data } = layOutQuotation(exported(goods), new Map())
    const { maxCellNumber: width } = getSheetSettingOptions(exported(goods))
    for (const row of data) {
      expect(row.length).toBeLessThanOrEqual(width)
      row.forEach((cell, index) => {
        // A cell at index 2 spanning 3 needs indexes 3 and 4 empty.
        const span = Number((cell && Reflect.get(cell, 'columnSpan')) ?? 1)
        // The writer wants nothing in the cells that another one covers.
        if (cell) expect(row.slice(index + 1, index + span).every((next) => !next)).toBe(true)
      })
    }
    const values = data.flatMap((row) => row.flatMap((cell) => cell && Reflect.get(cell, 'value')))
    // The quantity stays a number, while the amount is text with fixed places.
    for (const value of ['2026-01-02 03:04:05', '人民币', 0.575, '2.19', '张丽', '急'])
      expect(values).toContain(value)
  },
)

it('leaves the currency empty where the company has chosen none', () => {
  const data = exported([field('quantity')])
  // The list has an entry for the blank code too, and its title must not reach the sheet.
  data.quotation.currencySymbol = ' '
  const sheet = layOutQuotation({ ...data, currencies: [{ value: ' ', title: '无' }] }, new Map())
  expect(JSON.stringify(sheet.data)).not.toContain('无')
})

it('shows the picture of the goods item where the line has none of its own', () => {
  const picture = { width: 10, height: 10 } as Picture
  const sheet = layOutQuotation(exported([field('imgUrl')]), new Map([['a.jpg', picture]]))
  expect(sheet.images).toHaveLength(1)
})
