import type { Sent } from '@/foundation/core/http/sent'
import type { StockFilters, Named } from '../types'

/** What a count found of its goods. */
export const PROFIT_STATUS = { surplus: 1, missing: 2, even: 3 } as const

/** What a row names depends on its dimension. */
export type CountRow = Sent<{
  orderNo: string
  businessTime: number
  remark: string
  optimisticLockVersion: number
  handlerName: string
  storehouseId: number
  storehouseName: string
  goodsId: number
  goodsSn: string
  goodsName: string
  unitName: string
  imgUrl: string
  /** In the books before the count, counted, and the difference. */
  beforeNumber: number
  number: number
  profitNumber: number
}>

export interface CountFilters extends StockFilters {
  profitStatus?: number
  storehouse?: Named
  ordersSn?: string
  specs?: string
  goodsRemark?: string
}
