/*
 * Leads from a photo to its search result: one picture is chosen, cropped, searched for in a
 * window, and what was found opens the result screen. Leaving out any step ends it without a
 * message. The asker travels along untouched, for the result screen to answer.
 */
import type { PictureAsker, PictureSearch } from '@/domain/goods/pictureSearch'
import { defineWindow, go } from '@/foundation/platform'
import { addPictures } from '@/foundation/services'
import { showCropPopup } from '@/foundation/services/pictures/imageCrop/imageCropUtils'

/** Shows that the search is under way, and answers what it found. */
const openImageSearchModal = defineWindow(() => import('./ImageSearchWindow.vue'))

async function searchByPicture(asker?: PictureAsker): Promise<void> {
  const [photo] = await addPictures({ module: 'searchImage', max: 1 })
  const crop = photo && (await showCropPopup({ url: photo.url }))
  if (!crop?.status) return
  const { url, region } = crop
  const found = await openImageSearchModal({ url, region })
  if (found) await go('eventmenu.searchResult', { ...found, url, asker })
}

export const pictureSearch: PictureSearch = { searchByPicture }
