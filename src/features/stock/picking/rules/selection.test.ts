/*
 * Checks the rules for ticking order lines: how the boxes above follow from the lines, how
 * quantities are capped, and what a new task is made of. Selections are built up from `NOTHING`,
 * and each step returns a new one, so a test can compare several stages side by side.
 */
import { expect, test } from 'vitest'
import type { OrderLine, PickOrder } from '../types'
import {
  changeTo,
  chosenOrders,
  lineCount,
  NOTHING,
  selectionTotals,
  stateOfLines,
  stateOfOrder,
  takesWholeOrder,
  taskLinesOf,
  withLines,
  withOrder,
  withRenewed,
} from './selection'

const line = (id: number, goodsSn: string, pending: number, more = {}): OrderLine => ({
  id,
  goodsSn,
  pendingUnitQuantity: pending,
  pickedUnitQuantity: 1,
  ...more,
})
/**
 * Unit id 0 must survive where a missing one becomes `''`. In plain floating point 0.1 and 0.2 do
 * not add up to 0.3, so they show whether totals are exact.
 */
const [red, blue, loose] = [line(1, 'R', 3, { unitId: 0 }), line(2, 'B', 0.1), line(3, 'B', 0.2)]

/**
 * `orderSn` differs from the other numbers, so a mix-up of the two would show in the task lines.
 */
function whole(key: string, ...skuList: OrderLine[]) {
  const order: PickOrder = { key, sn: key, businessSn: key, orderSn: `XS${key}`, clientAddress: '' }
  return { order, goods: [{ goodsName: '', goodsNum: skuList.length, skuList }] }
}
const [first, second] = [whole('1', red, blue), whole('2', loose)]

test('the boxes above follow from the ticked lines', () => {
  const some = withLines(NOTHING, first, [changeTo(red, 1)])
  const all = withOrder(some, 'pending', first)
  // Taking away the last tick removes the order itself, hence false and not `'part'`.
  const none = withLines(some, first, [changeTo(red, 0)])
  expect([none, some, all].map((one) => stateOfOrder(one, first.order))).toEqual([
    false,
    'part',
    true,
  ])
  expect(stateOfLines(some, first.order, [red, blue])).toBe('part')
  expect([none, some, all].map((one) => selectionTotals(one).goodsTotal)).toEqual([0, 1, 3.1])
})

test('an order is taken whole only with all its lines at their full quantities', () => {
  const all = withOrder(NOTHING, 'pending', first)
  // `less` holds 2 of 3 red; in `fewer` red has no tick and counts as 0 against 3.
  const less = withLines(all, first, [changeTo(red, 2)])
  const fewer = withLines(all, first, [changeTo(red, 0)])
  expect([all, less, fewer].map((one) => chosenOrders(one, []).every(takesWholeOrder))).toEqual([
    true,
    false,
    false,
  ])
})

test.each([
  [99, 3],
  [2.5, 2.5],
  [0, undefined],
  [-1, undefined],
])('a typed %d becomes %s', (typed, held) => {
  expect(changeTo(red, typed)[1]).toBe(held)
})

test('a task takes the listed orders first, and the same goods count as one kind', () => {
  const both = withOrder(withOrder(NOTHING, 'pending', first), 'pending', second)
  // Three lines but two kinds, since blue and loose are both goods B: 3 + 0.1 + 0.2 = 3.3.
  expect(selectionTotals(both)).toEqual({ orderNum: 2, goodsCategoryNum: 2, goodsTotal: 3.3 })
  // Order 2 was ticked last but is the one listed, so it leads.
  expect(taskLinesOf(chosenOrders(both, [second.order]), 'id').slice(0, 2)).toEqual([
    {
      orderSn: 'XS2',
      goodsSn: 'B',
      unitId: '',
      batchId: null,
      relatedDtId: 3,
      pendingQuantity: 0.2,
    },
    { orderSn: 'XS1', goodsSn: 'R', unitId: 0, batchId: null, relatedDtId: 1, pendingQuantity: 3 },
  ])
})

test('a line with nothing pending is ticked with its order, but makes no task line', () => {
  // `withOrder` keeps the line at quantity 0, so the order stays chosen while the counts skip the
  // line.
  const chosen = withOrder(NOTHING, 'pending', whole('3', line(4, 'R', 0)))
  expect([chosen.size, lineCount(chosen), taskLinesOf([...chosen.values()], 'id')]).toEqual([
    1,
    0,
    [],
  ])
})

// Red is held at 2 before the goods are read again. With 3 pending it stays at 2, with 1 pending
// it drops to 1 and is the order's only line, and without red no tick is left.
test.each([
  ['all is left', [red, blue], 2, 'part'],
  ['less is left', [line(1, 'R', 1)], 1, true],
  ['only an unticked line is left', [blue], 0, false],
])('two of three ticked, and read anew: %s', (_, left, total, state) => {
  const before = withLines(NOTHING, first, [changeTo(red, 2)])
  const after = withRenewed(before, 'pending', whole('1', ...left))
  expect(selectionTotals(after).goodsTotal).toBe(total)
  expect(stateOfOrder(after, first.order)).toBe(state)
})
