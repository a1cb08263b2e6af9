/*
 * Checks how a purchase line gets its price from the goods' record, from the supplier's last price
 * or from what was typed, and which prices are then offered for the record. Lines are built by
 * hand, given a supplier's offers or terms, and mostly settled by priceLine before the figures are
 * compared. One test instead takes a saved line through linesOfOrder and toSentLine, back to what
 * is sent.
 */
import { expect, it } from 'vitest'
import { PLAIN_POLICY } from '@/domain/lines/rules/policy'
import { knownPrice } from '@/domain/lines/rules/lines'
import { priceLine } from '@/domain/lines/rules/prices'
import { sampleLine } from '@/domain/lines/rules/sampleGoods'
import { toPurchaseDetail } from '../wire'
import { linesOfOrder, toSentLine } from './orderLines'
import { pricesToSync, supplierOffers, supplierPricing } from './pricing'

it.each([
  ['on offer, at the record', 0, 4, false, 90, 5.4],
  ['on offer, at his last price', 0, 4, true, 90, 3.6],
  ['on offer, never bought from him', 0, undefined, true, 100, 6],
  ['picked, at its typed price', 1, 4, false, 50, 3.5],
  ['free, at a discount of 0', 1, 4, false, 0, 0],
])('prices a line %s', (_, quantity, supplierPrice, usesLastPrice, discount, truePrice) => {
  // A quantity of 0 leaves the line unpicked, so its typed 7 is ignored: the record's 6 at 90%
  // gives 5.4, and the last price of 4 gives 3.6. Picked, it keeps the 7, which at 50% is 3.5.
  const line = { ...sampleLine({ quantity, price: 7, factoryPrice: 6 }), supplierPrice }
  const pricing = supplierPricing({ discount, usesLastPrice })
  expect(priceLine(line, { policy: PLAIN_POLICY, pricing }).truePrice).toBe(truePrice)
})

it.each([
  ['for who sees prices', {}, 0, undefined, 0],
  ['for who sees none', { seesNoPrices: true }, 0, undefined, undefined],
  ['for who sees none, but has typed one', { seesNoPrices: true }, 1, false, 7],
  ['for who sees none, and has typed none', { seesNoPrices: true }, 1, true, undefined],
])('prices goods without a purchase price %s', (_, buyer, quantity, isUnpriced, truePrice) => {
  const line = sampleLine({ quantity, price: 7, factoryPrice: undefined, isUnpriced })
  // With no record price and no former price, the quote falls to 0, or to undefined for a buyer
  // who sees none. A typed 7 survives only while isUnpriced is false.
  const pricing = supplierPricing({ discount: 100, usesLastPrice: false, ...buyer })
  const priced = priceLine(line, { policy: PLAIN_POLICY, pricing })
  expect(knownPrice(priced)).toBe(truePrice)
  // A known 0 differs from the missing record price and is offered; an unknown price never is.
  expect(pricesToSync([priced])).toHaveLength(truePrice === undefined ? 0 : 1)
})

it.each([
  ['without', {}, {}],
  ['with', { price: 0 }, { price: 0, discount: 100, truePrice: 0 }],
])('sends a saved line that came %s a price back like that', (_, sent, prices) => {
  const saved = toPurchaseDetail({ orderGood: [{ goodId: 1, unitQuantity: 2, ...sent }] })
  const [line] = linesOfOrder(saved.orderGood, [], PLAIN_POLICY).map(toSentLine)
  const { price, discount, truePrice } = line ?? {}
  // toEqual takes a key that is undefined for a missing one, so the empty expectation means that
  // none of the three prices was sent.
  expect({ price, discount, truePrice }).toEqual(prices)
})

it.each([
  ['what was paid last', [100, 90], [100, 90, 90]],
  ['it to the cent', [200, 133.33], [133.33, 100, 133.33]],
  ['the price of the record less his discount, if never bought from him', [], [120, 95, 114]],
])('claims %s for goods that go back', (_, [supplierPrice, supplierTruePrice], claimed) => {
  const row = sampleLine({ quantity: 0, factoryPrice: 120 })
  // A supplierTruePrice makes a return skip the 95% terms. 133.33 is 66.665% of 200, so it is
  // claimed as a full price at 100 and not as a rounded percentage. Without it, the record's 120
  // at 95% gives 114.
  const offered = { ...row, supplierPrice, supplierTruePrice }
  const pricing = supplierPricing({ discount: 95, usesLastPrice: false, isReturn: true })
  const line = priceLine(offered, { policy: PLAIN_POLICY, pricing })
  expect([line.price, line.discount, line.truePrice]).toEqual(claimed)
})

