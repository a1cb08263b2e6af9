type Flag = 0 | 1

/** One picture or video of the media library. */
export interface AlbumMedia {
  /** The media id, by which it is deleted and its goods are found. */
  id?: number
  type: 'image' | 'video'
  url: string
  /** The `imgId` or `videoId` of posts and goods. A picture and a video may have the same. */
  sourceId?: number
  createTime?: number
  name: string
  referShopPostCount?: number
  referGoodsCount?: number
}

export interface MediaQuery {
  isReferGoods?: Flag
  isReferShopPost?: Flag
  type?: AlbumMedia['type']
  imgIdList?: number[]
  moduleFlagList?: string[]
  /** The search text. */
  goodsInfo?: string
  beginTime?: number
  endTime?: number
}

export interface PostPicture {
  /** Absent while only its address is known. */
  imgId?: number
  imgUrl: string
  mediaId?: number
}

export interface PostVideo {
  videoId?: number
  videoUrl: string
  /** Its cover. Empty for one that comes straight from the library's list. */
  titleImgUrl: string
}

export interface PostGoods {
  goodsId?: number
  goodsSn: string
  goodsName: string
  imgUrl: string
}

export interface PostClientItem {
  clientItemId: number
  clientItemName: string
}

/** 0 everyone, 1 members, 2 chosen client categories, 3 whoever has the link. */
export type VisibleLevel = 0 | 1 | 2 | 3

/** A whole post. It holds 9 media at most, and one video among them. */
export interface PostInfo {
  postVO: {
    /** A post that has not been saved has none. */
    id?: number
    content: string
    /** 1 shown to customers, 0 closed. */
    status?: Flag
    /** Absent for everyone. */
    visibleLevel?: VisibleLevel
    /** Its cover. */
    imgUrl?: string
  }
  postAlbumVOList: PostPicture[]
  shopPostVideoVOList: PostVideo[]
  postGoodsVOList: PostGoods[]
  shopPostVisableClientItemVOList: PostClientItem[]
}

/** A post as the feed lists it: without its goods. */
export interface PostRow {
  id?: number
  content: string
  status?: Flag
  createTime?: number
  visibleLevel?: VisibleLevel
  spuId?: number
  shopPostAlbumVOList: PostPicture[]
  shopPostVideoVOList: PostVideo[]
}

export interface PostQuery {
  searchContent: string | null
  status: Flag | null
  /** 1 with a video, 0 without. */
  videoStatus: Flag | null
  imgId: number | null
  videoId: number | null
  goodsSn: string | null
  beginTime: number | null
  endTime: number | null
}

export interface ViewSummary {
  postViewCount?: number | null
  viewClientCount?: number | null
}

/** As it is stored: a save sends it back whole. */
export interface VideoRecord {
  /** One that the back end does not know yet has none. */
  id?: number
  name?: string
  /** The uploaded file in the video service. */
  ossVideoId?: string
  titleImgUrl?: string
  ossCoverUrl?: string
  url?: string
  type?: number
  /** In seconds. */
  duration?: number
  /** 1 while a goods item shows it. */
  state?: Flag
  /** One of `VideoState`. */
  videoState?: number
  optimisticLockVersion?: number
}

/** A picture for a new post: a media item, or one of a goods item's pictures. */
export type HandedPicture =
  AlbumMedia | { imgId?: number; imgUrl?: string; url?: string; mediaId?: number }

/** A video for a new post: a media item, a goods item's video, or one that was just saved. */
export interface HandedVideo {
  videoId?: number
  sourceId?: number
  videoUrl?: string
  url?: string
  titleImgUrl?: string
}

/** The goods item that a new post is about. One with specs names its SKUs, and has no `goodsId`. */
export interface RelationGoods extends PostGoods {
  skuEnable?: boolean | Flag
  optimisticLockVersion?: number
  skuRelationGoodsList?: (PostGoods & { optimisticLockVersion?: number })[]
}

/** What a new post begins with. */
export interface PostStart {
  fromType?: 'fromGoodsChoose' | 'choosePicFromRelese' | 'pictureModalReleaseNews'
  imgsList?: HandedPicture[]
  /** One video, in spite of its name. */
  videoList?: HandedVideo
  /** The main pictures of a goods item with specs, and those of its SKUs. */
  imgsSpList?: HandedPicture[]
  skuGoodsImg?: HandedPicture[]
  skuEnable?: boolean | Flag
  relationGoodsList?: RelationGoods
}
