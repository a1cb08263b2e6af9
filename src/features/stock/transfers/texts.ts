import type { DocumentStatus } from '@/domain/documents/rules/savedDocuments'
import { ORDER_STATE } from '@/domain/documents/types'
import type { TransferOrder } from './types'

export const wayText = ({ outStorehouseName, inStorehouseName }: TransferOrder) =>
  `${outStorehouseName} → ${inStorehouseName}`

export function waitingStatus(order: TransferOrder): DocumentStatus | undefined {
  if (order.state !== ORDER_STATE.sold) return undefined
  if (order.woutNumber > 0) return { text: '待出库', tone: 'warning' }
  return order.winNumber > 0 ? { text: '待入库', tone: 'warning' } : undefined
}
