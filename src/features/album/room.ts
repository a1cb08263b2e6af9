/*
 * Declares what the album offers to the platform: its screens by state name, the right some of
 * them ask for, two entries for goods features and one menu function. The screens and shared
 * entries sit behind dynamic imports, so their code is fetched on first use and not with this
 * table. The menu function opens one of the states declared here, so the two names must stay
 * equal.
 */
import eye from '@phosphor-icons/core/duotone/eye-duotone.svg?raw'
import { saleStatistics } from '@/foundation/core/constants/menuType'
import type { Room } from '@/foundation/platform'

/**
 * Shared by the detail and edit states, which therefore open the same component under the same
 * right.
 */
const library = {
  load: () => import('./library/MediaLibrary.vue'),
  right: 'goodsShopPostView',
} as const

const viewReport = {
  load: () => import('./viewReports/ViewReport.vue'),
  right: 'shopPostReportView',
} as const

export default {
  goodsSharing: [async () => (await import('./share/sheet')).goodsSharing],
  albumForGoods: [() => import('./pickers/goodsMedia')],
  screens: {
    'eventmenu.brdShopPhotoAlbumNews': {
      load: () => import('./feed/PostFeed.vue'),
      right: 'goodsShopPostView',
    },
    'eventmenu.brdShopPhotoAlbumSetting': { load: () => import('./settings/AlbumSettings.vue') },
    'eventmenu.brdShopPhotoAlbumGalleryDetail': library,
    'eventmenu.brdShopPhotoAlbumGalleryEdit': library,
    'eventmenu.brdShopPhotoAlbumGalleryRelease': {
      load: () => import('./release/ReleaseMedia.vue'),
      right: 'goodsManEdit',
    },
    'eventmenu.brdShopPhotoAlbumGalleryEditDynamic': {
      load: () => import('./postEdit/PostEdit.vue'),
      // The right depends on what is handed over: opening an existing `postObj` asks for the
      // viewing right, while beginning a new post asks for the editing one.
      right: ({ postObj }) => (postObj ? 'goodsShopPostView' : 'goodsManEdit'),
    },
    'eventmenu.brdShopPhotoAlbumGalleryVideoEdit': {
      load: () => import('./video/AlbumVideoEdit.vue'),
      right: 'goodsManEdit',
    },
    'eventmenu.brdVideoEdit': {
      load: () => import('./video/GoodsVideoEdit.vue'),
      right: 'goodsManEdit',
      needsParams: true,
    },
    'eventmenu.ablumReportListByTime': viewReport,
    'eventmenu.ablumReportListByClient': viewReport,
    'eventmenu.ablumReportListByPost': viewReport,
    'eventmenu.ablumReportListBySkimDetail': viewReport,
    'eventmenu.goodsImgSort': {
      // `useShareGoods` reads the goods from the params during setup and would throw without them.
      load: () => import('./share/goodsPosters/GoodsImgSort.vue'),
      needsParams: true,
    },
    'eventmenu.brdPhotoAlbumShare': {
      // Goods are optional here: without them the poster shows the whole album.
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
