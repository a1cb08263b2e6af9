/*
 * Declares the list, edit and detail screens of stock counts and describes the count as a kind of
 * document, whose `states` name those same screens.
 */
import { anyRight } from '@/foundation/core/appContext'
import type { DocumentKind } from '@/domain/documents/kinds'
import type { Room } from '@/foundation/platform'

const edit = 'storeOrderEdit'

/** Whoever may only commit looks at what others have counted. */
const right = () => anyRight(edit, 'storeOrderConfirm')

/**
 * `right` goes in as a function, so rights are looked up when it is called and not when this
 * module loads. The imports wait for `load` in the same way.
 */
export const countScreens = {
  'eventmenu.storeList': { load: () => import('./countList/CountList.vue'), right },
  'eventmenu.storeEdit': { load: () => import('./countEdit/CountEdit.vue'), right },
  'eventmenu.storeDetail': {
    load: () => import('./countDetail/CountDetail.vue'),
    right,
    needsParams: true,
  },
} satisfies Room['screens']

/** A count has no paper. */
export const COUNT = {
  prefix: 'PD',
  numberKey: 'orderNo',
  orderType: 0,
  states: {
    list: 'eventmenu.storeList',
    detail: 'eventmenu.storeDetail',
    editor: () => 'eventmenu.storeEdit',
  },
  rights: { view: edit, edit, print: edit },
  paths: {
    list: '/admin/inner/storehouse/storeOrderListJSON.ac',
    revoke: '/admin/inner/storehouse/destroyStoreOrder.ac',
  },
  texts: { name: '盘点单', list: '库存盘点', booked: '已盘点' },
} satisfies DocumentKind
