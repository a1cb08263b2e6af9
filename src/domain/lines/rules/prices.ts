import { calcDetailDiscount, calcDetailTruePrice } from '@/foundation/core/numbers/decimal'
import { groupBy } from '@/foundation/core/collections/collections'
import {
  cut,
  product,
  quotient,
  roundHalfUp,
  sum,
  sumBy,
  toNumber,
} from '@/foundation/core/numbers/exact'
import { agreedFigures } from './entry'
import { amountPlaces, isFreeGift, isPicked, lineAmount } from './lines'
import type { LinePolicy, LinePricing, UsualPrice } from './policy'
import { atGoodsPrice } from './scaleLabels'
import type { Figure, OrderLine, TradeType } from './types'

/** A document's policy with the pricing for its present party. A line store is one. */
interface Priced {
  policy: LinePolicy
  pricing?: LinePricing
}

/**
 * The lines, with what one main unit of their goods has cost where that was `paid` before: every other
 * unit then starts at that.
 */
export function withPaidPrices(
  lines: readonly OrderLine[],
  isPaid: (line: OrderLine) => boolean,
): OrderLine[] {
  const paid = groupBy(
    lines.filter((line) => !line.isUnpriced && isPaid(line)),
    (line) => line.goodsSn,
  )
  return lines.map((line) => {
    const own = paid.get(line.goodsSn)
    if (!own) return line
    const amount = sumBy(own, ({ truePrice, quantity }) => product(truePrice, quantity))
    const mainUnits = sumBy(own, ({ quantity, rate }) => product(quantity, rate))
    return { ...line, paidPrice: toNumber(quotient(amount, mainUnits)) }
  })
}

/** More than was paid is never given back, so the price is cut. Far places only come of a division. */
export const pricePaid = (
  paidPrice: number,
  { rate }: Pick<OrderLine, 'rate'>,
  { pricePrecision }: LinePolicy,
) => cut(roundHalfUp(product(paidPrice, rate), pricePrecision + 4), pricePrecision)

/** A party's last price with its discount, unless that is rounded and comes to something else. */
export function lastPaid(price = 0, truePrice = 0): UsualPrice {
  const discount = calcDetailDiscount(truePrice, price)
  return calcDetailTruePrice(price, discount) === truePrice
    ? { price, discount }
    : { price: truePrice, discount: 100 }
}

/** Sets price, discount and true price from the prices on offer that the line carries. */
export function priceLine(line: OrderLine, { policy, pricing }: Priced): OrderLine {
  if (line.paidPrice !== undefined && !isPicked(line) && line.type === policy.newLineType) {
    const truePrice = pricePaid(line.paidPrice, line, policy)
    return withAgreedPrice({ ...line, truePrice, notRefreshPrice: true }, { policy, pricing })
  }
  const quoted = pricing?.quote(line)
  if (!quoted) return line
  const price = roundHalfUp(quoted.price, policy.pricePrecision)
  const truePrice = calcDetailTruePrice(price, quoted.discount, policy.pricePrecision)
  const fresh = {
    ...line,
    price,
    discount: quoted.discount,
    truePrice,
    isUnpriced: quoted.price === undefined,
    notRefreshPrice: false,
  }
  return line.labels ? atGoodsPrice(fresh, price, policy) : fresh
}

/**
 * The type that says what a line costs among those of its SKU. Goods that go out for their like cost
 * what that comes back for, so a faulty piece is replaced for nothing.
 */
const pricedAs = (line: OrderLine, lines: readonly OrderLine[], { newLineType }: LinePolicy) =>
  lines.some((other) => isPicked(other) && other.type === newLineType) ? newLineType : line.type

/** As `priceLine`, for one among these lines of its SKU. */
export function priceAmong(line: OrderLine, lines: readonly OrderLine[], priced: Priced) {
  const type = pricedAs(line, lines, priced.policy)
  return { ...priceLine({ ...line, type }, priced), type: line.type }
}

/**
 * A SKU's lines after a change. One that was switched between coming back and going out, or whose like
 * comes back no more, costs what it does as such, unless its price was typed.
 */
export function pricedByType(
  before: readonly OrderLine[],
  after: readonly OrderLine[],
  priced: Priced,
): OrderLine[] {
  return after.map((line) => {
    const old = before.find(({ timeStamp }) => timeStamp === line.timeStamp) ?? line
    const former = pricedAs(old, before, priced.policy)
    const present = pricedAs(line, after, priced.policy)
    if (present === former) return line
    const anew = (type: TradeType) => priceLine({ ...line, quantity: 0, type }, priced)
    if (isPicked(line) && anew(former).truePrice !== line.truePrice) return line
    return { ...anew(present), quantity: line.quantity, type: line.type }
  })
}

/** The line at the true price that it has, which was agreed elsewhere. A gift keeps its prices. */
export function withAgreedPrice(line: OrderLine, { policy, pricing }: Priced): OrderLine {
  if (isFreeGift(line, policy)) return line
  const usual = (pricing?.usual?.(line) ?? []).map(({ price, discount }) => ({
    price: roundHalfUp(price, policy.pricePrecision),
    discount,
  }))
  return { ...line, ...agreedFigures(line.truePrice, usual, policy) }
}

export function isLessLimitPrice(line: OrderLine, { policy, pricing }: Priced): boolean {
  const floor = pricing?.floorOf?.(line)
  if (floor === undefined || isFreeGift(line, policy)) return false
  const lowest = roundHalfUp(floor, policy.pricePrecision)
  if (line.truePrice >= lowest || !line.labels) return line.truePrice < lowest
  // The document's coarser quantity can make a label's price look lower than it is.
  const weight = sum([line.quantity, -line.labels.quantity, line.labels.weight])
  return lineAmount(line, policy) < roundHalfUp(product(lowest, weight), amountPlaces(policy))
}

/** The known prices that a line's price or true price can be set to. */
export function priceChoices(line: OrderLine, figure: Figure, { policy, pricing }: Priced) {
  return (pricing?.choices?.(line, figure) ?? []).flatMap(({ value, ...choice }) =>
    value === undefined ? [] : { ...choice, value: roundHalfUp(value, policy.pricePrecision) },
  )
}
