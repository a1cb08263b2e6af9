/*
 * Serves the life of a sale order: start data, saving, reading, the check before editing, deleting
 * a draft, and pictures. Saving is the longest path: the request is checked against a shape,
 * stored, read back, given its delivery, and subscribed with the express company if the goods have
 * left. Returns share the reading and the pictures but need their own rights.
 */
import type { SaveOrderRequest } from '@/features/sales/types'
import { deleteDraft, readAsked, readDocument } from '../books/documents'
import { checkMayChange } from '../books/scope'
import { type DocumentKind, STATE } from '../books/types'
import { DELIVERY_SHAPE, saveDelivery } from '../delivery/shipping/deliveries'
import { subscribeOnLeaving } from '../delivery/shipping/waybills'
import { pictureEndpoints } from '../documents/pictures'
import { closeWaitingTrades } from '../documents/trades'
import { type Call, endpoint } from '../frame/area'
import { ok, refuse } from '../frame/replies'
import type { Shape } from '../frame/shapes'
import { runningActivities } from '../lines/discounts'
import { orderReply, saveReply } from './readOrder'
import { saveOrder, whyNotEditable } from './saving/saveOrder'

/**
 * Looks the order up on behalf of the user who asks, and only among documents of the given kind,
 * so a return's number does not open as a sale.
 */
const orderOf = ({ db, input, user }: Call, kind: DocumentKind = 'sale') =>
  readAsked({ db, user }, input.text('ordersSn'), kind)

/**
 * Fixes the kind when the endpoint is registered and returns its handler. The order's fields are
 * spread beside the status of ok(), not put under its object.
 */
const detailOf = (kind: DocumentKind) => (call: Call) => ({
  ...ok(),
  ...orderReply(call.db, orderOf(call, kind), call.user),
})

/**
 * Describes what a save request may contain. The satisfies clause makes the compiler compare it
 * with SaveOrderRequest, so a change to that type shows up here.
 */
export const SAVE_ORDER_REQUEST_SHAPE = {
  saveType: 'text',
  order: {
    clientId: 'number',
    clientName: 'text',
    depotId: 'number',
    salerId: 'number',
    businessTime: 'number',
    pickUpTime: 'number',
    remark: 'text',
    otherCost: 'number',
    otherAccountItemId: 'number',
    wipeZero: 'number',
    promotionDiscount: 'number',
    promotionAmount: 'number',
    promotionId: 'number',
    ordersSn: 'text',
    optimisticLockVersion: 'number',
  },
  saleGoods: [
    {
      orderGoodsId: 'number',
      goodId: 'number',
      unitId: 'number',
      unitQuantity: 'number',
      price: 'number',
      discount: 'number',
      truePrice: 'number',
      isGift: 'number',
      remark: 'text',
      batchId: 'number',
      serialNos: ['text'],
    },
  ],
  saleCombinedPays: [{ accountId: 'number', amount: 'number', type: 'text' }],
  orderDelivery: DELIVERY_SHAPE,
  isOrderEdit: 'value',
  isWout: 'value',
} satisfies Shape<SaveOrderRequest>

export const orderEndpoints = [
  endpoint('/front/system/getServerInfo.ac', () => ok({ serverTimestamp: Date.now() })),
  endpoint('/admin/inner/appInitDataMerger/getAppInitDataMerger.ac', ({ db }) =>
    ok({ activityRecordList: runningActivities(db) }),
  ),

  endpoint('/admin/inner/sale/wholesaleOrdersSave.ac', 'wholesaleOrderEdit', (call) => {
    const { db, input, user } = call
    // The names after the shape are the parts a request can't do without. The delivery is not
    // among them, which is why it is tested before use below.
    const request = input.jsonWith<SaveOrderRequest>(
      SAVE_ORDER_REQUEST_SHAPE,
      'order',
      'saleGoods',
      'saleCombinedPays',
    )
    // Reads the order back after saving, because the following steps depend on its stored state
    // and number, not on what was sent.
    const order = readDocument(db, saveOrder(db, request, user))
    // Must come before subscribing, which gets only the order's number and so relies on what has
    // been stored.
    if (request.orderDelivery) saveDelivery(db, order, request.orderDelivery)
    // Goods have left when the order is booked and either is not deferred or was sent with isWout.
    // A draft never counts, and a booked but deferred order without isWout has to wait for its
    // goods to be taken out.
    const hasLeft = order.state === STATE.booked && (!order.isDeferred || request.isWout)
    // Editing a sold order does not subscribe it.
    const outcome = hasLeft && !request.isOrderEdit ? subscribeOnLeaving(db, order.ordersSn) : {}
    // The outcome is spread last, so where it has a field of the same name as the save reply, such
    // as a status, its value wins. The order is already saved by then.
    return { ...saveReply(db, order), ...outcome }
  }),

  endpoint('/admin/inner/sale/wholesaleOrdersGet.ac', 'wholesaleOrderView', detailOf('sale')),
  endpoint(
    '/admin/inner/sale/rejectWholesaleOrdersGet.ac',
    'wholesaleRejectOrderView',
    detailOf('saleReturn'),
  ),

  endpoint('/admin/inner/sale/checkOrderEdit.ac', 'wholesaleOrderEdit', (call) => {
    const order = orderOf(call)
    // Stops the request by itself if the order is out of the user's reach. The reasons that lie in
    // the order follow as a text, for instance that it has been revoked.
    checkMayChange(call.user, order)
    const objection = whyNotEditable(call.db, order)
    return objection ? refuse(objection) : ok()
  }),

  endpoint('/admin/inner/sale/orderDelete.ac', 'wholesaleOrderDelete', (call) => {
    const draft = orderOf(call)
    // Trades that still wait for the buyer are closed while the draft, whose number they are found
    // by, is still there.
    closeWaitingTrades(call.db, draft.ordersSn)
    deleteDraft(call.db, draft, call.user)
    return ok()
  }),

  ...pictureEndpoints(
    {
      list: '/admin/inner/sale/images/ordersImgs.ac',
      attach: '/admin/inner/sale/images/uploadOrdersImage.ac',
      remove: '/admin/inner/sale/images/deleteOrdersImage.ac',
    },
    {
      sale: { view: 'wholesaleOrderView', edit: 'wholesaleOrderEdit' },
      saleReturn: { view: 'wholesaleRejectOrderView', edit: 'wholesaleRejectOrderEdit' },
    },
  ),
]
