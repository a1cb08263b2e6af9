import type { Opening } from '@/domain/documents/editor/types'
import type { SupplierChoice } from '@/features/suppliers/types'

/** What a purchase's backup keeps beyond what every document's does. */
export interface PurchaseBackup {
  supplier?: SupplierChoice
  /** Of a return: what was left unpaid with the purchase whose goods go back. */
  neverPaid?: number
}

export type PurchaseOpening = Opening & PurchaseBackup
