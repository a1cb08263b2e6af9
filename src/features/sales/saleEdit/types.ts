import type { EditedHeader } from '@/domain/documents/editor/types'
import type { Delivery } from '@/domain/documents/delivery/types'
import type { ClientOpening } from '../orderClient/types'
import type { Promotions } from '../rules/promotions'
import type { getStartLists } from '../editing/startApi'
import type { SaleClient } from '../types'

export interface SaleOpening extends ClientOpening {
  lists: Awaited<ReturnType<typeof getStartLists>> & {
    /** The limited-time discount at the counter, where the start has asked for it. */
    running?: { activityId?: number }
  }
  header: EditedHeader & { salerId?: number; pickUpTime?: number }
  promotions: Promotions
  /** Without one, a sale takes its client's default. */
  delivery?: Delivery
  /** That of a saved order as it was when it was opened, whatever a backup has made of it. */
  storedDelivery?: Delivery
}

/** What a sale's backup keeps beyond what every document's does. */
export interface SaleBackup {
  saleClient: SaleClient
  promotions: Promotions
  delivery?: Delivery
}
