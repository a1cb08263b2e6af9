import { PRICE_RIGHTS } from '@/features/purchases/kinds'
import { multiply, placesOfPrice } from '../books/amounts'
import type { CheckedLine } from '../documents/orderLines'
import type { Call } from '../frame/area'
import { refuse } from '../frame/replies'
import type { PurchaseKind } from './kinds'

// A request does not say whether a figure was typed. It counts as typed when neither the goods'
// record, nor a supplier, nor any order has it.

const BOUGHT_LINES = `documentLines CROSS JOIN documents ON documents.id = documentId
  WHERE +kind IN ('purchase', 'purchaseReturn') AND goodsId = :goodsId AND unitId = :unitId`

const KNOWN_PRICE = `
  SELECT 1 WHERE :price IN (
    SELECT round(coalesce(factoryPrice, 0), :places) FROM goodsUnits WHERE goodsId = :goodsId AND unitId = :unitId
    UNION SELECT price FROM ${BOUGHT_LINES} AND NOT isDerived)`

const KNOWN_DISCOUNT = `
  SELECT 1 WHERE :follows AND :discount IN (
      SELECT 100 UNION SELECT discount FROM suppliers UNION SELECT discount FROM ${BOUGHT_LINES})
    OR :truePrice IN (SELECT truePrice FROM ${BOUGHT_LINES})`

/** The lines as they may be booked. Refuses prices that the user may not set. */
export function withAllowedPrices(
  { db, user }: Call,
  kind: PurchaseKind,
  lines: CheckedLine[],
): CheckedLine[] {
  const rights = PRICE_RIGHTS[kind]
  return lines.map((line) => {
    const { goodsId, unitId, price, discount, truePrice, goods } = line
    const follows =
      truePrice === multiply(multiply(price, 0.01, 12), discount, placesOfPrice(db, truePrice))
    const isKnownPrice = (figure: number) =>
      db.get(KNOWN_PRICE, { goodsId, unitId, price: figure, places: placesOfPrice(db, figure) })
    const isKnown = user.can(rights.price) || isKnownPrice(price)
    const isKnownDiscount = () =>
      db.get(KNOWN_DISCOUNT, { goodsId, unitId, discount, truePrice, follows })
    // An agreed price is kept as the one that the supplier's discount turns into it.
    const isPriceAllowed = isKnown || (follows && isKnownPrice(truePrice) && isKnownDiscount())
    if (!isPriceAllowed || !(user.can(rights.discount) || isKnownDiscount()))
      refuse(`没有修改【${goods.name}】价格的权限`)
    return { ...line, isDerived: isKnown ? 0 : 1 }
  })
}
