/*
 * Issues and cancels electronic waybill numbers for express orders. subscribe checks the order,
 * company, sender and recipient, then writes the waybill and copies its number to the express
 * order, from where a trigger takes it to the document's delivery. trySubscribe turns a refusal
 * into a message, for batches and for goods that leave, where one failure mustn't stop the rest.
 * unsubscribe marks the waybill cancelled and empties the order's number, after which the order
 * can be subscribed again.
 */
import { DeliveryServiceType, DeliveryTypes } from '@/domain/documents/delivery/types'
import { StatusCode } from '@/foundation/core/http/replies'
import { STATE } from '../../books/types'
import { type Call, endpoint } from '../../frame/area'
import type { Database } from '../../frame/database'
import { ok, Refusal, refuse } from '../../frame/replies'
import { companyFor, type CompanyRow } from './companies'
import { isAuthorised, isSigned } from './courier'
import { expressCompanyOf } from './expressCompanies'
import { type ExpressOrderRow, findExpressOrder, readExpressOrder } from './expressOrders'
import { defaultSenderId } from './senders'

const FIRST_NUMBER = 731_000_000_000

/**
 * A company that orders through SFORDERONLINE needs no authorised account; the others do.
 */
const mayUse = (db: Database, company: CompanyRow) =>
  company.orderOnlineType === DeliveryTypes.SFORDERONLINE || isAuthorised(db)

/** The store-outs of an order may carry waybills of their own. It then needs none besides. */
const PARCEL_OF_STORE_OUT = `
  SELECT deliverySn FROM expressOrders JOIN documents ON documents.id = documentId
  WHERE sourceId = ? AND state = ${STATE.booked} AND deliverySn != ''
    AND deliveryType = ${DeliveryServiceType.cainiao}`

/** Gives the waybill's number: the one that it has, or else a new one. */
export function subscribe(db: Database, order: ExpressOrderRow, time = Date.now()): string {
  if (order.deliveryType !== DeliveryServiceType.cainiao) refuse('普通快递单无需订阅')
  // Subscribing twice gives the same number, and this stands before the company checks, so an
  // issued number is returned even if the company could no longer be used.
  if (order.deliverySn) return order.deliverySn
  // An order added by hand has a null documentId, which equals no sourceId, so nothing is found
  // for it.
  if (db.value(PARCEL_OF_STORE_OUT, order.documentId)) refuse('该单据的出库单已订阅电子面单')
  const company = companyFor(db, order.deliveryCompanyId, order.deliveryType)
  if (!mayUse(db, company)) refuse('请到物流设置界面绑定菜鸟用户')
  const carrier =
    expressCompanyOf(company.logisticsCompanyId) ?? refuse('请到物流设置界面选择快递公司')
  // The order's own sender goes first, then the company's, then the default. The one chosen is
  // written back to the order below.
  const deliverySenderId =
    order.deliverySenderId ??
    company.deliverySenderId ??
    defaultSenderId(db) ??
    refuse('请到物流设置界面完善发件信息')
  const { recipientName, recipientCellphone, recipientProvincesId, recipientDetailsAddr } = order
  if (!recipientName || !recipientCellphone || !recipientProvincesId || !recipientDetailsAddr) {
    refuse('收件信息不完整')
  }

  // Inserted without a number, because the number is built from the id that this insert gives.
  const id = db.insert('waybills', { issueTime: time })
  // The brackets make the sum come before the text is joined: id 5 gives the carrier's code
  // followed by 731000000005. Without them the 5 would be appended to the digits.
  const deliverySn = carrier.kdnCode + (FIRST_NUMBER + id)
  db.update('waybills', id, { deliverySn })
  db.update('expressOrders', order.id, {
    deliverySn,
    deliverySenderId,
    logisticsCompanyId: carrier.id,
  })
  return deliverySn
}

/** Subscribes, or tells why not and leaves the rest of the request standing. */
export function trySubscribe(db: Database, order: ExpressOrderRow): string | undefined {
  try {
    // The transaction keeps the waybill and the order's number together: both are written or
    // neither.
    db.transaction(() => subscribe(db, order))
    return undefined
  } catch (error) {
    // Only refusals become text; other errors go on to the caller.
    if (error instanceof Refusal) return error.message
    throw error
  }
}

/** A document's goods have left: its electronic waybill is due. Gives what a failure adds to the reply. */
export function subscribeOnLeaving(db: Database, businessSn: string) {
  const order = findExpressOrder(db, businessSn)
  // False when there is no order or it isn't a waybill one, undefined on success, and otherwise
  // the refusal's message. Only the message adds to the reply.
  const problem = order?.deliveryType === DeliveryServiceType.cainiao && trySubscribe(db, order)
  if (!problem) return {}
  return { statusCode: StatusCode.savedWithoutNotice, content: `电子面单订阅失败：${problem}` }
}

function unsubscribe(db: Database, order: ExpressOrderRow): void {
  if (order.deliveryType !== DeliveryServiceType.cainiao || !order.deliverySn) {
    refuse('该物流信息未订阅')
  }
  if (!mayUse(db, companyFor(db, order.deliveryCompanyId, order.deliveryType))) {
    refuse('请到物流设置界面完善物流信息并绑定菜鸟用户')
  }
  if (isSigned(db, order.deliverySn)) refuse('快件已签收，不能取消订阅')
  // The row stays, marked as cancelled. Its id isn't used again, so a later subscription gets a
  // new number.
  db.run('UPDATE waybills SET isCancelled = 1 WHERE deliverySn = ?', order.deliverySn)
  // An empty deliverySn is what lets subscribe issue anew; the print count starts over because it
  // belonged to the old number.
  db.update('expressOrders', order.id, { deliverySn: '', printCounts: 0 })
}

const asked = (call: Call) => readExpressOrder(call, call.input.text('orderSn'))

export const waybillEndpoints = [
  endpoint('/admin/inner/express/subscribeExpressOrder.ac', 'expressOrderEdit', (call) =>
    ok({ deliverySn: subscribe(call.db, asked(call)) }),
  ),

  endpoint('/admin/inner/express/subscribeExpressOrderBatch.ac', 'expressOrderEdit', (call) => {
    const orderSns = call.input.list('orderSns')
    // Counts the messages, as success gives undefined: 5 orders with 2 refusals reply success 3,
    // fail 2. Orders are read one at a time, outside trySubscribe, so an error in reading one ends
    // the whole request.
    const fail = orderSns.filter((sn) => trySubscribe(call.db, readExpressOrder(call, sn))).length
    return ok({ total: orderSns.length, success: orderSns.length - fail, fail })
  }),

  endpoint('/admin/inner/express/unsubscribeExpressOrder.ac', 'expressOrderEdit', (call) => {
    unsubscribe(call.db, asked(call))
    return ok()
  }),

  endpoint(
    '/admin/inner/delivery/orderonline/discardLogisticOrderOnline.ac',
    'expressOrderEdit',
    (call) => {
      // An empty number must stop here: orders without a waybill store '' and the query below
      // would match one of them.
      const courierNo = call.input.text('courierNo') || refuse('该物流信息未订阅')
      const sql = 'SELECT orderSn FROM expressOrders WHERE deliverySn = ? AND deliveryType = 5'
      const orderSn = call.db.value<string>(sql, courierNo) ?? refuse('运单不存在或已取消')
      unsubscribe(call.db, readExpressOrder(call, orderSn))
      return ok({ courierNo })
    },
  ),
]
