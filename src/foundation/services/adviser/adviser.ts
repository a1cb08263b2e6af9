import { onSessionEnd } from '@/foundation/core/appContext'
import { setAliLog } from '@/foundation/core/log'
import { currentState, defineWindow } from '@/foundation/platform'

/** The picture of the code through which the user reaches her adviser in WeChat. */
export const adviser = { adiverUserImg: '' }
onSessionEnd(() => (adviser.adiverUserImg = ''))

const showPopup = defineWindow(() => import('./AdviserPopup.vue'))

/** Saves the adviser's code to the album, from where WeChat can read it, and then leads there. */
export async function openAdviserPopup(imgUrl = adviser.adiverUserImg): Promise<void> {
  setAliLog(currentState() ?? '', 'zelAdviserAddClickEvent')
  const { saveAdviserImage } = await import('./saveAdviserImage')
  if (await saveAdviserImage(imgUrl)) await showPopup({ picture: imgUrl })
}
