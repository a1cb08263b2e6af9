/*
 * Reads a booked or draft sale document back for the app. One joined query gives the header,
 * toSaleOrder turns its row into the app's form, and payments, goods lines, trades and delivery
 * are read beside it. The orderReply function puts all of that together for display, while
 * saveReply answers a save with a few header members, the payments and the delivery's id and
 * version. Both take a document that has already been read, yet fetch its header again by id, so
 * whatever they should show must be in the database before they run.
 */
import { promotionTypesOf } from '@/features/sales/rules/promotionTypes'
import { LINE_MEMBERS, ORDER_MEMBERS, type OrderReply } from '@/features/sales/orderWire'
import type { OrderGood, SaleOrder, SaveReplyHeader } from '@/features/sales/types'
import type { CombinedPay } from '@/domain/documents/rules/payments'
import { add, divide } from '../books/amounts'
import { findClient } from '../books/clients'
import { readBatchStock } from '../books/stock'
import {
  DIRECTION,
  type DocumentRow,
  STATE,
  type StoredDocument,
  type StoredLine,
} from '../books/types'
import { numbersAsSeenBy } from '../clients/records/read'
import { readDelivery, readExpressInfo } from '../delivery/shipping/deliveries'
import { tradeReply, tradesOf, wayOf } from '../documents/trades'
import type { User } from '../frame/area'
import type { Database } from '../frame/database'
import { ok, refuse } from '../frame/replies'
import { goodsUnitRows, unitKey } from '../lines/offers'

/** Sale orders and returns with the names of what they refer to. */
const SALE_ORDERS = `
  SELECT orders.*, coalesce(clientName, '') AS clientName, storehouses.name AS depotName,
    coalesce(saler.name, '') AS salerName, handler.name AS handlerName,
    coalesce(accountItems.name, '') AS otherAccountItemName,
    (SELECT memberOrdersSn FROM preOrders WHERE documentId = orders.id ORDER BY rowid) AS preOrdersSn,
    (SELECT ordersSn FROM documents WHERE id = orders.sourceId AND kind = 'sale') AS sourceSn
  FROM documentAmounts AS orders
  JOIN storehouses ON storehouses.id = orders.storehouseId
  JOIN staff AS handler ON handler.id = handlerId
  LEFT JOIN staff AS saler ON saler.id = salerId
  LEFT JOIN clients ON clients.id = clientId
  LEFT JOIN accountItems ON accountItems.id = accountItemId`

type Names = 'clientName' | 'depotName' | 'salerName' | 'handlerName' | 'otherAccountItemName'

/**
 * Both numbers come from subqueries that can find nothing, hence the null. Of several merged shop
 * orders, preOrdersSn is the one with the lowest rowid.
 */
type SaleOrderRow = DocumentRow &
  Pick<SaleOrder, Names> & { preOrdersSn: string | null; sourceSn: string | null }

type Paid = Pick<DocumentRow, 'kind' | 'realAmount' | 'needAmount'>

/** Of a return: 1 where its payments were collected, 0 where they were refunded. */
export function payOrChargeOf({ kind, realAmount, needAmount }: Paid) {
  // A sale has no such direction, and signOf then leaves its amounts as they are.
  if (kind !== 'saleReturn') return undefined
  // What was really paid decides, and what is due steps in when nothing was paid. A return with
  // realAmount 0 and needAmount -50 gives 0, a refund, and so does one where both are 0.
  return (realAmount || needAmount) > 0 ? 1 : 0
}

/** The books keep what goes back to the client below 0; the app gets it above. */
const signOf = (order: Paid) => (payOrChargeOf(order) === 0 ? -1 : 1)

/**
 * Columns are renamed, nulls become undefined or 0, and amounts get the sign that the app expects.
 */
