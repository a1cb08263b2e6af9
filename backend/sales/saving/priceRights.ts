import { multiply, placesOfPrice } from '../../books/amounts'
import type { User } from '../../frame/area'
import type { Database } from '../../frame/database'
import { refuse } from '../../frame/replies'
import { readSetting } from '../../frame/settings'
import { DIRECTION } from '../../books/types'
import type { CheckedLine } from '../../documents/orderLines'

// A request does not say whether a figure was typed, copied from an order or kept from another
// client. So a figure counts as typed when the shop offers it to nobody and no order has it.

const SOLD_LINES = `documentLines JOIN documents ON documents.id = documentId
  WHERE +kind IN ('sale', 'saleReturn') AND goodsId = :goodsId AND unitId = :unitId`

type Unit = Pick<CheckedLine, 'goodsId' | 'unitId'>

/** At the places of the price that is looked for among them. */
function pricesOf(db: Database, sql: string, { goodsId, unitId }: Unit, sought: number): number[] {
  const places = placesOfPrice(db, sought)
  return db
    .all<{ price: number }>(sql, { goodsId, unitId })
    .map(({ price }) => multiply(price, 1, places))
}

const knownPrices = (db: Database, unit: Unit, sought: number) =>
  pricesOf(
    db,
    `SELECT salePrice AS price FROM goodsUnits WHERE goodsId = :goodsId AND unitId = :unitId
     UNION SELECT price FROM goodsClientPrices WHERE goodsId = :goodsId AND unitId = :unitId
     UNION SELECT price FROM ${SOLD_LINES} AND NOT isDerived`,
    unit,
    sought,
  )

/** What was quoted or sold after discount. */
const agreedPrices = (db: Database, unit: Unit, sought: number) =>
  pricesOf(
    db,
    `SELECT truePrice AS price FROM ${SOLD_LINES} AND NOT isGift
     UNION SELECT price FROM priceOrderLines
       WHERE goodsId = :goodsId AND unitId = :unitId AND isOffered`,
    unit,
    sought,
  )

type Discounted = Pick<CheckedLine, 'price' | 'discount' | 'truePrice'>

const OFFERED_DISCOUNTS = `
  SELECT 100 AS discount UNION SELECT discount FROM clients WHERE discount > 0
  UNION SELECT discount FROM clientItemPoints UNION SELECT defaultDiscount FROM pointRules
  UNION SELECT activityDiscount FROM activityGoods JOIN skus USING (spuId)
    WHERE skus.id = :goodsId AND unitId = :unitId`

const isDiscounted = (db: Database, { price, discount, truePrice }: Discounted) =>
  truePrice === multiply(multiply(price, 0.01, 12), discount, placesOfPrice(db, truePrice))

function isKnownDiscount(db: Database, line: CheckedLine): boolean {
  const { goodsId, unitId, discount, truePrice } = line
  const offered = `SELECT 1 WHERE :discount IN (${OFFERED_DISCOUNTS})`
  const sold = `SELECT 1 FROM ${SOLD_LINES} AND discount = :discount`
  const found = isDiscounted(db, line)
    ? (db.get(offered, { goodsId, unitId, discount }) ??
      db.get(sold, { goodsId, unitId, discount }))
    : db.get(`${sold} AND truePrice = :truePrice`, { goodsId, unitId, discount, truePrice })
  return found !== undefined
}

/** What was a gift comes back for nothing. */
const isGiftBack = (db: Database, { goodsId, unitId, truePrice, direction }: CheckedLine) =>
  direction === DIRECTION.in &&
  truePrice === 0 &&
  db.get(`SELECT 1 FROM ${SOLD_LINES} AND isGift`, { goodsId, unitId }) !== undefined

/** A scale's label carries its own price, whoever scans it. */
function readsScaleLabels(db: Database): boolean {
  return Number(readSetting<{ enable: number }>(db, 'electronicWeigher')?.enable) === 1
}

const PRICE_RIGHTS = {
  wholesaleOrder: [
    'wholesaleOrderChangePriceByUnitPrice',
    'wholesaleOrderChangePriceByDiscountAndTruePrice',
  ],
  wholesaleRejectOrder: [
    'wholesaleRejectOrderChangePriceByUnitPrice',
    'wholesaleRejectOrderChangePriceByDiscountAndTruePrice',
  ],
} as const

/** The lines as they may be booked. Refuses prices that the user may not set. */
export function withAllowedPrices(
  db: Database,
  lines: CheckedLine[],
  user: User,
  kind: keyof typeof PRICE_RIGHTS = 'wholesaleOrder',
): CheckedLine[] {
  const [byPrice, byDiscount] = PRICE_RIGHTS[kind]
  const mayDiscount = user.can(byDiscount)
  const maySetPrice = user.can(byPrice) || readsScaleLabels(db)

  function isKnownPrice({ price, ...unit }: CheckedLine): boolean {
    const prices = knownPrices(db, unit, price)
    // No discount on a price of 0 gives a true price, so there a typed one sets the price.
    return prices.includes(price) || (mayDiscount && prices.includes(0))
  }

  /** An agreed price is kept as the one that the client's own discount turns into it. */
  function isAgreedPrice(line: CheckedLine): boolean {
    const { truePrice } = line
    if (!isDiscounted(db, line) || !isKnownDiscount(db, line)) return false
    const prices = [...knownPrices(db, line, truePrice), ...agreedPrices(db, line, truePrice)]
    return prices.includes(truePrice)
  }

  return lines.map((line) => {
    const isKnown = maySetPrice || isKnownPrice(line)
    const isAllowed = (isKnown || isAgreedPrice(line)) && (mayDiscount || isKnownDiscount(db, line))
    if (!isAllowed && !isGiftBack(db, line))
      refuse(`没有修改【${line.goods.name}】价格的权限。如果它的售价刚有调整，请删除后重新添加`)
    return { ...line, isDerived: isKnown ? 0 : 1 }
  })
}

/** Whether a sale by this user would take a unit at this price after discount. */
export function maySellAt(
  db: Database,
  { goodsId, unitId }: Unit,
  price: number,
  user: Pick<User, 'can'>,
): boolean {
  if (PRICE_RIGHTS.wholesaleOrder.some((right) => user.can(right)) || readsScaleLabels(db)) {
    return true
  }
  if (agreedPrices(db, { goodsId, unitId }, price).includes(price)) return true
  const discounts = db.all<{ discount: number }>(OFFERED_DISCOUNTS, { goodsId, unitId })
  return knownPrices(db, { goodsId, unitId }, price).some((known) =>
    discounts.some(({ discount }) =>
      isDiscounted(db, { price: known, discount, truePrice: price }),
    ),
  )
}
