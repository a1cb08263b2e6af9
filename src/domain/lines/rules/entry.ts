import { calcDetailDiscount, calcDetailTruePrice } from '@/foundation/core/numbers/decimal'
import {
  cut,
  type Numeric,
  parseBig,
  product,
  quotient,
  roundHalfUp,
  toBig,
} from '@/foundation/core/numbers/exact'
import { checkLimits } from './limits'
import { amountPlaces, isFreeGift } from './lines'
import { GOODS_MAX_NUMBER, type LinePolicy, type UsualPrice } from './policy'
import { type Figure, isRefusal, type OrderLine, type Refusal } from './types'

type EntryRule = (line: OrderLine, typed: Numeric, policy: LinePolicy) => OrderLine | Refusal

const { PRICE, AMOUNT } = GOODS_MAX_NUMBER

export const GIFT_HAS_NO_PRICE: Refusal = {
  message: '商品已标记为赠品，不支持编辑价格',
  isToast: true,
}

/** Typed figures are cut, lose their sign and stop at their limit without a word. */
function readFigure(typed: Numeric, places: number, limit = Infinity): number {
  return Math.min(cut(toBig(typed).abs(), places), limit)
}

/** Unless the document gives goods away by it, a typed 0 reads as "no discount". */
const readDiscount = (typed: Numeric, { keepsZeroDiscount }: LinePolicy): number =>
  readFigure(typed, 2) || (keepsZeroDiscount ? 0 : 100)

/** An agreed true price of 133.33 is 66.67% of 200, but that comes to 133.34: it needs a change. */
function priced(line: OrderLine, price: number, discount: number, policy: LinePolicy): OrderLine {
  if (price === line.price && discount === line.discount) return line
  const truePrice = calcDetailTruePrice(price, discount, policy.pricePrecision)
  return { ...line, price, discount, truePrice }
}

/** The price of which a discount above 0 makes this true price. */
const priceBefore = (discount: number, truePrice: number, places: number) =>
  roundHalfUp(quotient(product(truePrice, 100), discount), places)

function withTruePrice(
  line: OrderLine,
  truePrice: number,
  discount: number,
  policy: LinePolicy,
): OrderLine | Refusal {
  // No percentage of a price of 0 gives a true price, so there the price has to follow.
  if (policy.followsTruePrice === 'discount' && line.price > 0) {
    return { ...line, truePrice, discount }
  }
  if (line.discount === 0) {
    return { message: `折扣为0时无法算出${policy.texts.price}，请先修改折扣` }
  }
  return { ...line, truePrice, price: priceBefore(line.discount, truePrice, policy.pricePrecision) }
}

const RULES: Record<Figure, EntryRule> = {
  price: (line, typed, policy) =>
    priced(line, readFigure(typed, policy.pricePrecision, PRICE), line.discount, policy),

  discount: (line, typed, policy) =>
    line.isUnpriced
      ? { message: `请先输入${policy.texts.price}`, isToast: true }
      : priced(line, line.price, readDiscount(typed, policy), policy),

  truePrice(line, typed, policy) {
    const truePrice = readFigure(typed, policy.pricePrecision, PRICE)
    return withTruePrice(line, truePrice, calcDetailDiscount(truePrice, line.price), policy)
  },

  // An amount only sets the price: 100 for 3 pieces gives 33.33, and the line counts 99.99.
  trueAmount(line, typed, policy) {
    if (line.quantity === 0) return { message: '请先输入数量', isToast: true }
    const places = amountPlaces(policy)
    const amount = readFigure(typed, places, AMOUNT)
    const fullAmount = roundHalfUp(product(line.price, line.quantity), places)
    const truePrice = roundHalfUp(quotient(amount, line.quantity), policy.pricePrecision)
    return withTruePrice(line, truePrice, calcDetailDiscount(amount, fullAmount), policy)
  },
}

/** Whether the user's rights let her change the figure. */
export function mayEnter(figure: Figure, policy: LinePolicy): boolean {
  if (!policy.pricing) return false
  if (figure === 'price') return policy.mayChangePrice
  const changesPrice = figure !== 'discount' && policy.followsTruePrice === 'price'
  return policy.mayChangeDiscount && (policy.mayChangePrice || !changesPrice)
}

/** Takes one typed figure and works out the others. */
export function enterFigure(
  line: OrderLine,
  figure: Figure,
  typed: Numeric,
  policy: LinePolicy,
): OrderLine | Refusal {
  if (isFreeGift(line, policy)) return GIFT_HAS_NO_PRICE
  // Of a price that nobody told, any other figure would make one up.
  if (!mayEnter(figure, policy) || (line.isUnpriced && !policy.mayChangePrice))
    return { message: '没有修改价格的权限，请联系管理员授权' }
  const outcome = RULES[figure](line, typed, policy)
  if (isRefusal(outcome)) return outcome
  return checkLimits(outcome, policy) ?? { ...outcome, isUnpriced: undefined }
}

/**
 * The one way in which a price that was agreed elsewhere, after discount, becomes a line's: as if it
 * had been typed there, beside the party's own discount. A new line starts at the last price less the
 * discount, and so costs what was agreed. `usual` is what the party may pay as things stand, with its
 * own discount in the last place.
 */
export function agreedFigures(
  truePrice: number,
  usual: readonly UsualPrice[],
  { pricePrecision }: Pick<LinePolicy, 'pricePrecision'>,
): Pick<OrderLine, 'price' | 'discount' | 'truePrice'> {
  const fitting = usual.find(
    ({ price, discount }) => calcDetailTruePrice(price, discount, pricePrecision) === truePrice,
  )
  if (fitting) return { ...fitting, truePrice }
  const own = usual[usual.length - 1]?.discount
  // Of no price does a discount of 0 make anything.
  if (!own) return { price: truePrice, discount: 100, truePrice }
  return { price: priceBefore(own, truePrice, pricePrecision), discount: own, truePrice }
}

export type CommonPrice = Partial<Pick<OrderLine, 'price' | 'discount'>>

/**
 * The line with a price and a discount, as if both had been typed there. A gift keeps its own, and an
 * unknown price is no 0 for want of another.
 */
export function withCommonPrice(
  line: OrderLine,
  typed: CommonPrice,
  policy: LinePolicy,
): OrderLine {
  const isTold = !line.isUnpriced || (policy.mayChangePrice && parseBig(typed.price))
  if (isFreeGift(line, policy) || !isTold) return line
  const price = mayEnter('price', policy)
    ? readFigure(typed.price, policy.pricePrecision, PRICE)
    : line.price
  const discount = mayEnter('discount', policy)
    ? readDiscount(typed.discount, policy)
    : line.discount
  return priced({ ...line, isUnpriced: undefined }, price, discount, policy)
}

/**
 * A discount of 0 for the whole order changes nothing. Gifts take another one too, so that it holds
 * when their mark is taken off again.
 */
export function withOrderDiscount(line: OrderLine, typed: Numeric, policy: LinePolicy) {
  const isPassedOver = policy.keepsZeroDiscount && line.discount === 0
  if (isPassedOver || cut(typed, 2) <= 0) return line
  return enterFigure(line, 'discount', typed, { ...policy, isSaleSetGift: false })
}
