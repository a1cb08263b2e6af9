import { setting } from '@/domain/company/settings'
import type { DocumentKind } from '@/domain/documents/kinds'
import { OrderType } from '@/foundation/core/constants/orderType'
import { industryRouter } from '@/foundation/session/industry/industryConfig'
import type { MoneyWays } from './rules/exchange'

/** All in which the list and the detail of sale returns differ from those of sale orders. */
export interface OrderKind extends DocumentKind {
  itemType: 1 | 2
  isReturn: boolean
  paths: DocumentKind['paths'] & { remark: string }
  texts: DocumentKind['texts'] & Record<'due' | 'paid' | 'open', string>
}

export const SALE: OrderKind = {
  prefix: 'XS',
  numberKey: 'ordersSn',
  itemType: 1,
  orderType: OrderType.saleOrder,
  isReturn: false,
  states: {
    list: 'eventmenu.saleList',
    detail: 'eventmenu.saleDetail',
    editor: () => industryRouter.saleEdit,
  },
  rights: { view: 'wholesaleOrderView', edit: 'wholesaleOrderEdit', print: 'wholesaleOrderPrint' },
  paths: {
    list: '/admin/inner/sale/wholesaleOrdersListJSON.ac',
    revoke: '/admin/inner/sale/wholesaleOrderDestroy.ac',
    remark: '/admin/inner/sale/wholesaleOrderSaveRemark.ac',
  },
  texts: {
    name: '销售单',
    list: '销售历史',
    booked: '已销售',
    due: '应收金额',
    paid: '实收金额',
    open: '欠款',
  },
}

export const SALE_RETURN: OrderKind = {
  prefix: 'XT',
  numberKey: 'ordersSn',
  itemType: 2,
  orderType: OrderType.saleReturnOrder,
  isReturn: true,
  states: {
    list: 'eventmenu.saleReturnList',
    detail: 'eventmenu.saleReturnDetail',
    editor: () => 'eventmenu.saleReturnEdit',
  },
  rights: {
    view: 'wholesaleRejectOrderView',
    edit: 'wholesaleRejectOrderEdit',
    print: 'wholesaleRejectOrderPrint',
  },
  paths: {
    list: '/admin/inner/sale/rejectWholesaleOrdersListJSON.ac',
    revoke: '/admin/inner/sale/rejectWholesaleOrderDestroy.ac',
    remark: '/admin/inner/sale/wholesaleRejectOrderSaveRemark.ac',
  },
  texts: {
    name: '退货单',
    list: '退货历史',
    booked: '已退货',
    due: '应退金额',
    paid: '实退金额',
    open: '计入余额',
  },
}

/**
 * How to speak of what an order still asks for. Where receipts settle no orders, most are paid without
 * their number, and only her balance tells whether she still owes it.
 */
export function openDebt(ofOrder = '') {
  const owed = setting('receiptWholesaleAvailable')
  return { label: owed ? `${ofOrder}${SALE.texts.open}` : '未核销', owed }
}

/** An exchange that collects is spoken of as a sale is. */
export function moneyTexts({ isDueToShop, isPaidToShop }: MoneyWays) {
  const { due } = (isDueToShop ? SALE : SALE_RETURN).texts
  return { due, paid: (isPaidToShop ? SALE : SALE_RETURN).texts.paid }
}

export function kindOfState(state: string): OrderKind {
  return state === SALE_RETURN.states.list || state === SALE_RETURN.states.detail
    ? SALE_RETURN
    : SALE
}
