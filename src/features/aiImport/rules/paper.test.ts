import { expect, it } from 'vitest'
import { readRow } from './paper'

it.each([
  ['1,250.00', 1250],
  ['¥12,5', 12.5],
  [-3, -3],
  ['约5', ''],
  [null, ''],
])('reads the figure %j as %j', (printed, figure) => {
  expect(readRow({ price: printed, quantity: printed })).toMatchObject({
    price: figure,
    quantity: figure,
  })
})
