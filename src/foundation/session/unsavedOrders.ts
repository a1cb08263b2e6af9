import type { UserConfig } from '@/foundation/core/appContext'
import { localStore } from '@/foundation/core/keyValueStore'
import { lastingStore } from '@/foundation/core/lastingStore'

/** The order editors keep their unsaved orders under keys that begin with these names. */
const DRAFT_KEYS = [
  'backUpGoodsData',
  'backUpSaleReturnGoodsData',
  'backUpPurchaseGoodsData',
  'backUpPurchaseReturnGoodsData',
  'backUpTransferGoodsData',
]

const LAST_USER_KEY = 'lastSignedInUser'

/** Unsaved orders stay on the phone until it has passed to another user. */
export function dropOrdersOfPreviousUser({ cid, userId }: UserConfig): void {
  const user = `${cid}_${userId}`
  const previous = localStore.get(LAST_USER_KEY) ?? user
  localStore.set(LAST_USER_KEY, user)
  if (previous === user) return
  for (const name of DRAFT_KEYS) void lastingStore.removeAll(name)
}
