import type { Sent } from '@/foundation/core/http/sent'

export const BUYING_REPORTS = {
  goods: '/admin/inner/report/sale/saleGroupByGoodListJSON.ac',
  detail: '/admin/inner/report/sale/saleDetailListJSON.ac',
  order: '/admin/inner/report/sale/saleGroupByOrderListJSON.ac',
}

/** The sale reports number the kinds in a way of their own. */
export const REPORT_ORDER_TYPE = { all: -1, retail: 0, sale: 1, saleReturn: 2 } as const

/** Asks for the sales that name no client. */
export const WITHOUT_CLIENT = { businessType: 0 }

/** A row of any of the three reports. What she brought back counts below 0. */
export type BoughtRow = Sent<{
  goodsId: number
  goodsSn: string
  goodsName: string
  imgUrl: string
  unitName: string
  quantity: number
  trueAmount: number
  /** Of a line: as it was sold, where `quantity` is in main units. */
  unitQuantity: number
  lineUnitName: string
  truePrice: number
  ordersSn: string
  businessTime: number
  salerName: string
  trueTotalAmount: number
}>
