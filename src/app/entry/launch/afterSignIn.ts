import { AppContext } from '@/foundation/core/appContext'
import { currentState } from '@/foundation/platform'
import { checkForUpdate } from '@/foundation/session/appUpdate/updateApp'
import { getOpenActivityConfigs, showAdvertisement } from './advertisement'
import { saveStartPagePhoto } from './startPage'

const isOnHome = () => currentState() === 'eventmenu.main' && !AppContext.isLocked

/** What waits until home stands. `mayAdvertise` holds at a start without a picture of the company's. */
export async function afterSignIn(mayAdvertise: boolean): Promise<void> {
  if (AppContext.isExperience) return
  const user = AppContext.mainUserInfo
  if (mayAdvertise) await showAdvertisement(isOnHome)
  if (!user || user !== AppContext.mainUserInfo) return
  await Promise.all([saveStartPagePhoto(), getOpenActivityConfigs(), checkForUpdate()])
}
