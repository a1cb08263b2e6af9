/*
 * Registers the list and detail screens of sales and returns, and the operation records. Sales and
 * returns share their components and differ here in screen name and right.
 */
import type { Screens } from '@/platform'

interface ListParams {
  /** The tab to start on. */
  queryState?: number
}

/**
 * The order number is required, which is why both detail screens are marked needsParams.
 */
interface DetailParams {
  ordersSn: string
  orderIndustryType?: number
}

declare module '@/platform/screens' {
  interface ScreenParams {
    'eventmenu.saleList': ListParams
    'eventmenu.saleReturnList': ListParams
    'eventmenu.saleDetail': DetailParams
    'eventmenu.saleReturnDetail': DetailParams
    'eventmenu.operationRecords': { orderSn?: string }
  }
}

/**
 * The loader passes nothing on, so the component cannot learn from it whether it shows sales or
 * returns.
 */
const list = () => import('./saleList/SaleList.vue')
const detail = () => import('./saleDetail/SaleDetail.vue')

export const orderScreens = {
  'eventmenu.saleList': { load: list, right: 'wholesaleOrderView' },
  'eventmenu.saleReturnList': { load: list, right: 'wholesaleRejectOrderView' },
  'eventmenu.saleDetail': { load: detail, right: 'wholesaleOrderView', needsParams: true },
  'eventmenu.saleReturnDetail': {
    load: detail,
    right: 'wholesaleRejectOrderView',
    needsParams: true,
  },
  'eventmenu.operationRecords': { load: () => import('./operationRecords/OperationRecords.vue') },
} satisfies Screens