function toSaleOrder(row: SaleOrderRow): SaleOrder {
  const { kind, storehouseId, accountItemId, realAmount, ...rest } = row
  // The first five are named here to keep them out of the header. What stays in it, such as
  // clientId or salerId, is overwritten below, so the spread has to come first.
  const { sourceId, supplierId, debtChange, isDeferred, discountAmount, ...header } = rest
  // What is open goes the way of what is due, which payments can be turned against.
  const stillDue = (amount: number) => (row.needAmount < 0 ? -amount : amount) || 0
  // For a refunded return with realAmount -30, alreadyPaid is -30 * -1 = 30, and a receiptRemain
  // of -20 beside a negative needAmount goes out as 20. The closing `|| 0` turns the -0 that comes
  // from negating 0 into a plain 0.
  return {
    ...header,
    itemType: kind === 'sale' ? 1 : 2,
    payOrCharge: payOrChargeOf(row),
    clientId: row.clientId ?? 0,
    depotId: storehouseId ?? 0,
    salerId: row.salerId ?? undefined,
    otherAccountItemId: accountItemId ?? undefined,
    promotionId: row.promotionId ?? undefined,
    pickUpTime: row.pickUpTime ?? undefined,
    promotionDiscount: row.promotionDiscount ?? undefined,
    promotionTypeArr: promotionTypesOf(row),
    alreadyPaid: realAmount * signOf(row) || 0,
    receiptFinished: stillDue(row.receiptFinished),
    receiptRemain: stillDue(row.receiptRemain),
    isAssociationWout: isDeferred ? 'true' : 'false',
    preOrdersType: row.preOrdersSn ? 1 : undefined,
    preOrdersSn: row.preOrdersSn ?? undefined,
    sourceSn: row.sourceSn ?? undefined,
  }
}

export function readSaleOrder(db: Database, id: number): SaleOrder {
  const row = db.get<SaleOrderRow>(`${SALE_ORDERS} WHERE orders.id = ?`, id)
  // Since refuse does not return, toSaleOrder is sure to get a row.
  return toSaleOrder(row ?? refuse('单据不存在或已被删除'))
}

/**
 * The three placeholders are bound in the order of the text: sign, order number, document id. A
 * payment at position 0 gets the order number with "-1" behind it, and one without a tradeSn has a
 * null tradeStatus.
 */
export function readCombinedPays(db: Database, order: DocumentRow): CombinedPay[] {
  const sql = `
    SELECT accountId, name AS accountName, amount * ? AS amount, payType,
      iif(tradeSn IS NULL, NULL, 'success') AS tradeStatus,
      ? || '-' || (position + 1) AS combinedSn
    FROM documentPayments JOIN accounts ON accounts.id = accountId
    WHERE documentId = ? ORDER BY position`
  return db
    .all<Omit<CombinedPay, 'type'>>(sql, signOf(order), order.ordersSn, order.id)
    .map((pay) => ({ ...pay, type: wayOf(pay) }))
}

/** Of two paid trades, the one that can still be refunded. */
function paidTradeOf(db: Database, { ordersSn }: DocumentRow) {
  const paid = tradesOf(db, ordersSn).filter(({ tradeStatus }) => tradeStatus === 'success')
  // If every paid trade has been refunded, the first of them is still shown; without a paid trade
  // the result is undefined.
  const trade = paid.find(({ refundStatus }) => refundStatus !== 'refund_success') ?? paid[0]
  return trade && tradeReply(trade)
}

/** The batch's stock includes what a sold order holds of it, as that is free to a change of it. */
function batchOf(db: Database, order: StoredDocument, { batchId }: StoredLine) {
  // Spreading undefined adds nothing, so a line without a batch simply lacks the batch members.
  if (!batchId) return undefined
  const sql = 'SELECT batchSn, produceDate, expireDate FROM batches WHERE id = ?'
  const batch = db.get<Pick<OrderGood, 'batchSn' | 'produceDate' | 'expireDate'>>(sql, batchId)
  // Drafts and returns hold nothing of the batch, so nothing is added back for them.
  const isHolding = order.kind === 'sale' && order.state === STATE.booked
  const held = order.lines.filter((line) => isHolding && line.batchId === batchId)
  const { availableNumber } = readBatchStock(db, batchId, order.storehouseId ?? 0)
  // With 5 available and 3 held by this sale, batchStored is 8: the line could be raised to 8
  // without taking from others. Several lines of one batch are added up.
  return {
    ...batch,
    batchId,
    batchStored: add(availableNumber, ...held.map((line) => line.quantity)),
  }
}

