import type { Opening } from '@/domain/documents/editor/types'
import type { SupplierChoice } from '@/features/suppliers/types'

/** What a purchase's backup keeps beyond what every document's does. */
export interface PurchaseBackup {
  supplier?: SupplierChoice
  /** Of a return: the purchase whose goods go back. A stored draft does not name it. */
  sourceSn?: string
  /** What was left unpaid with it. */
  neverPaid?: number
  /** What each of those goods came to, by goods number. */
  bought?: [goodsSn: string, amount: number][]
}

export type PurchaseOpening = Opening & PurchaseBackup
