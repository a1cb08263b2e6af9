/*
 * Checks what one typed figure does to the rest of a line, and how agreed prices, common prices
 * and limits build on the same rules. Tables of cases run through small helpers that reduce a line
 * to its figures or a refusal to its message. The expected numbers rest on the sample line, which
 * costs 10 without discount for a quantity of 1.
 */
import { describe, expect, it } from 'vitest'
import { agreedFigures, enterFigure, mayEnter, withCommonPrice } from './entry'
import { checkGoodsQuantityLimit, describeLimitReport } from './limits'
import { knownPrice, lineAmount } from './lines'
import { CLASSIC, GOODS_MAX_NUMBER, type LinePolicy } from './policy'
import { SAMPLE_POLICY, sampleLine } from './sampleGoods'
import { type Figure, isRefusal, type OrderLine } from './types'

const { NINTH, PRICE, AMOUNT } = GOODS_MAX_NUMBER
/**
 * Here a typed true price or amount leaves the discount alone and recalculates the price before
 * it.
 */
const priceFollows: LinePolicy = { ...SAMPLE_POLICY, followsTruePrice: 'price' }

/** Price, discount, true price and amount, or the refusal's message. */
function enter(line: Partial<OrderLine>, figure: Figure, typed: string, policy = SAMPLE_POLICY) {
  const outcome = enterFigure(sampleLine(line), figure, typed, policy)
  if (isRefusal(outcome)) return outcome.message
  return [outcome.price, outcome.discount, outcome.truePrice, lineAmount(outcome, policy)]
}

type Case = [Partial<OrderLine>, Figure, string, number[] | string]

describe('a typed figure', () => {
  // Both 2.3 × 95% and 3.8 × 0.575 come to exactly 2.185 and must round up to 2.19, which binary
  // fractions could miss. A typed price above its limit is lowered to it silently, but a result
  // that passes a limit is refused: the highest price at a discount of 120 gives a true price that
  // is too high.
  it.each<Case>([
    [{ price: 2.3 }, 'discount', '95', [2.3, 95, 2.19, 2.19]],
    [{ quantity: 0.575 }, 'price', '3.80', [3.8, 100, 3.8, 2.19]],
    [{}, 'price', '1.999', [1.99, 100, 1.99, 1.99]],
    [{}, 'price', 'abc', [0, 100, 0, 0]],
    [{}, 'price', '1e12', [PRICE, 100, PRICE, PRICE]],
    [{ discount: 80 }, 'discount', '0', [10, 100, 10, 10]],
    [{ discount: 80 }, 'discount', '', [10, 100, 10, 10]],
    [{}, 'discount', '120.567', [10, 120.56, 12.06, 12.06]],
    [
      { price: 200, discount: 66.67, truePrice: 133.33 },
      'discount',
      '66.67',
      [200, 66.67, 133.33, 133.33],
    ],
    [{}, 'truePrice', '7.5', [10, 75, 7.5, 7.5]],
    [{}, 'truePrice', '0', [10, 0, 0, 0]],
    [{ price: 0 }, 'truePrice', '5', [5, 100, 5, 5]],
    [{ price: 40, quantity: 3 }, 'trueAmount', '100', [40, 83.33, 33.33, 99.99]],
    [{ quantity: 0 }, 'trueAmount', '100', '请先输入数量'],
    [{ discount: 120 }, 'price', `${PRICE}`, `折后价不可大于${PRICE}`],
    [{ quantity: 1000 }, 'price', `${PRICE}`, `折后金额不可大于${AMOUNT}`],
    [{}, 'trueAmount', `${AMOUNT}`, `折后价不可大于${PRICE}`],
  ])('on %j, %s "%s" gives %j', (line, figure, typed, expected) => {
    expect(enter(line, figure, typed)).toEqual(expected)
  })

  // The price is worked back from the discount: 6 × 100 / 80 gives 7.5. At 50 the highest true
  // price would need twice the highest price, and at 0 there is nothing to divide by.
  it.each<Case>([
    [{ discount: 80 }, 'truePrice', '6', [7.5, 80, 6, 6]],
    [{ discount: 50, quantity: 3 }, 'trueAmount', '100', [66.66, 50, 33.33, 99.99]],
    [{ discount: 50 }, 'truePrice', `${PRICE}`, `销售价不可大于${PRICE}`],
    [{ discount: 0 }, 'truePrice', '6', '折扣为0时无法算出销售价，请先修改折扣'],
  ])('where the discount stays: on %j, %s "%s" gives %j', (line, figure, typed, expected) => {
    expect(enter(line, figure, typed, priceFollows)).toEqual(expected)
  })

  // A typed price of 0 counts as told, unlike the 0 that an unpriced line carries. An amount of 5
  // works too: with no price above 0 to take a percentage of, the price follows at the line's
  // discount of 100.
  it.each<[Figure, string, LinePolicy, number | string | undefined]>([
    ['price', '0', SAMPLE_POLICY, 0],
    ['trueAmount', '5', SAMPLE_POLICY, 5],
    ['discount', '90', SAMPLE_POLICY, '请先输入销售价'],
    ['truePrice', '5', { ...SAMPLE_POLICY, mayChangePrice: false }, '没有修改价格的权限'],
  ])('makes an unknown price known: %s "%s"', (figure, typed, policy, expected) => {
    const line = sampleLine({ price: 0, truePrice: 0, isUnpriced: true })
    const outcome = enterFigure(line, figure, typed, policy)
    const told = isRefusal(outcome) ? outcome.message : knownPrice(outcome)
    expect(told).toEqual(
      typeof expected === 'string' ? expect.stringContaining(expected) : expected,
    )
  })

  it('is refused on a gift only where gifts are marked', () => {
    const marksGifts = { ...SAMPLE_POLICY, isSaleSetGift: true }
    expect(enter({ isGift: 1 }, 'price', '5', marksGifts)).toBe('商品已标记为赠品，不支持编辑价格')
    // Without marked gifts the flag on the line has no effect, and the price is taken as usual.
    expect(enter({ isGift: 1 }, 'price', '5')).toEqual([5, 100, 5, 5])
  })

  it('needs the price right too where it changes the price', () => {
    const figures: Figure[] = ['price', 'discount', 'truePrice', 'trueAmount']
    const allowed = (policy: LinePolicy) => figures.filter((figure) => mayEnter(figure, policy))
    expect(allowed({ ...SAMPLE_POLICY, mayChangePrice: false })).toEqual(figures.slice(1))
    // True price and amount would move the price here, so only the discount is left without the
    // price right.
    expect(allowed({ ...priceFollows, mayChangePrice: false })).toEqual(['discount'])
    expect(enter({}, 'discount', '90', { ...SAMPLE_POLICY, mayChangeDiscount: false })).toMatch(
      '权限',
    )
  })
})

