/*
 * Stores a shift's warehouse and client as the starting choices of the next sale. Without
 * colleagues they go into this user's own last choices; with colleagues they are sent to the
 * server as configuration entries, one key after the other.
 */
import { ConfigDevice } from '@/foundation/core/commonDataInterface'
import { unlessFailed } from '@/foundation/core/http'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { lastChoicesOf } from '@/domain/documents/editor/lastChoices'
import { setLastClient } from '@/features/sales/lastOrder'
import { saveForColleagues } from './api'
import type { Choice } from './types'

/**
 * The reply is this user's own entry. It replaces the one with the same key in the local
 * configuration, which stays as it was when saving fails.
 */
async function rememberForAll(userIds: number[], key: string, value: Choice, device: number) {
  const config = { configKey: key, configValue: JSON.stringify(value), device }
  const own = await unlessFailed(saveForColleagues(userIds, config))
  if (!own) return
  const others = ServerConfig.userConfigData.filter(({ configKey }) => configKey !== key)
  ServerConfig.userConfigData = [...others, own]
}

/**
 * The next sale starts with the shift's warehouse and client, for everybody on the schedule, or for
 * this user alone.
 */
export async function rememberForSales(
  { storehouse, client }: { storehouse: Choice; client?: Choice },
  colleagues?: number[],
): Promise<void> {
  // Only a missing list means this user alone; an empty array still takes the path for colleagues.
  if (!colleagues) {
    const depot = { id: storehouse.val, name: storehouse.text, status: 1 }
    lastChoicesOf('wholesaleOrdersList', '服务器开了个小差！').remember({ depot })
    if (client) setLastClient(client)
    return
  }
  const { app, shared } = ConfigDevice
  await rememberForAll(colleagues, 'wholesaleOrdersList.depot', storehouse, shared)
  if (client) await rememberForAll(colleagues, 'lastSaleOrder.client', client, app)
}
