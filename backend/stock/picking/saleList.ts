/*
 * Answers the list of sales to pick, one page at a time. The request's members become SQL
 * conditions, and a single FROM and WHERE text serves both the page and the count, so the two
 * agree. Asked for what is already picked, it lists pickings and not sales, so a sale picked twice
 * appears twice. Each row found then gets its client, names, payments and remaining quantity.
 */
import { PICKING_STATUS, type WirePickOrder } from '@/features/stock/picking/types'
import { findClient } from '../../books/clients'
import { within } from '../../books/scope'
import { type DocumentRow, STATE } from '../../books/types'
import { numbersAsSeenBy } from '../../clients/records/read'
import type { Call } from '../../frame/area'
import { paging, rowsPage } from '../../frame/replies'
import {
  askedConditions,
  askedOrder,
  type Conditions,
  LIST_CONDITIONS,
  number,
  orderFacts,
  restOfOrder,
  text,
  time,
} from './orders'

/**
 * An oppositeId of 0 finds sales without a client, through coalesce. The end time is compared with
 * <, so a sale at exactly that moment is left out.
 */
const CONDITIONS: Conditions = {
  ...LIST_CONDITIONS,
  status: [number, 'source.state = $'],
  orderNo: [text, 'instr(lower(source.ordersSn), $)'],
  createTimeBegin: [time, 'source.businessTime >= $'],
  createTimeEnd: [time, 'source.businessTime < $'],
  storehouseId: [number, 'source.storehouseId = $'],
  storeId: [number, 'source.storeId = $'],
  oppositeId: [number, 'coalesce(source.clientId, 0) = $'],
  businessUserId: [number, 'source.salerId = $'],
  handlerId: [number, 'source.handlerId = $'],
  distributionUserId: [number, 'source.id IN (SELECT documentId FROM picks WHERE userId = $)'],
}

/** One row for each time that an order was picked. */
const PICKED = `JOIN (SELECT DISTINCT pickingOrderId, documentId, userId AS pickerId FROM picks)
  ON documentId = source.id`

const PAYS = `
  SELECT payType, iif(tradeSn IS NULL, NULL, 'success') AS tradeStatus
  FROM documentPayments WHERE documentId = ? ORDER BY position`

/**
 * The two extra members are there only when PICKED is joined.
 */
type Found = DocumentRow & { pickingOrderId?: number; pickerId?: number }

function rowOf(call: Call, sale: Found): WirePickOrder {
  const { db, user } = call
  const { ordersSn, state, businessTime, remark, printCounts, pickingOrderId } = sale
  const client = findClient(db, sale.clientId ?? undefined)
  // The table name goes straight into the SQL, so pass literals only. A null id finds no name,
  // since id = NULL is not true in SQL.
  const nameOf = (table: string, id?: number | null) =>
    db.value<string>(`SELECT name FROM ${table} WHERE id = ?`, id)
  return {
    ...orderFacts(call, sale, 'unpicked'),
    businessSn: ordersSn,
    orderSn: ordersSn,
    pickingOrderId,
    state,
    businessTime,
    remark,
    printCounts,
    oppositeId: client?.id,
    clientName: client?.clientName,
    cellphone: client && numbersAsSeenBy(user, client).cellphone,
    storehouseName: nameOf('storehouses', sale.storehouseId),
    handlerName: nameOf('staff', sale.handlerId),
    distributionUserName: nameOf('staff', sale.pickerId),
    saleCombinedPays: db.all(PAYS, sale.id),
  }
}

export function listSalesToPick(call: Call) {
  const { db, input, user } = call
  const isDone = input.number('pickingStatus') === PICKING_STATUS.picked
  const { where, values } = askedConditions(input, CONDITIONS)
  // own is joined to the same row as source because the shared conditions speak of both. For sales
  // still to pick, the remainder itself is the last condition: 0 counts as false and drops the
  // sale.
  const from = `
    FROM documents AS source JOIN documents AS own ON own.id = source.id ${isDone ? PICKED : ''}
    WHERE source.kind = 'sale' AND source.state != ${STATE.revoked} AND ${where}
      AND ${within(user.scope.view, 'source.storeId')} AND ${isDone ? '1' : restOfOrder('unpicked')}`
  const page = paging(input.number('page'))
  // The order asked for goes first and the usual one settles ties. Ending on the id keeps sales of
  // equal time in a fixed order from page to page.
  const found = db.all<Found>(
    `SELECT source.* ${isDone ? ', pickingOrderId, pickerId' : ''} ${from}
    ORDER BY ${askedOrder(input, 'unpicked')} ${isDone ? 'pickingOrderId DESC,' : ''}
      source.businessTime DESC, source.id DESC LIMIT :size OFFSET :offset`,
    { ...values, size: page.size, offset: page.offset },
  )
  const count = db.value<number>(`SELECT count(*) ${from}`, values) ?? 0
  return rowsPage(
    found.map((sale) => rowOf(call, sale)),
    count,
    page,
  )
}
