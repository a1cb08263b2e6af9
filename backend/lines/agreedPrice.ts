import { divide, multiply, pricePrecisionOf } from '../books/amounts'
import {
  type ClientRow,
  clientPointDiscount,
  defaultDiscountOf,
  pointRuleOf,
} from '../books/clients'
import type { Database } from '../frame/database'
import { clientPriceRows } from './offers'

/** The discount that a true price stands for, as orders tell it. */
export const percentOf = (price: number, truePrice: number) =>
  price ? divide(multiply(truePrice, 100), price, 2) : 100

interface PriceTerms {
  /** The percentage that this client or supplier always has. */
  discount: number
  /** What the unit may cost before that, the likeliest first. */
  usualPrices: (number | null | undefined)[]
  /** A promotion holds only while it comes to just what was agreed. */
  promotion?: { price: number; discount: number }
}

/**
 * A price that was agreed after discount, as a line keeps it. The next order starts at the line's
 * price and takes the discount off again, so the two must come to what was agreed.
 */
export function agreedPrice(db: Database, truePrice: number, terms: PriceTerms) {
  const places = pricePrecisionOf(db)
  const comesToIt = (price: number, discount: number) =>
    multiply(multiply(price, discount, 12), 0.01, places) === truePrice
  const { promotion, usualPrices } = terms
  // A flash price is no percentage, so the discount that is told of it may miss it by a cent.
  const isPromoted =
    promotion &&
    (comesToIt(promotion.price, promotion.discount) ||
      percentOf(promotion.price, truePrice) === promotion.discount)
  if (isPromoted) return { ...promotion, truePrice }
  // With goods for nothing, no price comes to anything.
  const discount = terms.discount || 100
  const usual = usualPrices.find((price) => price && comesToIt(price, discount))
  return { price: usual ?? divide(multiply(truePrice, 100), discount, places), discount, truePrice }
}

/** "What a client pays" in docs/cloud.md, for units of these SKUs. Nobody in particular has no discount. */
export function clientPriceTerms(db: Database, client: ClientRow | undefined, goodsIds: number[]) {
  const rows = client ? clientPriceRows(db, client, goodsIds) : []
  const takesPointDiscount = Boolean(pointRuleOf(db, client)?.discountState)
  return (unit: { goodsSn: string; unitId: number; truePrice: number }): PriceTerms => {
    const row = rows.find(
      ({ goodsSn, unitId }) => goodsSn === unit.goodsSn && unitId === unit.unitId,
    )
    const isShops = [row?.tradePrice, row?.clientItemPrice].includes(unit.truePrice)
    if (!client || !row || isShops) return { discount: 100, usualPrices: [] }
    const pointDiscount = row.clientPointState === 1 ? clientPointDiscount(db, client) : 100
    return {
      discount: takesPointDiscount ? pointDiscount : defaultDiscountOf(db, client),
      usualPrices: [row.clientPrice, row.clientItemPrice, row.tradePrice],
    }
  }
}
