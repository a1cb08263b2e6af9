import type { EditedHeader, Opening } from '@/domain/documents/editor/types'
import type { Sent } from '@/foundation/core/http/sent'
import type { Storehouse } from '@/domain/company/types'
import type { LineBatch, LineSerialNo } from '@/domain/lines/rules/types'
import type { TransferHeader } from '../types'

/** By goods number: what all lines of one SKU share, and what belongs to the out warehouse. */
export type Tracking = Readonly<Record<string, { batch?: LineBatch; serialNos?: LineSerialNo[] }>>

export interface TransferOpening extends Opening {
  /** `depotId` is the out warehouse. */
  header: EditedHeader & { inDepotId?: number; isWout?: boolean }
  /** Goods may go to any warehouse of the company, also to another shop's. */
  inDepots: Storehouse[]
  tracking: Tracking
  /** The header of a draft as the cloud has it. */
  stored?: Sent<TransferHeader>
  isCopy?: boolean
}

export interface TransferBackup {
  tracking: Tracking
}
