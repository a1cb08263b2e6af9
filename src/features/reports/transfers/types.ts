/*
 * Types the rows and filters of the transfer report. One row type serves all four views, so a view
 * must allow for fields that its rows lack.
 */
import type { Sent } from '@/foundation/core/http/sent'
import type { StockFilters, Named } from '../types'

/** What a row names depends on its dimension. */
export type TransferRow = Sent<{
  orderNo: string
  businessTime: number
  remark: string
  outStorehouseName: string
  inStorehouseName: string
  storehouseId: number
  storehouseName: string
  goodsId: number
  goodsSn: string
  goodsName: string
  imgUrl: string
  number: number
}>

export interface TransferFilters extends StockFilters {
  status: number
  outStorehouse?: Named
  inStorehouse?: Named
  orderNo?: string
  specs?: string
  remark?: string
}
