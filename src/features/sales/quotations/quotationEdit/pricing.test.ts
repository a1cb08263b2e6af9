/*
 * Runs one line through each price way and checks which of its prices wins, down to `tradePrice`
 * when the others are missing.
 */
import { expect, it } from 'vitest'
import { sampleLine } from '@/domain/lines/rules/sampleGoods'
import { PRICE_WAY, quotationPricing } from './pricing'

const { goods, clientItem, lastSale } = PRICE_WAY
const HER_CATEGORY = { clientItemPrice: 9 }
const BOUGHT = { ...HER_CATEGORY, clientPrice: 8, clientTruePrice: 7.6 }

// With both 7.6 and 8 on the line, `lastSale` takes 7.6, the price after discount.
it.each([
  [goods, BOUGHT, 10],
  [clientItem, BOUGHT, 9],
  [clientItem, {}, 10],
  [lastSale, BOUGHT, 7.6],
  [lastSale, HER_CATEGORY, 9],
  [lastSale, {}, 10],
])('by way %s goods with %j are quoted at %d', (way, offer, price) => {
  const line = { ...sampleLine(), ...offer }
  expect(quotationPricing(way, 7).quote(line)).toEqual({ price, discount: 100 })
})
