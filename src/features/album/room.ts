import eye from '@phosphor-icons/core/duotone/eye-duotone.svg?raw'
import { saleStatistics } from '@/foundation/core/constants/menuType'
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
  // prettier-ignore
  functions: [
    { key: 'ALBUMREPORT', hashValue: '124', name: '相册浏览', hint: '客户看了啥', drawing: eye, state: 'eventmenu.ablumReportListByPost', heading: saleStatistics, place: 610 },
  ],
} satisfies Room
