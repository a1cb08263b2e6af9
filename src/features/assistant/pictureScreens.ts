import type { PictureAsker } from '@/domain/goods/pictureSearch'
import type { Screens } from '@/foundation/platform'
import type { SearchResult } from './pictureSearch/pictureTypes'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.uploadImage': object
    'eventmenu.searchResult': SearchResult & {
      /** The photo that was searched with. */
      url: string
      /** The editor that looks for goods. */
      asker?: PictureAsker
    }
  }
}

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
