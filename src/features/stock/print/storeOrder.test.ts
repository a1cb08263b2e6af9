/*
 * Checks that a store-out paper shows amounts only when the caller allows prices and a line has
 * one.
 */
import { expect, test } from 'vitest'
import { dealConfigData } from '@/domain/printing/layout/template'
import { STORE_PAPERS, storeOrderPrintData } from './storeOrder'

test.each([
  [true, 6.5, true],
  [false, 6.5, false],
  [true, undefined, false],
])('prices allowed: %s, price %s: printed %s', (mayShowPrices, truePrice, isPrinted) => {
  const selectColumnNames = 'goodsName,quantity,truePrice,trueAmount'
  const context = {
    ...dealConfigData({ orderType: 9, templateType: '80mm', selectColumnNames }, 48),
    companyName: '',
    currencySymbol: '¥',
    defaultFooter: '',
    now: 0,
    fields: [],
    pricePrecision: 2,
  }
  const document = { order: {}, orderGoods: [{ goodName: '薯片', outNumber: 1, truePrice }] }
  const paper = storeOrderPrintData(context, STORE_PAPERS.storeOut, document, mayShowPrices)
  // Both the column head 金额 and the total 合计金额 contain this text, so one search proves that
  // neither is left behind when prices are hidden.
  expect(paper.some(({ text }) => text?.includes('金额'))).toBe(isPrinted)
})
