/*
 * Checks `convertsPrice` with `isAutoGetPrice` left out, so uneven prices alone decide. Numbers
 * are client categories: an uneven 2 stops the conversion of 1 as well.
 */
import { expect, it } from 'vitest'
import type { PriceKind } from '../../rules/unitPrices'
import { convertsPrice } from './priceKinds'

const MEMBERS = 1
const WHOLESALE = 2

it.each<[PriceKind[], PriceKind, boolean]>([
  [[], MEMBERS, true],
  [['salePrice'], MEMBERS, false],
  [[WHOLESALE], MEMBERS, false],
  [['factoryPrice'], MEMBERS, true],
  [['salePrice'], 'salePrice', false],
  [['salePrice', WHOLESALE], 'factoryPrice', true],
])('where the prices %j are uneven, that of %s is converted: %s', (uneven, kind, expected) =>
  expect(convertsPrice({ unevenPrices: () => new Set(uneven) }, kind)).toBe(expected),
)
