/*
 * Checks that readRow turns full-width letters and digits into plain ones but keeps full-width
 * brackets, and that an unreadable figure becomes empty, not 0.
 */
import { expect, it } from 'vitest'
import { readRow } from './paper'

it('reads the codes that a paper prints at full width as the goods have them', () => {
  const codes = { goodsSn: 'Ａ１（红）', barCode: '６９０１', spuBarCode: '６９０２' }
  expect(readRow(codes)).toMatchObject({ goodsSn: 'A1（红）', barCode: '6901', spuBarCode: '6902' })
})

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
