/*
 * Checks a merge in which both sides affect the box price: my rate goes from 12 to 24 while the
 * saved piece price goes from 20 to 22.
 */
import { expect, it } from 'vitest'
import { newUnitRow } from '../unitChain'
import { priceByRates, priceOf, withPrice } from '../unitPrices'
import { type GoodsDraft, newGoodsDraft } from './goodsDraft'
import { mergeDrafts } from './mergeDrafts'

const boxOf = (rate: number) => [newUnitRow(0), { ...newUnitRow(1), unitId: 2, rate }]

function goods(piece: number, box: number): GoodsDraft {
  const draft = { ...newGoodsDraft(), unitList: boxOf(12) }
  draft.single.units = withPrice(withPrice({}, 0, 'salePrice', piece), 1, 'salePrice', box)
  return draft
}

it('a box follows my rate and the price that a colleague has given to its pieces', () => {
  const opened = goods(20, 240)
  const mine = { ...opened, unitList: boxOf(24) }
  const units = priceByRates(opened.single.units, opened.unitList, mine.unitList, 2)
  mine.single = { ...opened.single, units }
  // Opened and saved are both repriced at rate 24 first, to 20/480 and 22/528. My 480 then equals
  // the base, so it counts as no edit and the saved 528 wins.
  const merged = mergeDrafts(opened, mine, goods(22, 264), 2)
  expect(merged?.unitList).toEqual(mine.unitList)
  const prices = [0, 1].map((key) => merged && priceOf(merged.single.units, key, 'salePrice'))
  expect(prices).toEqual([22, 528])
})
