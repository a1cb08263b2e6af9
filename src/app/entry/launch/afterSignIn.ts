import { AppContext } from '@/foundation/core/appContext'
import { checkForUpdate } from '@/foundation/session/appUpdate/updateApp'
import { isHomeFree } from '@/foundation/session/isHomeFree'
import { getOpenActivityConfigs, showAdvertisement } from './advertisement'
import { openStartPage, saveStartPagePhoto } from './startPage'

/** What waits until home stands. `mayCover` holds at a start that has shown no picture yet. */
export async function afterSignIn(mayCover: boolean): Promise<void> {
  if (AppContext.isExperience) return
  const cid = AppContext.mainUserConfig?.cid
  const picture = await saveStartPagePhoto()
  if (mayCover && isHomeFree()) await (picture ? openStartPage(picture) : showAdvertisement())
  if (!cid || cid !== AppContext.mainUserConfig?.cid) return
  await Promise.all([getOpenActivityConfigs(), checkForUpdate()])
}
