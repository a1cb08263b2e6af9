import type { Database } from '../frame/database'
import { refuse } from '../frame/replies'

/** A row of the view `supplierBooks`: a supplier with what his documents come to. */
export interface SupplierRow {
  id: number
  supplierName: string
  /** The contact person. */
  handler: string
  cellphone: string
  phone: string
  email: string
  discount: number
  showOrder: number
  status: number
  provinceId: number | null
  cityId: number | null
  countyId: number | null
  address: string
  remark: string
  createTime: number
  /** Above 0 the shop owes him. */
  balance: number
}

export const readSupplier = (db: Database, id: number): SupplierRow =>
  db.get<SupplierRow>('SELECT * FROM supplierBooks WHERE id = ?', id) ??
  refuse('供应商不存在或已被删除')
