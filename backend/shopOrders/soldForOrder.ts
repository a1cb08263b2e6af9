import { add, divide, moneyPlacesOf, multiply, pricePrecisionOf } from '../books/amounts'
import type { StoredDocument, StoredLine } from '../books/types'
import type { Database } from '../frame/database'
import { readOrderLines, type ShopOrderRow } from './read'

/** A sale, and the lines that have come back of it. */
export interface Sold {
  sale: StoredDocument
  returned: StoredLine[]
}

/** The shop orders that became this sale. */
const mergedOrders = (db: Database, sale: StoredDocument) =>
  db.all<Pick<ShopOrderRow, 'id' | 'deliveryAmount'>>(
    `SELECT memberOrders.id, deliveryAmount FROM memberOrders JOIN preOrders ON memberOrdersSn = ordersSn
      WHERE documentId = ?`,
    sale.id,
  )

type Unit = Pick<StoredLine, 'goodsId' | 'unitId'>

const sameUnitAs = (one: Unit) => (other: Unit) =>
  one.goodsId === other.goodsId && one.unitId === other.unitId

/**
 * What is left of a sale's lines for this order: no more than it had ordered, those at its own price first,
 * as others may have been merged into the sale. What the shop has added stays sold, unless something that
 * was ordered is not in the sale at all: then it went in place of that.
 */
export function soldForOrder(
  db: Database,
  { sale, returned }: Sold,
  order: ShopOrderRow,
): StoredLine[] {
  const merged = mergedOrders(db, sale).map(({ id }) => id)
  const allOrdered = readOrderLines(db, merged)
  const ordered = allOrdered.filter(({ orderId }) => orderId === order.id)

  const backOf = ({ id }: StoredLine) => returned.filter(({ copiedLineId }) => copiedLineId === id)
  const taken = new Map<number, number>()
  function take(line: StoredLine, most = Infinity): number {
    const before = taken.get(line.id) ?? 0
    const gone = add(before, ...backOf(line).map(({ unitQuantity }) => unitQuantity))
    const more = Math.min(Math.max(add(line.unitQuantity, -gone), 0), most)
    taken.set(line.id, add(before, more))
    return more
  }
  for (const wanted of ordered) {
    const own = sale.lines.filter(sameUnitAs(wanted))
    const isAtPrice = ({ truePrice }: StoredLine) => truePrice === wanted.truePrice
    let missing = wanted.unitQuantity
    for (const line of [...own.filter(isAtPrice), ...own.filter((one) => !isAtPrice(one))]) {
      missing = add(missing, -take(line, missing))
    }
  }
  if (ordered.some((wanted) => !sale.lines.some(sameUnitAs(wanted)))) {
    const added = sale.lines.filter((line) => !allOrdered.some(sameUnitAs(line)))
    added.forEach((line) => take(line))
  }

  return sale.lines.flatMap((line) => {
    const unitQuantity = taken.get(line.id) ?? 0
    if (unitQuantity === line.unitQuantity) return line
    const quantity = multiply(unitQuantity, line.rate)
    const trueAmount =
      line.trueAmount && multiply(line.truePrice, unitQuantity, pricePrecisionOf(db))
    const backNos = backOf(line).flatMap(({ serialNos }) => serialNos)
    const leftNos = line.serialNos.filter((serialNo) => !backNos.includes(serialNo))
    const serialNos = leftNos.slice(0, unitQuantity)
    return unitQuantity > 0 ? { ...line, unitQuantity, quantity, trueAmount, serialNos } : []
  })
}

/** What those lines of an order come to, with its freight and its part of what was let off the sale. */
export function amountsForOrder(
  db: Database,
  { sale, returned }: Sold,
  order: ShopOrderRow,
  lines: StoredLine[],
) {
  const shareOf = (amount: number, part: number, whole: number) =>
    whole && divide(multiply(amount, part), whole, moneyPlacesOf(db))
  const amountOf = (some: StoredLine[]) => add(...some.map(({ trueAmount }) => trueAmount))

  const freight = add(...mergedOrders(db, sale).map(({ deliveryAmount }) => deliveryAmount))
  const ownFreight = shareOf(sale.otherCost, order.deliveryAmount, freight)
  const otherCost = Math.min(ownFreight, order.deliveryAmount)
  const letOff = add(sale.totalAmount, sale.otherCost, -sale.needAmount)
  const letOffOf = (some: StoredLine[]) => shareOf(letOff, amountOf(some), sale.totalAmount)
  // The last of several orders takes the odd cent.
  const wipeZero = add(letOffOf([...returned, ...lines]), -letOffOf(returned))
  const totalAmount = amountOf(lines)
  return {
    totalAmount,
    trueTotalAmount: totalAmount,
    otherCost,
    wipeZero,
    needAmount: add(-totalAmount, -otherCost, wipeZero),
  }
}
