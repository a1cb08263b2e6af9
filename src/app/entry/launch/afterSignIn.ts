import { AppContext } from '@/foundation/core/appContext'
import { currentState } from '@/foundation/platform'
import { checkForUpdate } from '@/foundation/session/appUpdate/updateApp'
import { getOpenActivityConfigs, showAdvertisement } from './advertisement'
import { openStartPage, saveStartPagePhoto } from './startPage'

const isOnHome = () => currentState() === 'eventmenu.main' && !AppContext.isLocked

/** What waits until home stands. `mayCover` holds at a start that has shown no picture yet. */
export async function afterSignIn(mayCover: boolean): Promise<void> {
  if (AppContext.isExperience) return
  const cid = AppContext.mainUserConfig?.cid
  const picture = await saveStartPagePhoto()
  if (mayCover && isOnHome()) await (picture ? openStartPage(picture) : showAdvertisement(isOnHome))
  if (!cid || cid !== AppContext.mainUserConfig?.cid) return
  await Promise.all([getOpenActivityConfigs(), checkForUpdate()])
}
