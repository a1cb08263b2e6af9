import type { Tone } from '@/foundation/widgets'
import type { SaleOrder } from './types'
import { ORDER_STATE } from '@/domain/documents/types'

/** What sets an order apart from one that is simply done, if anything. */
export function orderStatus(order: SaleOrder): { text: string; tone: Tone } | undefined {
  if (order.state === ORDER_STATE.draft) return { text: '草稿', tone: 'warning' }
  if (order.state === ORDER_STATE.revoked) return { text: '已撤销', tone: 'neutral' }
  if (!order.isWaitingOut) return undefined
  return { text: order.isAssociationWout === 'true' ? '部分出库' : '待出库', tone: 'warning' }
}
