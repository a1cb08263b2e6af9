import type { PromotedClient } from '@/features/clients/contactNotes'
import type { Screens } from '@/foundation/platform'
import type { AlbumMedia, PostPicture, PostStart, PostVideo, VideoRecord } from './types'

interface BegunInFeed {
  /** Shares the post once it is saved, as the feed from which the editor was reached does. */
  share?: (postId: number) => unknown
}

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.brdShopPhotoAlbumNews': {
      serachKey?: string
      serachKeyImgId?: number
      serachKeyVideoId?: number
      serachKeyGoodsSn?: string
      /** What is shared is for this member of a client crowd. */
      isFromClientMasketingCenter?: PromotedClient
    }
    'eventmenu.brdShopPhotoAlbumSetting': object
    'eventmenu.brdShopPhotoAlbumGalleryDetail': object
    'eventmenu.brdShopPhotoAlbumGalleryEdit': object
    'eventmenu.brdShopPhotoAlbumGalleryRelease': BegunInFeed & {
      /** What the post holds already. */
      fromOtherImgsList?: PostPicture[]
      fromOtherVideoList?: PostVideo[]
      /** Without it, the choice begins a new post. */
      onChosen?: (chosen: PostStart) => unknown
    }
    'eventmenu.brdShopPhotoAlbumGalleryEditDynamic': PostStart &
      BegunInFeed & {
        postObj?: { id: number }
        /** A post may publish its goods, which an editor of theirs below must hear of. */
        onSaved?: () => unknown
      }
    'eventmenu.brdShopPhotoAlbumGalleryVideoEdit': {
      video?: AlbumMedia
      /** The video goes into a post, by way of `onSaved`. */
      isGoToAblum?: boolean
      onSaved?: (video: VideoRecord) => unknown
    }
    'eventmenu.brdVideoEdit': { video?: VideoRecord; onSaved: (video: VideoRecord) => unknown }
  }
}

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
