import { expect, it } from 'vitest'
import { SAMPLE_POLICY } from '@/domain/lines/rules/sampleGoods'
import type { SaleOrder } from '../types'
import { hasFinerFigures } from './orderLines'

it.each([
  [{ otherCost: 5, wipeZero: 1 }, false],
  [{ otherCost: 5.5, wipeZero: 0 }, true],
  [{ otherCost: 0, wipeZero: 0.3 }, true],
])('with whole amounts only, an order with %j is adjusted: %s', (amounts, isFiner) => {
  const policy = { ...SAMPLE_POLICY, pricePrecision: 0 }
  expect(hasFinerFigures({ order: amounts as SaleOrder, orderGood: [] }, policy)).toBe(isFiner)
})
