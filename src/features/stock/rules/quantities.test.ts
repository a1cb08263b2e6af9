/*
 * Runs counts and moves through the quantity limits, including the values right at the edge.
 */
import { expect, test } from 'vitest'
import { judgeQuantity, type QuantityRules } from './quantities'

const COUNT: QuantityRules = { kind: 'count' }
const MOVE: QuantityRules = { kind: 'move', documentName: '调拨单' }
const piece = { rate: 1, quantity: 3, price: 20 }
/**
 * Beside this box, 9 pieces bring the sum to exactly 999999999, which passes; 10 go over. Rates
 * play no part.
 */
const box = { rate: 12, quantity: 999_999_990 }
const zeroed = (what: string) => ({
  quantity: 0,
  notice: `调拨单商品数量不能小于0，已将该${what}数量设为0`,
})

test.each([
  [COUNT, -2, [piece], { quantity: -2 }],
  [MOVE, -2, [piece], zeroed('商品')],
  [MOVE, -1, [piece, box], zeroed('单位')],
  [COUNT, 1e9, [piece], { message: '数量超出限制' }],
  [MOVE, 1e9, [piece], { message: '数量不可大于999999999' }],
  [MOVE, 5e8, [piece], { message: '金额不可大于9999999999' }],
  [MOVE, 9, [piece, box], { quantity: 9 }],
  [MOVE, 10, [piece, box], { message: '数量超出限制' }],
])('%j wants %d', (rules, wanted, units, outcome) => {
  // `piece` must be the same object as in `units`, since it is found there by identity.
  expect(judgeQuantity(wanted, piece, units, rules)).toMatchObject(outcome)
})