function readOrderGoods(db: Database, order: StoredDocument, user: User): OrderGood[] {
  const rows = goodsUnitRows(
    db,
    order.lines.map((line) => line.goodsId),
    {
      user,
      clientId: order.clientId ?? undefined,
      storehouseId: order.storehouseId ?? undefined,
    },
  )
  // The rows are fetched once for all lines and found again by goods and unit together, as the
  // same goods may be sold in two units.
  const byUnit = new Map(rows.map((row) => [unitKey(row.goodId, row.unitId), row]))
  return order.lines.map((line) => {
    const { id, unitQuantity, quantity, price, discount, truePrice, trueAmount } = line
    const { isGift, remark, rate, outNumber } = line
    const row = byUnit.get(unitKey(line.goodsId, line.unitId)) ?? refuse('单据中有商品已被删除')
    // The order of the spreads matters. The line's own id, price and remark must come after the
    // catalogue's, which they replace; the goods' remark survives as goodsRemark. With outNumber
    // 48 and a rate of 24, outUnitNumber is 2.
    return {
      ...row,
      ...batchOf(db, order, line),
      id,
      unitQuantity,
      quantity,
      price,
      discount,
      truePrice,
      trueAmount,
      isGift,
      remark,
      rate,
      outNumber,
      outUnitNumber: divide(outNumber, rate),
      type: line.direction === DIRECTION.out ? 1 : 2,
      copyTimeStamp: line.copiedLineId ?? undefined,
      goodName: row.name,
      imgUrl: row.imagine,
      unit: row.unitName,
      goodsRemark: row.remark,
    }
  })
}

/**
 * A key whose value is undefined is still set in the result. The cast is needed because
 * Object.fromEntries loses the link between key and type.
 */
const pick = <Row extends object, Key extends keyof Row>(row: Row, keys: readonly Key[]) =>
  Object.fromEntries(keys.map((key) => [key, row[key]])) as Pick<Row, Key>

/** A sale of a single shop order names that in its header alone. */
function mergedOrders(db: Database, { id }: DocumentRow) {
  // Sorted as in the header's subquery, so the first of the list is the one that the header names.
  const sql = 'SELECT memberOrdersSn FROM preOrders WHERE documentId = ? ORDER BY rowid'
  const merged = db.all<{ memberOrdersSn: string }>(sql, id)
  return merged.length > 1 ? merged : undefined
}

export function orderReply(db: Database, stored: StoredDocument, user: User): OrderReply {
  const order = readSaleOrder(db, stored.id)
  const client = findClient(db, stored.clientId ?? undefined)
  return {
    order: {
      ...pick(order, ORDER_MEMBERS),
      cellPhone: client && numbersAsSeenBy(user, client).cellphone,
    },
    orderGood: readOrderGoods(db, stored, user).map((line) => pick(line, LINE_MEMBERS)),
    saleCombinedPays: readCombinedPays(db, stored),
    orderDelivery: readDelivery(db, stored),
    expressInfo: readExpressInfo(db, stored.id),
    salePayTrade: paidTradeOf(db, stored),
    memberOrdersRelationshipList: mergedOrders(db, stored),
  }
}

/**
 * Call it last in a save: the lock version and the delivery's id are read as they stand in the
 * database by then.
 */
export function saveReply(db: Database, stored: StoredDocument) {
  const header: SaveReplyHeader = pick(readSaleOrder(db, stored.id), [
    'id',
    'ordersSn',
    'handlerId',
    'handlerName',
    'businessTime',
    'pickUpTime',
    'optimisticLockVersion',
    'clientId',
    'clientName',
  ])
  const { id, optimisticLockVersion } = readDelivery(db, stored)
  return {
    ...ok(header),
    saleCombinedPays: readCombinedPays(db, stored),
    orderDelivery: { id, optimisticLockVersion },
  }
}
