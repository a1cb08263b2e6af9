/*
 * Pins the cost rules for assemblies: unit costs are cut rather than rounded, a kit carries its
 * share of the components' cost, and unusable sides give a message instead of lines.
 */
import { expect, it } from 'vitest'
import { assembledCost, fixNum4, linesToSend } from './assembly'

it.each([
  [1.23459, '1.2345'],
  [2, '2.0000'],
  [undefined, '0.0000'],
])('cuts the unit cost %s to %s', (cost, text) => {
  expect(fixNum4(cost)).toBe(text)
})

const tea = { goodsSn: 'tea', quantity: 3, unitCost: 1.1 }
const tin = { goodsSn: 'tin', quantity: 1, unitCost: 1.7 }

// The components cost 3.3 + 1.7 = 5, so each of 3 kits gets 1.6666 and their line totals 4.9998,
// not 5.
it('shares the components’ cost among the kits, and multiplies exactly', () => {
  const kit = { goodsSn: 'kit', quantity: 3, unitCost: assembledCost([tea, tin], 3) }
  expect(linesToSend([kit], [tea, tin])).toMatchObject({
    assemblyGoods: { unitCost: '1.6666', totalCost: 4.9998, type: 1 },
    subGoods: [{ unitCost: '1.1000', totalCost: 3.3, type: 2 }, { goodsSn: 'tin' }],
  })
})

it.each([
  [[tea], [tin, tea], '组合件和子件中的商品不允许相同！'],
  [[], [tea], '请检查商品信息'],
  [[tea], [], '请检查商品信息'],
])('refuses the kit %j with the components %j', (kit, components, problem) => {
  expect(linesToSend(kit, components)).toBe(problem)
})
