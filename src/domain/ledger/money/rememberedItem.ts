/*
 * Keeps the account item last chosen under a config key shared between devices, and gives its id
 * back.
 */
import { ACCOUNT_ITEM_ID } from '@/domain/accounts/types'
import {
  ConfigDevice,
  saveOrUpdateUserConfig,
  userConfigRecord,
} from '@/foundation/core/commonDataInterface/userConfig'
import { toastShow } from '@/foundation/platform'
import type { Named } from '../types'

/**
 * With no stored id this is NaN, which equals no item's id.
 */
export const rememberedItemId = (configKey: string) => Number(userConfigRecord(configKey).id)

export async function rememberItem(configKey: string, { id, name }: Named) {
  // A deposit leaves the remembered item as it was.
  if (id === ACCOUNT_ITEM_ID.deposit) return
  const options = { device: ConfigDevice.shared, ignoreError: true }
  try {
    await saveOrUpdateUserConfig(configKey, { val: id, id, text: name, name }, options)
  } catch {
    // Failing to remember must not fail the caller.
    toastShow('服务器开了个小差！')
  }
}
