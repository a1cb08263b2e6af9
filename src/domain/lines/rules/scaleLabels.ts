import { calcDetailDiscount, calcDetailTruePrice } from '@/foundation/core/numbers/decimal'
import { add, product, quotient, roundHalfUp, toBig } from '@/foundation/core/numbers/exact'
import { amountPlaces } from './lines'
import type { LinePolicy } from './policy'
import type { OrderLine, ScaleLabels } from './types'

/** What the labels say, and the goods' price for whatever the line holds beyond them. */
export function labelledPrice(labels: ScaleLabels, quantity: number, policy: LinePolicy): number {
  const whole = Math.max(quantity, labels.quantity)
  const beyond = product(toBig(whole).minus(labels.quantity), labels.goodsPrice)
  const worth = roundHalfUp(beyond.plus(labels.amount), amountPlaces(policy))
  const isUsual = roundHalfUp(product(labels.goodsPrice, whole), amountPlaces(policy)) === worth
  return isUsual ? labels.goodsPrice : roundHalfUp(quotient(worth, whole), policy.pricePrecision)
}

/** Whether the line's price comes from its labels. One that was typed since holds instead. */
export const followsLabels = (
  line: OrderLine,
  policy: LinePolicy,
): line is OrderLine & { labels: ScaleLabels } =>
  line.labels !== undefined && line.price === labelledPrice(line.labels, line.quantity, policy)

/** The line at this price of its goods, less its discount. Its labels hold whatever the goods cost. */
export function atGoodsPrice(line: OrderLine, goodsPrice: number, policy: LinePolicy): OrderLine {
  const { quantity, discount } = line
  const labels = line.labels && { ...line.labels, goodsPrice }
  const price = labels ? labelledPrice(labels, quantity, policy) : goodsPrice
  const truePrice = calcDetailTruePrice(price, discount, policy.pricePrecision)
  return { ...line, labels, price, truePrice }
}

export function withoutLabels(line: OrderLine, policy: LinePolicy): OrderLine {
  const plain = { ...line, labels: undefined }
  return followsLabels(line, policy) ? atGoodsPrice(plain, line.labels.goodsPrice, policy) : plain
}

/** A line keeps its price, but what is added to its labels costs what the goods do. */
export function withQuantity(line: OrderLine, quantity: number, policy: LinePolicy): OrderLine {
  const changed = { ...line, quantity }
  if (!followsLabels(line, policy)) return changed
  if (quantity === 0) return { ...withoutLabels(line, policy), quantity }
  const priced = atGoodsPrice(changed, line.labels.goodsPrice, policy)
  return priced.price === line.price ? changed : priced
}

/** Those of a line with those that join it. */
export function labelsTogether(line: OrderLine, added: ScaleLabels): ScaleLabels {
  const own = line.labels ?? { amount: 0, quantity: 0, weight: 0, goodsPrice: line.price }
  return {
    amount: add(own.amount, added.amount),
    quantity: add(own.quantity, added.quantity),
    weight: add(own.weight, added.weight),
    goodsPrice: own.goodsPrice,
  }
}

/** What the line costs with labels that join it. A price that was typed holds for all it had before. */
export function priceWithLabels(line: OrderLine, added: ScaleLabels, policy: LinePolicy): number {
  const labels = followsLabels(line, policy)
    ? labelsTogether(line, added)
    : { ...added, goodsPrice: line.price }
  return labelledPrice(labels, add(line.quantity, added.quantity), policy)
}

/**
 * The line as it is booked: the party's next line starts at the price before discount, which is the
 * goods' own then. Who may give no discount leaves the price that the labels came to.
 */
export function asBooked(line: OrderLine, policy: LinePolicy): OrderLine {
  if (!policy.mayChangeDiscount || !followsLabels(line, policy)) return line
  const { goodsPrice: price } = line.labels
  if (price === 0 || price === line.price) return line
  return { ...line, price, discount: calcDetailDiscount(line.truePrice, price) }
}
