import type { Opening } from '@/domain/documents/editor/types'
import type { SupplierChoice } from '@/features/suppliers/types'

/** What a purchase's backup keeps beyond what every document's does. */
export interface PurchaseBackup {
  supplier?: SupplierChoice
}

export type PurchaseOpening = Opening & PurchaseBackup
