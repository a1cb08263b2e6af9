import type { Room } from '@/foundation/platform'
import { albumScreens } from './albumScreens'
import type { PosterSubject } from './share/types'
import { viewReportScreens } from './viewReports/screens'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.goodsImgSort': {
      sortGoodsImgs: string[]
      sortGoodsInfo: PosterSubject
      /** Posters are wanted of goods that are not on sale: the screen offers to list them. */
      showGoodsShareShelvesPop?: boolean
      onListed?(): unknown
    }
    /** With "good", the poster of one goods item or post; else that of the whole album. */
    'eventmenu.brdPhotoAlbumShare': { type?: 'good'; selectShareGoods?: PosterSubject }
    'eventmenu.goodsAlbum': object
    'eventmenu.brdShopPhotoAlbum': object
  }
}

export default {
  goodsSharing: [async () => (await import('./share/sheet')).goodsSharing],
  albumForGoods: [() => import('./pickers/goodsMedia')],
  screens: {
    ...albumScreens,
    ...viewReportScreens,
    'eventmenu.goodsImgSort': {
      load: () => import('./share/goodsPosters/GoodsImgSort.vue'),
      needsParams: true,
    },
    'eventmenu.brdPhotoAlbumShare': {
      load: () => import('./share/albumPosters/BrdPhotoAlbumShare.vue'),
    },
    'eventmenu.goodsAlbum': { load: () => import('./share/albumPosters/GoodsAlbum.vue') },
    'eventmenu.brdShopPhotoAlbum': { load: () => import('./share/shopPosters/ShopPosters.vue') },
  },
} satisfies Room
