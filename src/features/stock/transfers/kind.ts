/*
 * Describes the transfer to the code that all kinds of documents share: its number, screens,
 * rights, paths and texts. `TRANSFER_PATH` stands apart because other requests for transfers build
 * their addresses on it too.
 */
import type { DocumentKind } from '@/domain/documents/kinds'
import { OrderType } from '@/foundation/core/constants/orderType'

export const TRANSFER_PATH = '/admin/inner/storehouse/storeTransferOrder'

export const TRANSFER: DocumentKind = {
  prefix: 'DB',
  numberKey: 'orderNo',
  orderType: OrderType.transferOrder,
  states: {
    list: 'eventmenu.storeTransferList',
    detail: 'eventmenu.storeTransferDetail',
    // A function, so whoever needs the screen's name must call it.
    editor: () => 'eventmenu.storeTransferEdit',
  },
  rights: {
    view: 'storeTransferOrderView',
    edit: 'storeTransferOrderEdit',
    print: 'storeTransferOrderPrint',
  },
  paths: {
    list: `${TRANSFER_PATH}/storeTransferOrderListJSON.ac`,
    revoke: `${TRANSFER_PATH}/orderDestroy.ac`,
  },
  texts: { name: '调拨单', list: '库存调拨', booked: '已调拨' },
}
