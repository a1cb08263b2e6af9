import type { Flag, GoodsExtra, GoodsVO, MediaItem, SkuDetail, SpuDetail } from '.'
import type { GoodsListRow } from './list'

/** A record as it arrives: any member, however deep, may be missing or null. */
export type Sent<Shape> = Shape extends (infer Item)[]
  ? Sent<Item>[]
  : Shape extends object
    ? { [Member in keyof Shape]?: Sent<Shape[Member]> | null }
    : Shape

export type SentMedia = Sent<MediaItem & { imgUrl: string }>

export interface MediaLists {
  goodsAlbumList?: SentMedia[] | null
  goodsVideoList?: SentMedia[] | null
}

export type SentSku = Sent<Omit<SkuDetail, 'goodsVO' | 'goodsExtraVO'>> & {
  /** Null when there is no such SKU, and `content` then says so. */
  goodsVO?: Sent<GoodsVO> | null
  goodsExtraVO?: Sent<GoodsExtra> | null
  content?: string
}

export interface SentSpu {
  spuQueryVO?: Sent<SpuDetail['spuQueryVO']> | null
  goodsSkuList?: (SentSku & MediaLists)[] | null
}

export type SentListRow = Sent<
  Omit<GoodsListRow, 'picture'> & { spuImgUrl: string; imagine: string; postStatus: Flag }
>
