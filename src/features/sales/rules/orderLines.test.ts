import { expect, it } from 'vitest'
import { sampleLine } from '@/domain/lines/rules/sampleGoods'
import { withSavedIds } from './orderLines'

it.each([
  ['saved by this editor', [{ isDraftSave: true }, { isDraftSave: true }], [1, 2]],
  ['loaded before', [{ isDraftSave: true, orderGoodsId: 2 }, { isDraftSave: true }], [2, 1]],
  ['added since', [{}, { isDraftSave: true }], [undefined, 1]],
  ['taken out, saved and put back', [{ isDraftSave: true, orderGoodsId: 9 }], [1]],
])('a line that was %s has the id of its own line in the draft', (_, lines, expected) => {
  const saved = [1, 2].map((id) => ({ id, goodsSn: sampleLine().goodsSn, unitId: 1 }))
  const named = withSavedIds(lines.map(sampleLine), [{ id: 3, goodsSn: 'X', unitId: 1 }, ...saved])
  expect(named.map((line) => line.orderGoodsId)).toEqual(expected)
})
