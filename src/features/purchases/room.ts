/*
 * Registers the purchase screens, document kinds, prints and menu functions with the platform.
 * Purchases and returns share the same three components under different screen names and rights.
 * The components and the print code are imported on demand, so this description can be loaded
 * without them.
 */
import arrowUUpLeft from '@phosphor-icons/core/duotone/arrow-u-up-left-duotone.svg?raw'
import clipboardText from '@phosphor-icons/core/duotone/clipboard-text-duotone.svg?raw'
import shoppingCart from '@phosphor-icons/core/duotone/shopping-cart-duotone.svg?raw'
import { purchaseBusiness } from '@/foundation/core/constants/menuType'
import { anyRight } from '@/foundation/core/appContext'
import type { Room } from '@/foundation/platform'
import { PURCHASE, PURCHASE_RETURN } from './kinds'

/**
 * Shared by two screens. The editor has to learn from the screen or its opening whether it handles
 * a purchase or a return.
 */
const editor = () => import('./purchaseEdit/PurchaseEdit.vue')

const list = () => import('./purchaseList/PurchaseList.vue')

const detail = () => import('./purchaseDetail/PurchaseDetail.vue')

export default {
  screens: {
    'eventmenu.purchaseEdit': {
      load: editor,
      // Either right opens the editor, since one allows saving drafts and the other completing.
      // Which of them is needed is checked again on saving.
      right: () => anyRight('purchaseOrderSaveDraft', 'approvalConfirmPurchase'),
    },
    'eventmenu.purchaseReturnEdit': { load: editor, right: 'purchaseRejectOrderEdit' },
    'eventmenu.scanImportGoods': {
      // Written in place because a single screen uses it.
      load: () => import('./scanImport/ScanImportGoods.vue'),
      right: 'purchaseOrderEdit',
    },
    'eventmenu.purchaseList': { load: list, right: 'purchase' },
    'eventmenu.purchaseReturnList': { load: list, right: 'purchaseRejectOrderView' },
    'eventmenu.purchaseDetail': { load: detail, right: 'purchase', needsParams: true },
    'eventmenu.purchaseReturnDetail': {
      load: detail,
      right: 'purchaseRejectOrderView',
      needsParams: true,
    },
  },
  documentKinds: [PURCHASE, PURCHASE_RETURN],
  prints: [PURCHASE, PURCHASE_RETURN].map((kind) => ({
    orderType: kind.orderType,
    // The print code is fetched at the first call. Both loaders are bound to the kind of their
    // entry, so the caller needs to pass only the document's number.
    loadDocument: async (sn) => (await import('./print/purchasePrint')).loadDocument(kind, sn),
    loadSample: async () => (await import('./print/purchasePrint')).loadSample(kind),
    countPath: '/admin/inner/orders/purchase/addPrintCounts.ac',
    hasAutoPrint: true,
  })),
  // prettier-ignore
  functions: [
    { key: 'PURCHASEORDER', hashValue: '10', name: '采购开单', hint: '向供应商进货', drawing: shoppingCart, state: 'eventmenu.purchaseEdit', heading: purchaseBusiness, place: 80 },
    { key: 'PURCHASELIST', hashValue: '11', name: '采购历史', hint: '查进货、退货单', drawing: clipboardText, state: 'eventmenu.purchaseList', heading: purchaseBusiness, place: 90 },
    { key: 'PURCHASERETURN', hashValue: '12', name: '采购退货', hint: '退给供应商', drawing: arrowUUpLeft, state: 'eventmenu.purchaseReturnEdit', heading: purchaseBusiness, place: 100 },
  ],
} satisfies Room
