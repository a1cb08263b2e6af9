/*
 * Reads shop orders out of the books and shapes them for the app. A row comes from the view, which
 * has already worked out the order's state; the amounts are not stored but added up from the lines
 * at each reading. toShopOrders expects rows that were read before: it fetches the lines and the
 * after-sales requests of all of them with one query each, then deals them out by orderId. totalOf
 * gives the same sum for a single order.
 */
import type { AfterSalesRequest, ShopOrder, ShopOrderLine } from '@/features/shopOrders/types'
import { add, multiply, pricePrecisionOf } from '../books/amounts'
import { askedFor, findDocument } from '../books/documents'
import { STATE } from '../books/types'
import { type Database, IN_LIST } from '../frame/database'
import { refuse } from '../frame/replies'

/** A row of the view `memberOrderRows`. */
export interface ShopOrderRow extends Omit<
  Required<ShopOrder>,
  'refundStatus' | 'totalAmount' | 'trueTotalAmount' | 'afterSales' | 'memberOrdersDtList'
> {
  /**
   * What the order's own table holds. The view derives its `state` from this together with the
   * sale.
   */
  ownState: number
  saleId: number | null
  accountId: number | null
  refundedAmount: number
  provinceId: number | null
  cityId: number | null
  countyId: number | null
  street: string
  shipTime: number | null
}

/**
 * toShopOrders strips all five fields added here before a line goes out.
 */
export type OrderLineRow = Required<ShopOrderLine> & {
  orderId: number
  goodsId: number
  unitId: number
  rate: number
  discount: number
}

export const readShopOrder = (db: Database, ordersSn: string): ShopOrderRow =>
  db.get<ShopOrderRow>('SELECT * FROM memberOrderRows WHERE ordersSn = ?', ordersSn) ??
  refuse('订单不存在或已被删除')

/**
 * The LEFT JOIN keeps a line whose unit is gone, with an empty unit name. `quantity` is in main
 * units: a unitQuantity of 2 at a rate of 12 gives 24, rounded to clear away floating-point noise.
 */
const LINES = `
  SELECT memberOrderLines.*, goodsSn, goods.name AS goodsName, imgUrl AS goodsImg, spuId, skuEnable,
    coalesce(units.name, '') AS unit, round(unitQuantity * rate, 6) AS quantity
  FROM memberOrderLines JOIN goods ON goods.id = goodsId LEFT JOIN units ON units.id = memberOrderLines.unitId
  WHERE orderId ${IN_LIST} ORDER BY memberOrderLines.id`

export const readOrderLines = (db: Database, orderIds: number[]) =>
  db.all<OrderLineRow>(LINES, JSON.stringify(orderIds))

const lineAmounts = (db: Database, lines: Pick<OrderLineRow, 'truePrice' | 'unitQuantity'>[]) =>
  lines.map((line) => multiply(line.truePrice, line.unitQuantity, pricePrecisionOf(db)))

/** What the buyer owes or has paid: the goods at their true prices, and the freight. */
export const totalOf = (db: Database, { id, deliveryAmount }: ShopOrderRow) =>
  add(...lineAmounts(db, readOrderLines(db, [id])), deliveryAmount)

/** Orders as the app gets them, with their lines. */
export function toShopOrders(db: Database, rows: ShopOrderRow[]): Required<ShopOrder>[] {
  const ids = rows.map(({ id }) => id)
  const lines = readOrderLines(db, ids)
  const requests = db.all<AfterSalesRequest & { orderId: number }>(
    `SELECT orderId, afterSalesSn, afterSalesType, afterSalesState FROM memberOrderAfterSales
      WHERE orderId ${IN_LIST} ORDER BY id DESC`,
    JSON.stringify(ids),
  )
  const sales = rows.flatMap(({ saleId }) => (saleId && findDocument(db, saleId)) || [])
  const asked = askedFor(db, sales)
  // A sale that is not booked settles nothing, even if nothing is asked for it.
  const settled = sales.filter(({ id, state }) => state === STATE.booked && asked(id) <= 0)
  return rows.map((row) => {
    // What is pulled out by name here and on the next line stays behind. A column added to the
    // view reaches the app unless it is named here too.
    const { ownState, saleId, accountId, refundedAmount, shipTime, ...order } = row
    const { provinceId, cityId, countyId, street, ...shown } = order
    const own = lines.filter(({ orderId }) => orderId === row.id)
    const trueTotalAmount = add(...lineAmounts(db, own))
    const refundStatus = 'SELECT refundStatus FROM trades WHERE tradeSn = ?'
    return {
      ...shown,
      // What was to be paid on delivery is paid once its sale asks for nothing.
      paymentStatus: row.paymentStatus || Number(settled.some(({ id }) => id === saleId)),
      refundStatus: db.value<string>(refundStatus, row.tradeSn) ?? '',
      trueTotalAmount,
      totalAmount: add(trueTotalAmount, row.deliveryAmount),
      afterSales: {
        afterSalesList: requests.flatMap(({ orderId, ...request }) =>
          orderId === row.id ? request : [],
        ),
      },
      memberOrdersDtList: own.map(({ orderId, goodsId, unitId, rate, discount, ...line }) => line),
    }
  })
}
