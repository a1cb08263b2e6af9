import type { CountedMovement } from '../queries/types'

export interface JournalRecord extends CountedMovement {
  /** The two quantities spelled out in the goods' units, as "2箱6瓶". */
  numberAndUnit: string
  numberStoredAndUnit: string
  operatorName: string
  /** These three only for a user who may see costs. */
  businessPrice?: number
  costPrice?: number
  totalCost?: number
}

export interface JournalStatistics {
  inventoryIncrease?: number
  inventoryDecrease?: number
  changeNumber?: number
}

/** The back end's own size of an export's page. */
export const EXPORT_PAGE_SIZE = 1000

export type ColumnKey = Exclude<keyof JournalRecord, 'unit' | `${string}AndUnit`>
