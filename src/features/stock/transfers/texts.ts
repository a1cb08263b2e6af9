/*
 * Puts a transfer's way and progress into words, judging by the state and waiting numbers that
 * `toOrder` works out.
 */
import type { DocumentStatus } from '@/domain/documents/rules/savedDocuments'
import { ORDER_STATE } from '@/domain/documents/types'
import type { TransferOrder } from './types'

export const wayText = ({ outStorehouseName, inStorehouseName }: TransferOrder) =>
  `${outStorehouseName} → ${inStorehouseName}`

/** What is not told may wait. */
export const mayWait = (pending?: number) => pending === undefined || pending > 0

/**
 * Going out is told before coming in: with 4 to go out and 2 to come in, it says 待出库.
 */
export function waitingStatus(order: TransferOrder): DocumentStatus | undefined {
  if (order.state !== ORDER_STATE.sold) return undefined
  if (order.woutNumber === undefined) return { text: '调拨中', tone: 'warning' }
  if (order.woutNumber > 0) return { text: '待出库', tone: 'warning' }
  return mayWait(order.winNumber) ? { text: '待入库', tone: 'warning' } : undefined
}
