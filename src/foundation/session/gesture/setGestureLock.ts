import { saveOrUpdateUserConfig } from '@/foundation/core/commonDataInterface'
import { RequestError } from '@/foundation/core/http'
import { toastShow } from '@/foundation/platform'
import { applyGestureLock, type GestureLockObj } from './lockStore'

/** In force on this device at once. The back end keeps it for the user's next sign-in. */
export async function setGestureLock(lock: GestureLockObj): Promise<void> {
  await applyGestureLock(lock)
  try {
    await saveOrUpdateUserConfig('gestureLockObj', lock, { ignoreError: true })
  } catch (error) {
    if (!(error instanceof RequestError)) throw error
    if (error.kind !== 'dropped') toastShow('服务器开了个小差！')
  }
}