it.each([
  ['a twelfth of 60.00 less his 5%', 4.75, [5, 95]],
  ['a twelfth of 60.00', 5, [5, 100]],
])('a piece of a carton that cost %s is no new purchase price', (_, paidPrice, figures) => {
  // The figures match the pairs that usual proposes for a record price of 5: 5 at 95% is 4.75, and
  // 5 at 100% is 5.
  const piece = sampleLine({ quantity: 0, factoryPrice: 5, paidPrice })
  const pricing = supplierPricing({ discount: 95, usesLastPrice: false, isReturn: true })
  const line = priceLine(piece, { policy: PLAIN_POLICY, pricing })
  expect([line.price, line.discount]).toEqual(figures)
  // The paidPrice alone keeps the line out. By its amount, 4.75 against a record of 5 would be
  // offered.
  expect(pricesToSync([line])).toEqual([])
})

it("without a supplier's prices keeps the goods' own, and none of the former supplier", () => {
  const line = { ...sampleLine(), thisFactoryPrice: 6, supplierPrice: 4, supplierTruePrice: 3 }
  // The offers are spread over the line, so the supplier's prices must be present as undefined to
  // wipe the old ones, while thisFactoryPrice must be absent to survive.
  expect({ ...line, ...supplierOffers([])(line) }).toMatchObject({
    thisFactoryPrice: 6,
    supplierPrice: undefined,
    supplierTruePrice: undefined,
  })
})

/** The goods cost 12 by their record, and the first supplier has last taken 11, less 5%. */
it.each([
  ['that the first supplier took', 11, [undefined], 12],
  ['that the first supplier took after discount', 10.45, [undefined], 12],
  ['that was typed', 10, [undefined], 10],
  ['that was typed, and is what the next one took', 10, [10], 10],
  ['that was kept once, for a supplier between', 11, [undefined, undefined], 12],
])('a price %s is refreshed for the next supplier', (_, price, nextLastPrices, refreshed) => {
  // Both figures count as the supplier's, so a line at 11 or 10.45 is marked with
  // formerSupplierPrice and falls back to 12. The mark is judged by the offers before the change,
  // which is why a typed 10 stays though the next supplier also took 10. Over two changes the mark
  // itself carries the 11 along.
  const first = { supplierPrice: 11, supplierTruePrice: 10.45 }
  const line = nextLastPrices.reduce<ReturnType<typeof sampleLine>>(
    (line, supplierPrice) => ({
      ...line,
      ...supplierOffers([{ goodId: 1, unitId: line.unitId, supplierPrice }])(line),
    }),
    { ...sampleLine({ quantity: 1, price, factoryPrice: 12 }), ...first },
  )
  const pricing = supplierPricing({ discount: 100, usesLastPrice: false })
  expect(priceLine(line, { policy: PLAIN_POLICY, pricing }).price).toBe(refreshed)
})

it("gives goods without units their supplier's price, however these are named", () => {
  // The reply names a missing unit null and the line names it -1; unitKeyOf has to bring both to
  // one key.
  const offersOf = supplierOffers([{ goodId: 1, unitId: null, supplierPrice: 4 }])
  expect(offersOf(sampleLine({ unitId: -1 }))).toMatchObject({ supplierPrice: 4 })
})

it('offers the former price to go back to, where the goods have no purchase price', () => {
  const pricing = supplierPricing({ discount: 100, usesLastPrice: false })
  const line = { ...sampleLine({ price: 7, factoryPrice: undefined }), supplierPrice: 4 }
  // The second choice carries the note formerPrice: 7, as there is no record price to return to.
  // Applied with the price of 4, it keeps 7 as the first choice.
  const [, last] = pricing.choices?.(line, 'price') ?? []
  const choices = pricing.choices?.({ ...line, ...last?.notes, price: 4 }, 'price')
  expect(choices?.map(({ value }) => value)).toEqual([7, 4])
})

it.each([
  ['at the price of the record, before his discount', 6, 5.7, [6]],
  ['at the price of the record, after his discount', 6.32, 6, []],
  ['at another price', 5, 5, [5]],
])('offers the purchase price of a line charged %s', (_, price, truePrice, offered) => {
  // The comparison uses the price after discount, but the one before it is offered: 5.7 differs
  // from 6, so 6 is offered, while 6.32 brought down to 6 offers nothing.
  const line = sampleLine({ price, truePrice, factoryPrice: 6 })
  expect(pricesToSync([line]).map((goods) => goods.price)).toEqual(offered)
})
