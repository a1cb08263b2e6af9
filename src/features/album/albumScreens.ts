/*
 * Maps the album's screen names to components that are loaded on first use and to the rights they
 * ask for. `satisfies` checks the entries while keeping their literal types.
 */
import type { Screens } from '@/foundation/platform'

/**
 * Shared by the detail and edit screens, which open the same component.
 */
const library = {
  load: () => import('./library/MediaLibrary.vue'),
  right: 'goodsShopPostView',
} as const

export const albumScreens = {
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
    // Opening an existing post takes only the right to view; starting a new one takes the right to
    // edit goods.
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
} satisfies Screens
