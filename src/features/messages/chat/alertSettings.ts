import { saveOrUpdateUserConfig } from '@/foundation/core/commonDataInterface'
import { userConfigText } from '@/foundation/core/commonDataInterface/userConfig'
import { isRequestFailure } from '@/foundation/core/http'
import { isRecord } from '@/foundation/core/keyValueStore'
import { parseJson } from '@/foundation/core/text/texts'
import { toastShow } from '@/foundation/platform'
import { isSetUpTimConfig } from '@/foundation/services/chat/openIM'

const KEY = 'isSetUpTimConfig'

/** Without saved settings, those in use stay. */
export function loadAlertSettings(): void {
  const saved = parseJson(userConfigText(KEY))
  if (!isRecord(saved)) return
  isSetUpTimConfig.voice = saved.voice === true
  isSetUpTimConfig.vibrate = saved.vibrate === true
}

/** The settings in use are those on the screen, whatever becomes of the save. */
export async function saveSetUpConfig(): Promise<void> {
  try {
    await saveOrUpdateUserConfig(KEY, isSetUpTimConfig, { ignoreError: true })
  } catch (error) {
    if (!isRequestFailure(error)) throw error
    toastShow('服务器开了个小差！')
  }
}
