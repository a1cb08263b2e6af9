/*
 * Checks when lines are short of goods stock or of a batch, and when they date one batch in two
 * ways. The shortage tests share two lines that together come to 41 main units, so figures of 40
 * and 41 sit on either side of the limit.
 */
import { expect, it } from 'vitest'
import { SAMPLE_BOX, sampleLine } from '@/domain/lines/rules/sampleGoods'
import { goodsShortOfStock, linesRedatingBatch, linesShortOfBatch } from './stockCheck'

const threeBoxesAndFive = [sampleLine({ ...SAMPLE_BOX, quantity: 3 }), sampleLine({ quantity: 5 })]
const ofA = <Number>(number: Number) => new Map([['A', number]])
const heldBy = (stock = 0, batch = 0) => ({ stock: ofA(stock), batches: new Map([[1, batch]]) })

// At -7 with 41 held nothing more is needed, so the negative stock does not matter. An undefined
// figure under an existing key counts as enough.
it.each([
  [41, 0, []],
  [40, 0, ['A']],
  [1, 40, []],
  [-7, 41, []],
  [-7, 40, ['A']],
  [undefined, 0, []],
])(
  '41 bottles against a stock of %s, %d of them sold before: %j are short',
  (stock, held, short) => {
    expect(goodsShortOfStock(threeBoxesAndFive, ofA(stock), heldBy(held))).toEqual(short)
  },
)

// Both lines draw on batch 1, so they fail together. Held units are not subtracted: 41 exceeds the
// 40 held, and is then compared whole with 3.
it.each([
  [41, 0, 0],
  [40, 0, 2],
  [undefined, 0, 0],
  [3, 41, 0],
  [3, 40, 2],
])('41 bottles of a batch of %s, %d sold before: %d lines short', (batchSnNumber, held, count) => {
  const batch = { batchId: 1, batchSn: 'P1', batchSnNumber }
  const lines = threeBoxesAndFive.map((line) => ({ ...line, batch }))
  expect(linesShortOfBatch(lines, heldBy(0, held))).toHaveLength(count)
})

it.each([
  ['another number', { batchSn: 'P2', expireDate: Date.UTC(2028, 6, 31) }, 0],
  ['the same day', { batchSn: 'P1', expireDate: Date.UTC(2027, 2, 1, 1) }, 0],
  ['another day', { batchSn: 'P1', expireDate: Date.UTC(2028, 6, 31) }, 1],
  ['no day', { batchSn: 'P1' }, 1],
])('after a new batch P1, a line with %s: %d at odds', (_with, batch, count) => {
  const first = { batchSn: 'P1', expireDate: Date.UTC(2027, 2, 1) }
  const lines = [sampleLine({ ...SAMPLE_BOX, batch: first }), sampleLine({ batch })]
  expect(linesRedatingBatch(lines)).toHaveLength(count)
})
