import type { Room } from '@/foundation/platform'
import { albumScreens } from './albumScreens'
import { viewReportScreens } from './viewReports/screens'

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
