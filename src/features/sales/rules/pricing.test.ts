/*
 * Checks what a client pays for a sale line and when that price counts as too low. Each case lays
 * a few fields over a sample line, turns a client's terms into a pricing with clientPricing, and
 * passes both through the shared line functions, so the ranking of offers and the floor are tested
 * together with the code that uses them.
 */
import { expect, it } from 'vitest'
import { PLAIN_POLICY } from '@/domain/lines/rules/policy'
import { isLessLimitPrice, priceLine } from '@/domain/lines/rules/prices'
import { sampleLine } from '@/domain/lines/rules/sampleGoods'
import { GOODS_TRADE_TYPE } from '@/domain/lines/rules/types'
import {
  clientPricing,
  type ClientTerms,
  getSaleLimitPrice,
  type SaleLine,
  type SalePriceLimitType,
} from './pricing'

/**
 * The changes are spread last, so a case can replace the point state. Left at 1, the goods accept
 * the points discount.
 */
const saleLine = (changes: Partial<SaleLine>): SaleLine => ({
  ...sampleLine(),
  clientPointState: 1,
  ...changes,
})
const pricedFor = (client: ClientTerms, type?: SalePriceLimitType) => ({
  policy: PLAIN_POLICY,
  pricing: clientPricing(client, { type, maySee: false }),
})

const anonymous = { clientId: 0 }
const named = { clientId: 7, discount: 90 }
/**
 * The standing 90 stays in these terms, so a result of 95 or 100 shows that the points discount
 * replaces it and is not combined with it.
 */
const withPoints = { ...named, usePointAsDiscount: true, clientPointDiscount: 95 }
const comesBack = { type: GOODS_TRADE_TYPE.REJECT }
const saved = { notRefreshPrice: true, price: 7, discount: 50, truePrice: 3.5 }

// The figures are price, percentage paid and price after discount. A return takes its percentage
// from what was paid, as 6.3 of 9 gives 70.
it.each<[Partial<SaleLine>, ClientTerms, number[]]>([
  [{}, anonymous, [10, 100, 10]],
  [{}, named, [10, 90, 9]],
  [{}, { ...named, discount: 0 }, [10, 100, 10]],
  [{ clientItemPrice: 8 }, named, [8, 90, 7.2]],
  [{ clientItemPrice: 8, clientPrice: 9 }, named, [9, 90, 8.1]],
  [{}, withPoints, [10, 95, 9.5]],
  [{ clientPointState: 2 }, withPoints, [10, 100, 10]],
  [{ activityDiscount: 80 }, withPoints, [10, 80, 8]],
  [{ activityDiscount: 0 }, named, [10, 0, 0]],
  [{ ...comesBack, clientPrice: 9, clientTruePrice: 6.3 }, named, [9, 70, 6.3]],
  [{ ...comesBack, clientPrice: 9, clientTruePrice: 9, activityDiscount: 80 }, named, [9, 100, 9]],
  [comesBack, named, [10, 90, 9]],
  [saved, anonymous, [7, 50, 3.5]],
  [{ ...saved, clientItemPrice: 8 }, named, [7, 50, 3.5]],
  [{ ...saved, activityDiscount: 80 }, anonymous, [10, 80, 8]],
])('prices %j for %j at %j', (line, client, expected) => {
  const { price, discount, truePrice } = priceLine(saleLine(line), pricedFor(client))
  expect([price, discount, truePrice]).toEqual(expected)
})

// A price equal to its floor passes, and a returned line has no floor. 9.999 fails against 9.996,
// so the raw numbers alone do not decide.
it.each<[SalePriceLimitType | undefined, Partial<SaleLine>, boolean]>([
  [undefined, { truePrice: 1 }, false],
  ['tradePrice', { truePrice: 10, tradeLimitPrice: 10 }, false],
  ['tradePrice', { truePrice: 10, tradeLimitPrice: 11 }, true],
  ['lowestTradePrice', { truePrice: 9.999, lowestTradePrice: 9.996 }, true],
  ['lowestTradePrice', { truePrice: 0 }, false],
  ['factoryPrice', { truePrice: 5, factoryLimitPrice: 6 }, true],
  ['enabledClientItemPrice', { truePrice: 7, clientItemPrice: 8 }, true],
  ['tradePrice', { truePrice: 5, tradeLimitPrice: 10, type: GOODS_TRADE_TYPE.REJECT }, false],
])('under the rule %s, %j is too cheap: %s', (salePriceLimitType, line, expected) => {
  expect(isLessLimitPrice(saleLine(line), pricedFor(named, salePriceLimitType))).toBe(expected)
})

it('shows the lowest price only to those who may see it', () => {
  const line = saleLine({ lowestTradePrice: 8 })
  const shown = (maySee: boolean) => getSaleLimitPrice(line, { type: 'lowestTradePrice', maySee })
  expect([shown(true), shown(false)]).toEqual([8, undefined])
})
