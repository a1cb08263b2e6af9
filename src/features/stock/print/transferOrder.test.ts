/*
 * Checks the transfer paper as one text: where the figures stand beside the goods, how wide rows
 * break, and how figures are rounded. The expected positions follow from a paper 32 characters
 * wide, on which a Chinese character takes two.
 */
import { expect, test } from 'vitest'
import { dealConfigData } from '@/domain/printing/layout/template'
import { type PrintableTransfer, transferOrderPrintData } from './transferOrder'

function paperOf(selectColumnNames: string, orderGoods: PrintableTransfer['orderGoods']) {
  const context = {
    ...dealConfigData({ orderType: 6, templateType: '58mm', selectColumnNames }, 48),
    companyName: '',
    currencySymbol: '¥',
    defaultFooter: '',
    now: 0,
    fields: [],
    pricePrecision: 3,
  }
  return transferOrderPrintData(context, { order: {}, orderGoods })
    .map(({ text }) => text)
    .join('')
}

// Each column takes 6, a head of 4 and two spaces, so they start at 33 - 12 = 21 and 33 - 6 = 27.
// 米/5kg is 6 wide and shares its line; the long name is 22 wide and does not. The missing stock
// prints as 0.
test('figures follow a short name on its line and go below a long one', () => {
  const paper = paperOf('goodsName,goodsSpec,inStoredCount,transferNumber', [
    { goodName: ' 米 ', specs: '5kg', transferNumber: 2 },
    { goodName: '东北五常稻花香大米礼盒', transferNumber: 30, inBeforeNumber: 7 },
  ])
  expect(paper).toContain(
    ['米/5kg                0     2', '东北五常稻花香大米礼盒', `${' '.repeat(22)}7     30`].join(
      '\n',
    ),
  )
})

// The columns together need more than 32, so the first start is held at 0 and even a short name
// gets its own line.
test('figures that are wider than the paper break between two of them', () => {
  const stock = { outBeforeNumber: 12345.678, inBeforeNumber: 123.456 }
  const paper = paperOf('goodsName,outStoredCount,inStoredCount,transferNumber,transferPrice', [
    { goodName: '布', ...stock, transferNumber: 1234.567, price: 1234.5 },
  ])
  expect(paper).toContain('\n 12345.678  123.456  1234.567\n¥1,234.500\n')
})

// The total adds the lines' rounded amounts, 0.126 twice, and gives 0.252; price times quantity
// would give 0.25125, printed as 0.251.
test("quantities are told as they moved, and money to the company's places", () => {
  const line = { goodName: '金', transferNumber: 0.125, price: 1.005, amount: 0.126 }
  const paper = paperOf('goodsName,transferNumber,transferPrice', [line, line])
  expect(paper).toMatch(/0\.125 +¥1\.005/)
  expect(paper).toMatch(/合计数量 +0\.25\n合计金额 +¥0\.252/)
})
