import { expect, it } from 'vitest'
import { SAMPLE_BOX, sampleLine } from '@/domain/lines/rules/sampleGoods'
import { goodsShortOfStock, linesShortOfBatch } from './stockCheck'

const threeBoxesAndFive = [sampleLine({ ...SAMPLE_BOX, quantity: 3 }), sampleLine({ quantity: 5 })]
const ofA = <Number>(number: Number) => new Map([['A', number]])
const heldBy = (stock = 0, batch = 0) => ({ stock: ofA(stock), batches: new Map([[1, batch]]) })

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
