import { expect, it } from 'vitest'
import { SAMPLE_BOX, sampleLine } from '@/domain/lines/rules/sampleGoods'
import { goodsShortOfStock, linesShortOfBatch } from './stockCheck'

const threeBoxesAndFive = [sampleLine({ ...SAMPLE_BOX, quantity: 3 }), sampleLine({ quantity: 5 })]
const ofA = <Number>(number: Number) => new Map([['A', number]])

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
    expect(goodsShortOfStock(threeBoxesAndFive, ofA(stock), ofA(held))).toEqual(short)
  },
)

it.each([
  [41, 0],
  [40, 2],
  [undefined, 0],
])('41 bottles of a batch of %s: %d lines are short', (batchSnNumber, count) => {
  const batch = { batchId: 1, batchSn: 'P1', batchSnNumber }
  expect(linesShortOfBatch(threeBoxesAndFive.map((line) => ({ ...line, batch })))).toHaveLength(
    count,
  )
})
