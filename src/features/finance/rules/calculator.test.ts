/*
 * Types each string key by key through `pressKey`, then checks the expression and its total.
 */
import { expect, it } from 'vitest'
import { calcTotalAmount, pressKey } from './calculator'

it.each([
  ['1.+', '1.0+', 1],
  ['5+.', '5+0.', 5],
  ['+.', '0.', 0],
  ['1++2', '1+2', 3],
  ['0.1+0.2', '0.1+0.2', 0.3],
  ['1.2.34', '1.23', 1.23],
  ['100001', '10000', 10000],
  ['99999+25+', '99999+2', 100001],
])('the keys %s show %s and come to %d', (keys, shown, total) => {
  // A refused key yields undefined, and `??` keeps what stood before: the last 1 of "100001" would
  // pass 100000, so "10000" stays.
  const expression = [...keys].reduce((typed, key) => pressKey(typed, key) ?? typed, '')
  expect([expression, calcTotalAmount(expression)]).toEqual([shown, total])
})
