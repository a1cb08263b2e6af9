import type { PromotedClient } from '@/features/clients/types'
import type { PosterSubject } from './share/types'
import type { AlbumMedia, PostPicture, PostStart, PostVideo, VideoRecord } from './types'

interface BegunInFeed {
  /** Shares the post once it is saved, as the feed from which the editor was reached does. */
  share?: (postId: number) => unknown
}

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

declare module '@/foundation/platform/events' {
  interface StaleMarks {
    albumMedia: undefined
    albumPosts: undefined
    /** It stands at the top of the feed. */
    newAlbumPost: undefined
  }
}

declare module '@/foundation/core/serverConfig' {
  interface CommonConfig {
    shopPostMiniProgramConfig?: {
      shareTitle?: string
      shareDesc?: string
      shareImgUrl?: string
      /** The height of a goods card's picture. */
      shareImgSize?: number
    }
    videoUploadConfig?: { proUrl?: string; devUrl?: string }
  }
}
