import type { SaveOrderRequest } from '@/features/sales/types'
import { deleteDraft, readDocument } from '../books/documents'
import type { DocumentKind } from '../books/types'
import { findPicture } from '../files/pictures'
import { type Call, endpoint, requireRight } from '../frame/area'
import { ok, refuse } from '../frame/replies'
import type { Shape } from '../frame/shapes'
import { runningActivities } from '../lines/offers'
import { orderReply, saveReply } from './readOrder'
import { saveOrder, whyNotEditable } from './saveOrder'

const orderOf = ({ db, input }: Call, kind: DocumentKind = 'sale') =>
  readDocument(db, input.text('ordersSn'), kind)

const detailOf = (kind: DocumentKind) => (call: Call) => ({
  ...ok(),
  ...orderReply(call.db, orderOf(call, kind), call.user),
})

/** The order that `orderId` names, if the user may do that with orders of its kind. */
function picturedOrder({ db, input, user }: Call, action: 'View' | 'Edit'): number {
  const order = readDocument(db, input.requiredNumber('orderId'), 'sale', 'saleReturn')
  requireRight(
    user,
    `${order.kind === 'sale' ? 'wholesaleOrder' : 'wholesaleRejectOrder'}${action}`,
  )
  return order.id
}

const SAVE_ORDER_REQUEST_SHAPE: Shape<SaveOrderRequest> = {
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
  isOrderEdit: 'value',
  isWout: 'value',
}

export const orderEndpoints = [
  endpoint('/front/system/getServerInfo.ac', () => ok({ serverTimestamp: Date.now() })),
  endpoint('/admin/inner/appInitDataMerger/getAppInitDataMerger.ac', ({ db }) =>
    ok({ activityRecordList: runningActivities(db) }),
  ),

  endpoint('/admin/inner/sale/wholesaleOrdersSave.ac', 'wholesaleOrderEdit', (call) => {
    const { db, input, user } = call
    const id = saveOrder(
      db,
      input.jsonWith<SaveOrderRequest>(
        SAVE_ORDER_REQUEST_SHAPE,
        'order',
        'saleGoods',
        'saleCombinedPays',
      ),
      user,
    )
    return saveReply(db, readDocument(db, id))
  }),

  endpoint('/admin/inner/sale/wholesaleOrdersGet.ac', 'wholesaleOrderView', detailOf('sale')),
  endpoint(
    '/admin/inner/sale/rejectWholesaleOrdersGet.ac',
    'wholesaleRejectOrderView',
    detailOf('saleReturn'),
  ),

  endpoint('/admin/inner/sale/checkOrderEdit.ac', 'wholesaleOrderEdit', (call) => {
    const objection = whyNotEditable(call.db, orderOf(call))
    return objection ? refuse(objection) : ok()
  }),

  endpoint('/admin/inner/sale/orderDelete.ac', 'wholesaleOrderDelete', (call) => {
    deleteDraft(call.db, orderOf(call), call.user)
    return ok()
  }),

  endpoint('/admin/inner/sale/images/ordersImgs.ac', (call) => {
    const sql = `
      SELECT imgId, url
      FROM documentImages JOIN pictures ON pictures.id = imgId
      WHERE documentId = ? ORDER BY documentImages.id`
    return { rows: call.db.all(sql, picturedOrder(call, 'View')) }
  }),

  endpoint('/admin/inner/sale/images/uploadOrdersImage.ac', (call) => {
    const documentId = picturedOrder(call, 'Edit')
    for (const imgId of call.input.text('imgIds').split(',').map(Number)) {
      if (!findPicture(call.db, imgId)) refuse('图片不存在')
      const sql = 'INSERT OR IGNORE INTO documentImages (documentId, imgId) VALUES (?, ?)'
      call.db.run(sql, documentId, imgId)
    }
    return ok()
  }),

  endpoint('/admin/inner/sale/images/deleteOrdersImage.ac', (call) => {
    const sql = 'DELETE FROM documentImages WHERE documentId = ? AND imgId = ?'
    call.db.run(sql, picturedOrder(call, 'Edit'), call.input.requiredNumber('imgId'))
    return ok()
  }),
]
