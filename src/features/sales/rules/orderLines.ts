import { groupBy } from '@/foundation/core/collections/collections'
import { toEditedLine } from '@/domain/lines/rules/savedLines'
import { add, product, quotient, roundHalfUp, toNumber } from '@/foundation/core/numbers/exact'
import { type Held, mainUnitsBy } from '@/domain/documents/rules/stockCheck'
import { asNewLine, serialNosOf, unitKeyOf, withSerialNos } from '@/domain/lines/rules/lines'
import { freshLineKey } from '@/domain/lines/store/lineStore'
import type { LinePolicy } from '@/domain/lines/rules/policy'
import { pricePaid, withPaidPrices } from '@/domain/lines/rules/prices'
import { GOODS_TRADE_TYPE, type GoodsUnitRow, type OrderLine } from '@/domain/lines/rules/types'
import type { SerialRow } from '@/domain/lines/rules/serialNos'
import { isReturned, isSold } from './exchange'
import { isFromShop, quantityOut } from './savedOrders'
import type { OrderDetail, OrderGood, ReturnGood, SaleGood } from '../types'
import { ORDER_STATE } from '@/domain/documents/types'

function lineOf({ outNumber, ...good }: OrderGood, policy: LinePolicy): OrderLine {
  return {
    ...toEditedLine(good, policy),
    timeStamp: good.id,
    type: good.type,
    goodsRemark: good.goodsRemark,
    outUnitNumber: good.outUnitNumber,
    isGift: good.isGift,
    // The till gives the next client her own prices.
    notRefreshPrice: !policy.picker.isClassic,
  }
}

const serialNosOfGood = ({ id }: OrderGood, rows: readonly SerialRow[]) =>
  rows.filter((row) => row.ordersDtId === id).map(({ serialNo, remark }) => ({ serialNo, remark }))

/** Goods that come back for what their sale has charged, from which the line was copied. */
const wasPaid = (line: OrderLine) => isReturned(line) && line.copyTimeStamp !== undefined

/** The lines of a saved draft, or of a sold order that is to be changed. */
export function linesOfOrder(detail: OrderDetail, policy: LinePolicy): OrderLine[] {
  const isDraftSave = detail.order.state === ORDER_STATE.draft
  const lines = detail.orderGood.map((good) => {
    const line = withSerialNos(lineOf(good, policy), serialNosOfGood(good, detail.serialNos))
    const notRefreshPrice = line.notRefreshPrice || isFromShop(detail.order)
    return { ...line, orderGoodsId: good.id, isDraftSave, notRefreshPrice }
  })
  return withPaidPrices(lines, wasPaid)
}

/**
 * The lines with their ids in the draft as it is saved now: what was picked of them hangs on these,
 * and a save's answer does not tell them. Lines that the draft does not hold yet stay without one.
 */
export function withSavedIds(
  lines: readonly OrderLine[],
  saved: readonly Pick<OrderGood, 'id' | 'goodsSn' | 'unitId'>[],
): OrderLine[] {
  const named = new Set(lines.map((line) => line.orderGoodsId))
  const unnamed = saved.filter(({ id }) => !named.has(id))
  const ids = new Set(saved.map(({ id }) => id))
  return lines.map((line) => {
    if (!line.isDraftSave || ids.has(line.orderGoodsId ?? 0)) return line
    const place = unnamed.findIndex(
      ({ goodsSn, unitId }) =>
        goodsSn === line.goodsSn && unitKeyOf(unitId) === unitKeyOf(line.unitId),
    )
    const [own] = place < 0 ? [] : unnamed.splice(place, 1)
    return { ...line, orderGoodsId: own?.id }
  })
}

/** The lines for a new sale like this order: without its batches and serial numbers. */
export function linesOfCopy(orderGood: readonly OrderGood[], policy: LinePolicy): OrderLine[] {
  return orderGood.map((good) => ({
    ...asNewLine(lineOf(good, policy)),
    timeStamp: freshLineKey(),
    type: GOODS_TRADE_TYPE.WHOLESALE,
    copyTimeStamp: undefined,
    batch: undefined,
  }))
}

const FREE = { price: 0, discount: 100, truePrice: 0 }

/** A gift keeps its prices in the sale, but the client has paid nothing that could go back to her. */
function pricesPaid({ isGift, trueAmount, price, discount, truePrice }: OrderGood) {
  const wasFree = isGift === 1 && !trueAmount
  return wasFree ? FREE : { price, discount, truePrice }
}

/**
 * The lines for a return of this sale, with its batches and these of its serial numbers, or for a
 * return like this return, whose exchange lines stay such.
 */
