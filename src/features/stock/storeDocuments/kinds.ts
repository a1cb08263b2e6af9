/*
 * Describes store-outs and store-ins to the shared document code. Each door carries its kind
 * along, and opening, listing and the checks of rights read the states and rights from there.
 * Viewing and printing hang on the same right, while storing a pending document asks for the
 * approval right kept under `edit`.
 */
import type { DocumentKind } from '@/domain/documents/kinds'
import { OrderType } from '@/foundation/core/constants/orderType'

// Nobody begins one of these: it is made from a pending document.

export const STORE_OUT: DocumentKind = {
  prefix: 'CK',
  numberKey: 'orderNo',
  orderType: OrderType.storeOutOrder,
  states: {
    list: 'eventmenu.storeOutList',
    detail: 'eventmenu.storeOutOrderDetail',
    // `openStoreOrder` takes the editor of a pending document from the door, not from here.
    editor: () => '',
  },
  rights: { view: 'storeOutOrderView', edit: 'storeOutOrderApproval', print: 'storeOutOrderView' },
  paths: {
    list: '/admin/inner/storehouse/wout/storeOutOrdersListJSON.ac',
    revoke: '/admin/inner/storehouse/wout/destroyOrder.ac',
  },
  texts: { name: '出库单', list: '出库管理', booked: '已出库' },
}

export const STORE_IN: DocumentKind = {
  prefix: 'RK',
  numberKey: 'orderNo',
  orderType: OrderType.storeInOrder,
  states: {
    list: 'eventmenu.storeInList',
    detail: 'eventmenu.storeInOrderDetail',
    editor: () => '',
  },
  rights: { view: 'storeInOrderView', edit: 'storeInOrderApproval', print: 'storeInOrderView' },
  paths: {
    list: '/admin/inner/storehouse/win/storeInOrdersListJSON.ac',
    revoke: '/admin/inner/storehouse/win/destroyOrder.ac',
  },
  texts: { name: '入库单', list: '入库管理', booked: '已入库' },
}
