import type { Saler } from '@/domain/company/types'
import type { SupplierChoice } from '@/features/suppliers/types'
import type { Sent } from '@/foundation/core/http/sent'
import type { Named, StockFilters } from '../types'

/** Of the order behind a store-out or store-in. An empty text asks for all. */
export const BUSINESS_TYPE = { all: '', sale: '1', purchase: '2', transfer: '3' } as const

/** An empty text asks for all. */
export const PASSAGE_STATUS = { all: '', pending: '1', done: '2' } as const

/** What a row names depends on its dimension and its door. */
export type PassageRow = Sent<{
  orderNo: string
  status: string
  businessTime: number
  oppositeName: string
  clientId: number
  supplierId: number
  storehouseName: string
  goodsId: number
  goodsSn: string
  goodsName: string
  unitName: string
  imgUrl: string
  /** Stored out, and still to store out. */
  outNumber: number
  woutNumber: number
  outNumberAndUnit: string
  woutNumberAndUnit: string
  inNumber: number
  winNumber: number
  inNumberAndUnit: string
  winNumberAndUnit: string
}>

export interface PassageFilters extends StockFilters {
  status: string
  orderType: string
  client?: { val: number; text: string }
  supplier?: SupplierChoice
  storehouse?: Named
  distributionUser?: Saler
  unit?: Named | null
  orderNo?: string
  remark?: string
}
