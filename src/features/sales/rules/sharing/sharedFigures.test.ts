/*
 * Checks how a goods name is cut to a card's width, and how order lines are added up into ticket
 * rows.
 */
import { expect, it } from 'vitest'
import { substringSaleCanvasGoodsName, ticketRows } from './sharedFigures'

// The room is 13, and a Latin letter takes 0.5. After 24 letters 1 is left, and the 25th would
// leave 0.5, below the limit of 0.6, so the cut falls there.
it.each([
  ['茶'.repeat(13), '茶'.repeat(13)],
  ['茶'.repeat(14), `${'茶'.repeat(12)}...`],
  ['a'.repeat(20), 'a'.repeat(20)],
  ['a'.repeat(30), `${'a'.repeat(24)}...`],
])('cuts the goods name %s', (name, cut) => {
  expect(substringSaleCanvasGoodsName(name)).toBe(cut)
})

const line = {
  goodsSn: 'A',
  goodName: '茶叶',
  specs: '红',
  type: 1,
  unit: '盒',
  mainUnitName: '克',
} as const

it('adds up a goods item exactly, and keeps what is marked apart', () => {
  // As plain floats 0.1 + 0.2 would not equal 0.3. The line with quantity 0 is left out along with
  // its 5, which makes the total 3.3.
  const lines = [
    { ...line, quantity: 0.125, trueAmount: 0.1 },
    { ...line, quantity: 0.125, trueAmount: 0.2 },
    { ...line, quantity: 0, trueAmount: 5 },
    { ...line, type: 2, quantity: 1, trueAmount: 3 } as const,
  ]
  expect(ticketRows(lines, () => '')).toMatchObject([{ quantity: '1.25克', amount: 3.3 }])
  expect(ticketRows(lines, ({ type }) => (type === 1 ? '换货' : ''))).toMatchObject([
    { name: '茶叶 红', quantity: '0.25克', amount: 0.3, mark: '换货' },
    { quantity: '1克', amount: 3, mark: '' },
  ])
})
