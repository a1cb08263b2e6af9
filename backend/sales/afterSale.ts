/*
 * Serves what can be done with a saved sale or return apart from changing its goods: listing,
 * related numbers, revoking, sending out at once, remarks and line order. The handlers that act on
 * one order get it through readAsked, with the user and the permitted kinds, and end a forbidden
 * case with refuse. Sales and returns share the handlers for revoking and remarks, with the kind
 * passed in by the endpoint, while saveLinePlaces learns the kind from the order itself.
 */
import type { LinePlace, RelatedOrders } from '@/features/sales/saleList/types'
import {
  changeHeader,
  documentsMadeFrom,
  readAsked,
  readDocument,
  returnsOf,
  revokeDocument,
} from '../books/documents'
import { recordOperation } from '../books/operations'
import { storeOut } from '../books/stock'
import type { Actor, DocumentKind, DocumentRow, StoredDocument } from '../books/types'
import { subscribeOnLeaving } from '../delivery/shipping/waybills'
import { checkSerialNosSound } from '../documents/orderLines'
import { type Call, type Endpoint, endpoint, requireRight, rooms } from '../frame/area'
import type { Database } from '../frame/database'
import { ok, refuse } from '../frame/replies'
import { goodsReturnsOf } from '../stock/storeDocuments/book'
import { listOrders } from './listOrders'

const REMARK_LENGTH = 120

function relatedOrders(db: Database, { id }: DocumentRow): Required<RelatedOrders> {
  const numbers = (documents: { ordersSn: string }[]) => documents.map(({ ordersSn }) => ordersSn)
  const receipts = `
    SELECT ordersSn FROM documentSettlements JOIN documents ON documents.id = documentId
    WHERE orderId = ? AND state = 2`
  return {
    afterSalesSn: numbers(returnsOf(db, id)),
    receiptSnList: numbers(db.all(receipts, id)),
    outSnList: numbers(documentsMadeFrom(db, id, 'storeOut')),
  }
}

declare module '../frame/area' {
  interface Area {
    /** When goods that had come back are their buyer's again. */
    onReturnRevoked?(db: Database, revoked: StoredDocument, actor: Actor): void
  }
}

function revoke({ db, input, user }: Call, kind: DocumentKind) {
  const order = readAsked({ db, user }, input.text('ordersSn'), kind)
  const { receiptSnList, outSnList } = relatedOrders(db, order)
  const returns = goodsReturnsOf(db, order.id).map(({ ordersSn }) => ordersSn)
  // Consent does not help here, unlike with the store-outs below: the returns have to be revoked
  // first.
  if (returns.length > 0) refuse(`请先撤销关联的退货单：${returns.join('、')}`)
  // The app asks about store-outs only for an order without receipts. What a receipt has paid stays
  // with the client, as her balance.
  const needsConsent = outSnList.length > 0 && receiptSnList.length === 0
  if (needsConsent && !input.flag('isRelatedDestroy')) {
    refuse(`该单据已出库，需连同出库单一起撤销：${outSnList.join('、')}`)
  }
  revokeDocument(db, order, user)
  // Comes after the revoke, because it has to judge the serial numbers in the state the revoke
  // leaves behind.
  checkSerialNosSound(db, order)
  if (kind === 'saleReturn') {
    // Areas without the hook are passed over. It runs after the check, so it hears of a return
    // whose serial numbers have passed.
    rooms.forEach((room) => room.onReturnRevoked?.(db, order, user))
  }
  // order was read before the revoke and still carries the old time, so the document is read
  // again.
  return ok({ updateTime: readDocument(db, order.id).updateTime })
}

function saveRemark({ db, input, user }: Call, kind: DocumentKind) {
  const order = readAsked({ db, user }, input.text('ordersSn'), kind)
  const remark = input.text('remark')
  // 120 characters are accepted and 121 refused. The length counts UTF-16 units, so most emoji
  // take two.
  if (remark.length > REMARK_LENGTH) refuse(`备注不能超过${REMARK_LENGTH}个字`)
  changeHeader(db, order, { remark }, user)
  recordOperation(db, order.ordersSn, 'remark', user)
  return ok()
}

/** Lines have no versions of their own here: the places must name exactly the order's lines. */
function saveLinePlaces({ db, input, user }: Call) {
  const places = input.jsonList<LinePlace>({ id: 'number', showOrder: 'number' })
  // The call does not name the order, so it is found through the first line sent. The check
  // further down refuses lines of a second order.
  const orderId = db.value<number>(
    'SELECT documentId FROM documentLines WHERE id = ?',
    places[0]?.id,
  )
  const { kind, lines } = readAsked({ db, user }, orderId ?? 0, 'sale', 'saleReturn')
  // The right depends on the kind, which is known only now, so the endpoint below is registered
  // without one.
  requireRight(user, kind === 'sale' ? 'wholesaleOrderView' : 'wholesaleRejectOrderView')
  const named = new Set(places.map(({ id }) => id))
  if (places.length !== lines.length || lines.some(({ id }) => !named.has(id))) {
    refuse('单据已被修改，请重新打开')
  }
  for (const { id, showOrder } of places) db.update('documentLines', id, { showOrder })
  return ok(places)
}

/** Finding a saved order again, and what can be done with it besides changing its lines. */
export const afterSaleEndpoints: Endpoint[] = [
  endpoint('/admin/inner/sale/wholesaleOrdersListJSON.ac', 'wholesaleOrderView', (call) =>
    listOrders(call, 'sale'),
  ),
  endpoint(
    '/admin/inner/sale/rejectWholesaleOrdersListJSON.ac',
    'wholesaleRejectOrderView',
    (call) => listOrders(call, 'saleReturn'),
  ),

  endpoint(
    '/admin/inner/sale/queryRelatedOrderSn.ac',
    'wholesaleOrderView',
    ({ db, input, user }) =>
      ok(relatedOrders(db, readAsked({ db, user }, input.text('orderSn'), 'sale'))),
  ),
  endpoint('/admin/inner/sale/wholesaleOrderDestroy.ac', 'wholesaleOrderDelete', (call) =>
    revoke(call, 'sale'),
  ),
  endpoint('/admin/inner/sale/rejectWholesaleOrderDestroy.ac', 'wholesaleRejectOrderEdit', (call) =>
    revoke(call, 'saleReturn'),
  ),

  endpoint(
    '/admin/inner/sale/outStoreByOneTime.ac',
    'storeOutOrderApproval',
    ({ db, input, user }) => {
      const order = readAsked({ db, user }, input.text('ordersSn'), 'sale')
      storeOut(db, order, user)
      // The goods go out before the subscription starts. Without the flag the spread of false adds
      // nothing to the reply.
      const subscribes = input.flag('enableAutoSubscribe')
      return { ...ok(), ...(subscribes && subscribeOnLeaving(db, order.ordersSn)) }
    },
  ),

  endpoint('/admin/inner/sale/wholesaleOrderSaveRemark.ac', 'wholesaleOrderView', (call) =>
    saveRemark(call, 'sale'),
  ),
  endpoint(
    '/admin/inner/sale/wholesaleRejectOrderSaveRemark.ac',
    'wholesaleRejectOrderView',
    (call) => saveRemark(call, 'saleReturn'),
  ),
  endpoint('/admin/inner/sale/updateSaleDtShowOrder.ac', saveLinePlaces),
]