export function linesOfReturnCopy(
  orderGood: readonly OrderGood[],
  policy: LinePolicy,
  source: { isReturn: boolean; isStoreOut?: boolean; serialNos: readonly SerialRow[] },
): OrderLine[] {
  const copiedFrom = ({ id, copyTimeStamp }: OrderGood) => {
    if (source.isReturn) return copyTimeStamp
    return source.isStoreOut ? undefined : id
  }
  const lines = orderGood.map((good) => {
    const line: OrderLine = {
      ...asNewLine(lineOf(good, policy)),
      ...pricesPaid(good),
      timeStamp: freshLineKey(),
      type: source.isReturn && isSold(good) ? good.type : GOODS_TRADE_TYPE.REJECT,
      copyTimeStamp: copiedFrom(good),
    }
    if (source.isReturn) return { ...line, batch: undefined }
    return withSerialNos(line, serialNosOfGood(good, source.serialNos))
  })
  return withPaidPrices(lines, source.isReturn ? wasPaid : () => true)
}

/** What the goods of this line have cost in a unit of that rate. */
function pricesPaidIn(unit: { rate: number }, good: OrderGood, policy: LinePolicy) {
  const ofMainUnit = toNumber(quotient(pricesPaid(good).truePrice, good.rate))
  const truePrice = pricePaid(ofMainUnit, unit, policy)
  return { price: truePrice, discount: 100, truePrice }
}

/** A part of a box may be no quantity of boxes: this is the same line, counted in its goods' main unit. */
export function countedIn(mainUnit: GoodsUnitRow, good: OrderGood, policy: LinePolicy): OrderGood {
  const { unitId, unitName, main, rate, barCode, tradePrice } = mainUnit
  const unitQuantity = roundHalfUp(product(good.unitQuantity, good.rate), policy.quantityPrecision)
  const unit = { unitId, unit: unitName, unitName, main, rate, barCode, tradePrice }
  return { ...good, ...unit, unitQuantity, ...pricesPaidIn(mainUnit, good, policy) }
}

/** What a line was copied from may have been taken off the sale since. Other goods are from elsewhere. */
export function takenOffSale(
  lines: readonly OrderLine[],
  orderGood: readonly Pick<OrderGood, 'goodsSn'>[],
): OrderLine[] {
  const sold = new Set(orderGood.map(({ goodsSn }) => goodsSn))
  return lines.filter((line) => wasPaid(line) && !sold.has(line.goodsSn))
}

/** The lines of a return, of which none comes back for more than its sale asks for the goods by now. */
export function atPricesSold(
  lines: readonly OrderLine[],
  orderGood: readonly OrderGood[],
  policy: LinePolicy,
): readonly OrderLine[] {
  const sold = groupBy(orderGood, ({ goodsSn }) => goodsSn)
  const takenOff = new Set(takenOffSale(lines, orderGood))
  function paidFor(line: OrderLine) {
    const goods = sold.get(line.goodsSn) ?? []
    const inUnit = goods.filter(({ unitId }) => unitKeyOf(unitId) === unitKeyOf(line.unitId))
    if (inUnit.length > 0) return inUnit.map(pricesPaid)
    return goods.map((good) => pricesPaidIn(line, good, policy))
  }
  return lines.map((line) => {
    if (isSold(line)) return line
    const paid = takenOff.has(line) ? [FREE] : paidFor(line)
    const [dearest] = paid.sort((one, other) => other.truePrice - one.truePrice)
    return dearest && dearest.truePrice < line.truePrice ? { ...line, ...dearest } : line
  })
}

/** What a sold order has taken of its batches, and of the stock that is checked. */
export function stockHeldBy({ order, orderGood }: OrderDetail, isCurrentNumber: boolean): Held {
  const stock = new Map<string, number>()
  for (const line of orderGood) {
    const held = isCurrentNumber ? quantityOut(order, line) : line.quantity
    stock.set(line.goodsSn, add(stock.get(line.goodsSn), held))
  }
  const inOwnUnit = orderGood.map((good) => ({ ...good, quantity: good.unitQuantity }))
  return { stock, batches: mainUnitsBy(inOwnUnit, (good) => good.batchId) }
}

export function toSaleGood(line: OrderLine): SaleGood {
  const { orderGoodsId, goodId, unitId, price, discount, truePrice, isGift, remark } = line
  return {
    orderGoodsId,
    goodId,
    unitId,
    unitQuantity: line.quantity,
    price,
    discount,
    truePrice,
    isGift,
    remark,
    batchId: line.batch?.batchId,
    serialNos: serialNosOf(line).map(({ serialNo }) => serialNo),
  }
}

export function toReturnGood(line: OrderLine): ReturnGood {
  const { batchSn, produceDate, expireDate } = line.batch ?? {}
  const { type, copyTimeStamp } = line
  return { ...toSaleGood(line), type, copyTimeStamp, batchSn, produceDate, expireDate }
}
