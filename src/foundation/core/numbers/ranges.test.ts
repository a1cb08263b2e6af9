/*
 * Runs the range texts over three rows chosen so that the main-unit filter and the on-sale filter
 * each leave out a different one.
 */
import { expect, test } from 'vitest'
import {
  skuEnableSkuOnSaleMinPrice,
  skuOnSaleMinPrice,
  tradePriceRangeCurrency,
  weightRange,
} from './ranges'

const onSale = { unitMain: 1, commodityOnSale: 1, isOnSale: 1, weight: 2 }
const box = { ...onSale, unitMain: 0, price: 300, weight: 24 }
/**
 * The 12.5 row is of the main unit but not on sale, and `box` is the reverse, hence 12.5-30 by
 * unit and 30-300 by sale.
 */
const rows = [{ ...onSale, price: 30 }, { ...onSale, price: 12.5, isOnSale: 0 }, box]

test.each<[() => string, string]>([
  [() => tradePriceRangeCurrency(rows, 'price'), '¥12.5-30'],
  [() => tradePriceRangeCurrency([box], 'price'), ''],
  [() => weightRange(rows, 'weight'), '2'],
  [() => skuOnSaleMinPrice(rows), '¥30'],
  [() => skuEnableSkuOnSaleMinPrice(rows), '¥30-300'],
])('%s gives %j', (show, expected) => {
  expect(show()).toBe(expected)
})
