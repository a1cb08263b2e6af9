import type { Room } from '@/foundation/platform'
import type { AlbumMedia, PostStart } from './types'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.brdShopPhotoAlbumNews': {
      serachKey?: string
      serachKeyImgId?: number
      serachKeyVideoId?: number
      serachKeyGoodsSn?: string
    }
    'eventmenu.brdShopPhotoAlbumGalleryEditDynamic': PostStart & { postObj?: { id: number } }
    'eventmenu.brdShopPhotoAlbumGalleryVideoEdit': { video?: AlbumMedia; isGoToAblum?: boolean }
  }
}

export default {
  screens: {},
} satisfies Room