// Each case gives the agreed true price, then the usual prices with the party's own discount last.
// 6.5 at 95 is 6.175, rounded to 6.18, so the usual price fits. For 5 nothing fits, and 5 × 100 /
// 95 gives 5.26.
it.each<[string, number, [number, number][], number[]]>([
  ['the usual price, where her discount gives it', 6.18, [[6.5, 95]], [6.5, 95, 6.18]],
  ['a price of its own beside her discount', 5, [[6.5, 95]], [5.26, 95, 5]],
  [
    'a passing discount that gives it',
    5.2,
    [
      [6.5, 80],
      [6.5, 95],
    ],
    [6.5, 80, 5.2],
  ],
  [
    'no passing discount that does not',
    5,
    [
      [6.5, 80],
      [6.5, 95],
    ],
    [5.26, 95, 5],
  ],
  ['itself without a discount', 5, [[6.5, 100]], [5, 100, 5]],
  ['itself where a discount of 0 gives all away', 5, [[6.5, 0]], [5, 100, 5]],
  ['nothing where it is free', 0, [[6.5, 95]], [0, 95, 0]],
])('an agreed price becomes %s', (_what, agreed, usual, expected) => {
  const prices = usual.map(([price, discount]) => ({ price, discount }))
  const { price, discount, truePrice } = agreedFigures(agreed, prices, SAMPLE_POLICY)
  expect([price, discount, truePrice]).toEqual(expected)
})

const fixedPrice = { ...SAMPLE_POLICY, mayChangePrice: false }

// A missing discount reads as 100, but as 0 under the classic policy, where it gives the line
// away. Without the price right the line keeps its 8 and takes only the discount. A discount alone
// leaves an unpriced line untouched, while a price of 0 makes it known.
it.each([
  [{}, { price: 5.559, discount: 50.009 }, SAMPLE_POLICY, [5.55, 50, 2.78]],
  [{}, { price: 5 }, SAMPLE_POLICY, [5, 100, 5]],
  [{}, { price: 5 }, { ...SAMPLE_POLICY, ...CLASSIC }, [5, 0, 0]],
  [{ price: 8 }, { price: 5, discount: 50 }, fixedPrice, [8, 50, 4]],
  [{ isGift: 1 }, { price: 5 }, { ...SAMPLE_POLICY, isSaleSetGift: true }, [10, 100, 10]],
  [{ isUnpriced: true }, { discount: 50 }, SAMPLE_POLICY, [10, 100, undefined]],
  [{ isUnpriced: true }, { price: 0, discount: 50 }, SAMPLE_POLICY, [0, 50, 0]],
] satisfies [Partial<OrderLine>, object, LinePolicy, (number | undefined)[]][])(
  'gives the line %j the common price %j',
  (line, typed, policy, expected) => {
    const priced = withCommonPrice(sampleLine(line), typed, policy)
    expect([priced.price, priced.discount, knownPrice(priced)]).toEqual(expected)
  },
)

// The first row passes two limits but is listed only for its quantity. The second sits exactly on
// the quantity limit, which is allowed, and at 10 apiece its amount of 9,999,999,990 still fits.
it('reports each row under the first limit that it passes', () => {
  const lines = [
    { quantity: NINTH + 1, price: PRICE + 1 },
    { quantity: NINTH },
    { price: PRICE + 1 },
  ]
  const report = checkGoodsQuantityLimit(lines.map(sampleLine), SAMPLE_POLICY)
  expect(describeLimitReport(report, SAMPLE_POLICY)).toBe(
    `第1行数量不可大于${NINTH}；第3行销售价不可大于${PRICE}`,
  )
})
