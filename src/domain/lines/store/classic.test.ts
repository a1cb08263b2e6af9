/*
 * Checks how the classic policy limits quantities by stock and applies a discount to a whole
 * order. `linesOf` builds lines of one SKU that share a stock figure, and `storeOf` loads them
 * into a store; the cap itself is tested on the bare lines.
 */
import { describe, expect, it } from 'vitest'
import { CLASSIC } from '../rules/policy'
import { OUT_OF_STOCK, stockCap } from '../rules/quantities'
import { SAMPLE_BOX, SAMPLE_POLICY, sampleLine } from '../rules/sampleGoods'
import { LineStore } from './lineStore'

const policy = { ...SAMPLE_POLICY, ...CLASSIC, stopsAtStock: true }

/** Bottles, and boxes of 6 where a number of them is given. */
function linesOf(number: number | undefined, bottles: number, boxes?: number) {
  const bottle = sampleLine({ number, quantity: bottles })
  const box = sampleLine({ ...SAMPLE_BOX, rate: 6, timeStamp: 2, number, quantity: boxes })
  return { bottle, box, lines: boxes === undefined ? [bottle] : [bottle, box] }
}

function storeOf(lines: ReturnType<typeof linesOf>['lines']) {
  const store = new LineStore(policy)
  store.load(lines)
  return store
}

describe('a document that stops at the stock', () => {
  // The cap is what the other lines leave: 10 less one box of 6 is 4, so 4 passes and 7 is cut to
  // 4. A rest of 0.5 beside a box gives 0, but a stock of 0.5 on its own can be used up. An
  // unknown stock sets no cap.
  it.each([
    { stock: 10, boxes: 1, typed: 4, cap: undefined },
    { stock: 10, boxes: 1, typed: 7, cap: 4 },
    { stock: 10, boxes: 2, typed: 1, cap: 0 },
    { stock: 6.5, boxes: 1, typed: 1, cap: 0 },
    { stock: 0.5, typed: 1, cap: 0.5 },
    { stock: -2, typed: 1, cap: 0 },
    { stock: -2, typed: 0, cap: undefined },
    { stock: undefined, boxes: 1, typed: 9, cap: undefined },
  ])('caps typed bottles: %j', ({ stock, boxes, typed, cap }) => {
    const { lines, bottle } = linesOf(stock, 1, boxes)
    expect(stockCap(lines, bottle, typed, policy)).toBe(cap)
  })

  it('adds the units up, however the quantity is raised', () => {
    // 5 bottles and a box of 6 make 11 of 12, so one more bottle fits and a box does not. Refused
    // calls must change nothing, or that bottle would fail too.
    const { lines, bottle, box } = linesOf(12, 5, 1)
    const store = storeOf(lines)
    expect(store.stepQuantity(box, 1)).toBe(OUT_OF_STOCK)
    expect(store.spreadTotal('A', 13)).toBe(OUT_OF_STOCK)
    expect(store.stepQuantity(bottle, 1)).toBeUndefined()
    expect(store.stepQuantity(bottle, 1)).toBe(OUT_OF_STOCK)
  })

  it('lets a line that is over the stock already be lowered and priced', () => {
    const { lines, bottle } = linesOf(2, 5)
    const store = storeOf(lines)
    // `enter` runs only if the step was not refused; 4 × 9 = 36 shows that both took effect.
    expect(store.stepQuantity(bottle, -1) ?? store.enter(bottle, 'price', 9)).toBeUndefined()
    expect(store.sums.totalAmount).toBe(36)
  })
})

it('gives a discount for the whole order to all lines but those at 0, and takes 0 for none', () => {
  const { lines, bottle } = linesOf(100, 1, 1)
  const store = storeOf(lines)
  store.enter(bottle, 'discount', 0)
  store.setOrderDiscount(150)
  store.setOrderDiscount(0)
  expect(store.lines.map((line) => line.discount)).toEqual([0, 150])
})
