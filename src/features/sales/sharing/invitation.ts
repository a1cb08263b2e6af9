/*
 * Passes the order's client on to the invitation when the order has both her id and name; for an
 * anonymous client it offers to share the order as a card instead, and declining does nothing.
 */
import { showConfirm } from '@/foundation/platform'
import { inviteClient } from '@/features/clients/inviteClient'
import { shareTavrelOrderDetail } from './orderCards'
import type { SharedOrder } from './types'

/** Invites the order's client to follow the shop. */
export async function memberClient(order: SharedOrder): Promise<void> {
  const { clientId, clientName, cellPhone } = order.detail.order
  if (clientName && clientId) {
    return inviteClient({ id: clientId, clientName, cellphone: cellPhone })
  }
  const message = '温馨提示匿名客户无法邀请关注，请选择分享单据！'
  const buttons = ['关闭', '分享单据'] as const
  if (await showConfirm(message, { title: '温馨提示', buttons }))
    await shareTavrelOrderDetail(order)
}
