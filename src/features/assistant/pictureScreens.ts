/*
 * Gives two screen names their lazily imported pages, with the right or the params that each asks
 * for.
 */
import type { Screens } from '@/foundation/platform'

export const pictureScreens = {
  'eventmenu.uploadImage': {
    load: () => import('./pictureSearch/UploadImage.vue'),
    right: 'goodsManView',
  },
  'eventmenu.searchResult': {
    load: () => import('./pictureSearch/SearchResult.vue'),
    needsParams: true,
  },
} satisfies Screens
