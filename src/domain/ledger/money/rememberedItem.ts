import { onSessionEnd } from '@/foundation/core/appContext'
import {
  ConfigDevice,
  getUserConfig,
  saveOrUpdateUserConfig,
} from '@/foundation/core/commonDataInterface'
import { isRecord } from '@/foundation/core/keyValueStore'
import { parseJson } from '@/foundation/core/text/texts'
import { toastShow } from '@/foundation/platform'
import { ACCOUNT_ITEM_ID } from '@/domain/accounts/types'

const options = { device: ConfigDevice.shared, ignoreError: true }

const knownIds = new Map<string, number | undefined>()
onSessionEnd(() => knownIds.clear())

/** It never fails: without it the first item serves. */
export async function getRememberedItemId(configKey: string): Promise<number | undefined> {
  if (knownIds.has(configKey)) return knownIds.get(configKey)
  try {
    const item = parseJson(await getUserConfig(configKey, options))
    knownIds.set(configKey, isRecord(item) ? Number(item.id) : undefined)
  } catch {
    return undefined
  }
  return knownIds.get(configKey)
}

export async function rememberItem(configKey: string, { id, name }: { id: number; name: string }) {
  if (id === ACCOUNT_ITEM_ID.deposit) return
  try {
    await saveOrUpdateUserConfig(configKey, { val: id, id, text: name, name }, options)
    knownIds.set(configKey, id)
  } catch {
    toastShow('服务器开了个小差！')
  }
}
