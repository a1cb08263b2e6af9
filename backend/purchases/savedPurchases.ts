/*
 * Serves the lists, single documents, revoking, storing in and pictures of saved purchases and
 * purchase returns. Both kinds go through the same builders, which differ by path and by the kind
 * that picks the rights and the documents searched. Apart from the lists and pictures, a request
 * names its document by purchaseSn, and orderOf looks it up within the kind.
 */
import { LISTED_MEMBERS } from '@/features/purchases/types'
import { readAsked, readDocument, revokeDocument } from '../books/documents'
import { storeIn } from '../books/stock'
import { type Call, type Endpoint, endpoint } from '../frame/area'
import { findOrders } from '../documents/findOrders'
import { checkSerialNosSound } from '../documents/orderLines'
import { pictureEndpoints } from '../documents/pictures'
import { ok, rowsPage } from '../frame/replies'
import { type PurchaseKind, RIGHTS } from './kinds'
import { purchaseHeader, purchaseLines } from './readPurchase'

const orderOf = ({ db, input, user }: Call, kind: PurchaseKind) =>
  readAsked({ db, user }, input.text('purchaseSn'), kind)

const list = (path: string, kind: PurchaseKind) =>
  endpoint(path, RIGHTS[kind].view, (call) => {
    const { db, input, user } = call
    const { ids, records, page } = findOrders(call, kind)
    // The print count is sent just when the request asks for it; the other listed members go out
    // each time.
    const members = LISTED_MEMBERS.filter(
      (name) => name !== 'printCounts' || input.flag('isShowPrintCounts'),
    )
    const rows = ids.map((id) => {
      const header = purchaseHeader(db, readDocument(db, id), user)
      // Cuts the full header down to the listed members, so a member added to the header stays out
      // of the lists until LISTED_MEMBERS has it.
      return Object.fromEntries(members.map((name) => [name, header[name]]))
    })
    return { ...rowsPage(rows, records, page), records }
  })

const get = (path: string, kind: PurchaseKind) =>
  endpoint(path, RIGHTS[kind].view, (call) => {
    const { db, user } = call
    const order = orderOf(call, kind)
    const orderGood = purchaseLines(db, order, user)
    return { ...ok(), order: purchaseHeader(db, order, user), orderGood }
  })

const revoke = (path: string, kind: PurchaseKind) =>
  endpoint(path, RIGHTS[kind].edit, (call) => {
    const order = orderOf(call, kind)
    revokeDocument(call.db, order, call.user)
    // Follows the revoke because it has to judge the serial numbers as the revoke leaves them. A
    // purchase with a piece sold since then is refused.
    checkSerialNosSound(call.db, order)
    // Reads the document again, since order was read before the revoke and still carries the old
    // update time.
    return ok({ updateTime: orderOf(call, kind).updateTime })
  })

/** Finding a saved purchase again, and what can be done with it. */
export const savedPurchaseEndpoints: Endpoint[] = [
  list('/admin/inner/orders/purchase/purchaseListJSON.ac', 'purchase'),
  list('/admin/inner/orders/purchase/rejectPurchaseListJSON.ac', 'purchaseReturn'),
  get('/admin/inner/orders/purchase/purchaseOrderGet.ac', 'purchase'),
  get('/admin/inner/orders/purchase/rejectPurchaseOrderGet.ac', 'purchaseReturn'),
  revoke('/admin/inner/orders/purchase/purchaseOrderDestroy.ac', 'purchase'),
  revoke('/admin/inner/orders/purchase/rejectPurchaseOrderDestroy.ac', 'purchaseReturn'),

  endpoint('/admin/inner/orders/purchase/inStoreByOneTime.ac', 'storeInOrderApproval', (call) => {
    storeIn(call.db, orderOf(call, 'purchase'), call.user)
    return ok()
  }),

  ...pictureEndpoints(
    {
      list: '/admin/inner/orders/purchase/images/purchaseOrdersImgs.ac',
      attach: '/admin/inner/orders/purchase/images/uploadOrdersImage.ac',
      remove: '/admin/inner/orders/purchase/images/deleteOrdersImage.ac',
    },
    {
      ...RIGHTS,
      purchase: {
        view: 'purchase',
        edit: ['purchaseOrderEdit', 'purchaseOrderSaveDraft', 'approvalConfirmPurchase'],
      },
    },
  ),
]
