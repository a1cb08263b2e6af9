/*
 * Describes purchase orders and purchase returns as two constant records of one shape, with their
 * server paths, screens, rights, texts and order type. Code that is handed a PurchaseKind reads
 * what it needs from it, so requests and printing serve both without separate versions.
 * kindOfState goes the other way, from a screen's name to its record.
 */
import type { DocumentKind } from '@/domain/documents/kinds'
import { OrderType } from '@/foundation/core/constants/orderType'

/** All in which purchase returns differ from purchase orders outside their editor. */
export interface PurchaseKind extends DocumentKind {
  itemType: 1 | 2
  isReturn: boolean
  /**
   * Both added paths are required, so a kind that lacks one does not compile.
   */
  paths: DocumentKind['paths'] & Record<'get' | 'save', string>
  texts: DocumentKind['texts'] & Record<'due' | 'paid', string>
}

export const PURCHASE: PurchaseKind = {
  prefix: 'CG',
  numberKey: 'purchaseSn',
  itemType: 1,
  orderType: OrderType.purchaseOrder,
  isReturn: false,
  states: {
    list: 'eventmenu.purchaseList',
    detail: 'eventmenu.purchaseDetail',
    editor: () => 'eventmenu.purchaseEdit',
  },
  rights: { view: 'purchase', edit: 'purchaseOrderEdit', print: 'purchaseOrderPrint' },
  paths: {
    list: '/admin/inner/orders/purchase/purchaseListJSON.ac',
    get: '/admin/inner/orders/purchase/purchaseOrderGet.ac',
    save: '/admin/inner/orders/purchase/purchaseOrderSave.ac',
    revoke: '/admin/inner/orders/purchase/purchaseOrderDestroy.ac',
  },
  texts: { name: '采购单', list: '采购历史', booked: '已采购', due: '应付金额', paid: '实付金额' },
}

/**
 * Shares numberKey with a purchase, so code that looks up the number finds it under purchaseSn in
 * both. The paths, screens, rights and the prefix, CT against CG, are its own.
 */
export const PURCHASE_RETURN: PurchaseKind = {
  prefix: 'CT',
  numberKey: 'purchaseSn',
  itemType: 2,
  orderType: OrderType.purchaseReturnOrder,
  isReturn: true,
  states: {
    list: 'eventmenu.purchaseReturnList',
    detail: 'eventmenu.purchaseReturnDetail',
    editor: () => 'eventmenu.purchaseReturnEdit',
  },
  rights: {
    view: 'purchaseRejectOrderView',
    edit: 'purchaseRejectOrderEdit',
    print: 'purchaseRejectOrderPrint',
  },
  paths: {
    list: '/admin/inner/orders/purchase/rejectPurchaseListJSON.ac',
    get: '/admin/inner/orders/purchase/rejectPurchaseOrderGet.ac',
    save: '/admin/inner/orders/purchase/rejectPurchaseOrderSave.ac',
    revoke: '/admin/inner/orders/purchase/rejectPurchaseOrderDestroy.ac',
  },
  texts: {
    name: '采购退货单',
    list: '采购退货历史',
    booked: '已退货',
    due: '应退金额',
    paid: '实退金额',
  },
}

/** The kind that a list, a detail or an editor serves. */
export function kindOfState(state: string): PurchaseKind {
  // Only the three screens of a return lead to PURCHASE_RETURN; every other name, even an unknown
  // one, gives PURCHASE. So 'eventmenu.purchaseReturnDetail' is a return, and
  // 'eventmenu.scanImportGoods' counts as a purchase. The editor is a function and has to be
  // called before its name can be compared.
  const { list, detail, editor } = PURCHASE_RETURN.states
  return [list, detail, editor()].some((own) => own === state) ? PURCHASE_RETURN : PURCHASE
}

/** Who may type a line's price, and who its discount or price after discount. */
export const PRICE_RIGHTS = {
  purchase: {
    price: 'purchaseOrderChangePriceByUnitPrice',
    discount: 'purchaseOrderChangePriceByDiscountAndTruePrice',
  },
  purchaseReturn: {
    price: 'purchaseRejectOrderChangePriceByUnitPrice',
    discount: 'purchaseRejectOrderChangePriceByDiscountAndTruePrice',
  },
} as const
