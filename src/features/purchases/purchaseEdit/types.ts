import type { Opening, SavedDocument } from '@/domain/documents/editor/types'
import type { SupplierChoice } from '@/features/suppliers/types'
import type { PurchaseOrder } from '../types'

/** What a purchase's backup keeps beyond what every document's does. */
export interface PurchaseBackup {
  supplier?: SupplierChoice
}

export type PurchaseOpening = Opening &
  PurchaseBackup & { saved?: SavedDocument & Partial<Pick<PurchaseOrder, 'wipeZero'>> }
