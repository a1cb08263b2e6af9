import type { UserConfig } from '@/foundation/core/appContext'
import { isRecord } from '@/foundation/core/keyValueStore'
import { remembered } from '@/foundation/core/remembered'
import { lastingStore } from '@/foundation/core/lastingStore'
import { parseJson } from '@/foundation/core/text/texts'

/** The order editors keep their unsaved orders under keys that begin with these names. */
const DRAFT_KEYS = [
  'backUpGoodsData',
  'backUpSaleReturnGoodsData',
  'backUpPurchaseGoodsData',
  'backUpPurchaseReturnGoodsData',
  'backUpTransferGoodsData',
]

const lastUser = remembered('lastSignedInUser', { for: 'device' })

/** It may be booked or paid for. Its user is told of that when she signs in again. */
function isInDoubt(text: string): boolean {
  const order = parseJson(text)
  return isRecord(order) && isRecord(order.keys) && !!(order.keys.pendingKey || order.isCharged)
}

async function dropOrders(name: string): Promise<void> {
  for (const [place, text] of await lastingStore.find(name)) {
    if (!isInDoubt(text)) await lastingStore.remove(place)
  }
}

/** Unsaved orders stay on the phone until it has passed to another user. */
export function dropOrdersOfPreviousUser({ cid, userId }: UserConfig): void {
  const user = `${cid}_${userId}`
  const previous = lastUser.value ?? user
  lastUser.value = user
  if (previous === user) return
  for (const name of DRAFT_KEYS) void dropOrders(name)
}
