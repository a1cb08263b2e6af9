import { multiply, pricePrecisionOf } from '../../books/amounts'
import type { User } from '../../frame/area'
import type { Database } from '../../frame/database'
import { refuse } from '../../frame/replies'
import { readSetting } from '../../frame/settings'
import type { CheckedLine } from '../../documents/orderLines'

// A request does not say whether a figure was typed, copied from an order or kept from another
// client. So a figure counts as typed when the shop offers it to nobody and no order has it.

const SOLD_LINES = `documentLines JOIN documents ON documents.id = documentId
  WHERE +kind IN ('sale', 'saleReturn') AND goodsId = :goodsId AND unitId = :unitId`

function knownPrices(db: Database, { goodsId, unitId }: CheckedLine): number[] {
  const sql = `
    SELECT salePrice AS price FROM goodsUnits WHERE goodsId = :goodsId AND unitId = :unitId
    UNION SELECT price FROM goodsClientPrices WHERE goodsId = :goodsId AND unitId = :unitId
    UNION SELECT price FROM ${SOLD_LINES}`
  const places = pricePrecisionOf(db)
  return db
    .all<{ price: number }>(sql, { goodsId, unitId })
    .map(({ price }) => multiply(price, 1, places))
}

function isKnownDiscount(db: Database, line: CheckedLine): boolean {
  const { goodsId, unitId, price, discount, truePrice } = line
  const offered = `
    SELECT 1 WHERE :discount IN (
      SELECT 100 UNION SELECT discount FROM clients WHERE discount > 0
      UNION SELECT discount FROM clientItemPoints UNION SELECT defaultDiscount FROM pointRules
      UNION SELECT activityDiscount FROM activityGoods JOIN skus USING (spuId)
        WHERE skus.id = :goodsId AND unitId = :unitId)`
  const sold = `SELECT 1 FROM ${SOLD_LINES} AND discount = :discount`
  const follows = truePrice === multiply(multiply(price, 0.01, 12), discount, pricePrecisionOf(db))
  const found = follows
    ? (db.get(offered, { goodsId, unitId, discount }) ??
      db.get(sold, { goodsId, unitId, discount }))
    : db.get(`${sold} AND truePrice = :truePrice`, { goodsId, unitId, discount, truePrice })
  return found !== undefined
}

/** What was a gift comes back for nothing. */
const isGiftBack = (db: Database, { goodsId, unitId, truePrice }: CheckedLine) =>
  truePrice === 0 &&
  db.get(`SELECT 1 FROM ${SOLD_LINES} AND isGift`, { goodsId, unitId }) !== undefined

/** A scale's label carries its own price, whoever scans it. */
function readsScaleLabels(db: Database): boolean {
  return Number(readSetting<{ enable: number }>(db, 'electronicWeigher')?.enable) === 1
}

export function checkPriceRights(
  db: Database,
  lines: CheckedLine[],
  user: User,
  kind: 'wholesaleOrder' | 'wholesaleRejectOrder' = 'wholesaleOrder',
): void {
  const mayDiscount = user.can(`${kind}ChangePriceByDiscountAndTruePrice`)
  const maySetPrice = user.can(`${kind}ChangePriceByUnitPrice`) || readsScaleLabels(db)

  function isAllowedPrice(line: CheckedLine): boolean {
    const prices = knownPrices(db, line)
    // No discount on a price of 0 gives a true price, so there a typed one sets the price.
    return prices.includes(line.price) || (mayDiscount && prices.includes(0))
  }

  for (const line of lines) {
    if ((maySetPrice || isAllowedPrice(line)) && (mayDiscount || isKnownDiscount(db, line)))
      continue
    if (isGiftBack(db, line)) continue
    refuse(`没有修改【${line.goods.name}】价格的权限。如果它的售价刚有调整，请删除后重新添加`)
  }
}
