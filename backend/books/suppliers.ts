import { type RowOf, TEXT } from '../frame/columns'
import type { Database } from '../frame/database'
import { refuse } from '../frame/replies'

/** What a save writes of a supplier. */
export const SUPPLIER_COLUMNS = {
  supplierName: TEXT,
  /** The contact person. */
  handler: TEXT,
  cellphone: TEXT,
  phone: TEXT,
  email: TEXT,
  discount: 'REAL NOT NULL DEFAULT 100',
  showOrder: 'INTEGER NOT NULL DEFAULT 100',
  status: 'INTEGER NOT NULL DEFAULT 1',
  provinceId: 'INTEGER',
  cityId: 'INTEGER',
  countyId: 'INTEGER',
  address: TEXT,
} as const

/** A row of the view `supplierBooks`: a supplier with what his documents come to. */
export interface SupplierRow extends RowOf<typeof SUPPLIER_COLUMNS> {
  id: number
  remark: string
  createTime: number
  /** Above 0 the shop owes him. */
  balance: number
}

export const readSupplier = (db: Database, id: number): SupplierRow =>
  db.get<SupplierRow>('SELECT * FROM supplierBooks WHERE id = ?', id) ??
  refuse('供应商不存在或已被删除')
